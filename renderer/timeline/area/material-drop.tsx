// Library items dragged over the rows: the target or the refusal is seen before the drop.
import { type DragEvent, useCallback, useEffect, useRef, useState } from 'react'
import { draggedMaterials, hasMaterialDragData, readMaterialDragPayloads } from '../../../common/material'
import type { MixClip } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import type { I18nKey } from '../../i18n/translate'
import { setActiveTrackDrag } from '../../library/material/track-drag'
import { clipEnd, findClip } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { isStickerTrack } from '../../model/document/track-rules'
import { classNames } from '../../ui/kit/class-names'
import { type DropPlace, dropMaterials, dropped, dropRefusalOf, snapMusicStart } from '../editing/add-materials'
import type { Lanes } from '../gestures/clip-pointer'
import { type RowPlace, rowAt } from '../gestures/layout'
import { clipWidth } from '../rows/clip-box'
import type { Editor } from '../state/editor'
import { ReasonAt } from './marks'

export interface MaterialOver {
  trackId: string
  x: number
  y: number
  landing?: { clip: MixClip; trackId: string }
  reason?: I18nKey
}

const TRIED_ID = 'material-under-way'
/** The library lies above: whoever only passes the edge would find the rows moved away under the pointer. */
const PASSING_MS = 400

/** Tries the drop. What the drag holds is known only when it began on this page. */
function overTrack(editor: Editor, place: DropPlace): Pick<MaterialOver, 'landing' | 'reason'> {
  const payloads = draggedMaterials()
  const [first] = payloads
  if (!first) return {}
  const isSure = payloads.length === 1 && first.folderId === undefined
  const tick = snapMusicStart(first.kind, Math.max(0, place.tick), editor.state.pixelsPerSecond)
  const tried = dropped(editor.project, first, { ...place, tick }, TRIED_ID, 0)
  if (tried === editor.project) {
    // Several videos get tracks of their own, so a full one does not matter.
    const reason = dropRefusalOf(editor.project, first, place)
    return isSure || reason !== 'timeline.toast.storyboardFull' ? { reason } : {}
  }
  const landed = findClip(tried, TRIED_ID)
  if (!landed) return {}
  // A drop target gets another id with its first clip; until then it is the row under the pointer.
  const isKnown = editor.project.tracks.some(({ id }) => id === landed.track.id)
  return { landing: { clip: landed.clip, trackId: isKnown ? landed.track.id : place.trackId } }
}

export function useMaterialDrop(editor: Editor, { rows }: Lanes) {
  const [over, setOver] = useState<MaterialOver>()
  const key = useRef('')
  const enteredAt = useRef(0)
  const end = useCallback(() => {
    key.current = ''
    enteredAt.current = 0
    setOver(undefined)
  }, [])
  // A drag that ends elsewhere leaves no event here.
  useEffect(() => {
    document.addEventListener('dragend', end)
    return () => document.removeEventListener('dragend', end)
  }, [end])

  const placeOf = ({ clientX, clientY }: DragEvent): DropPlace | undefined => {
    const { tick, top } = editor.viewport.placeOf(clientX, clientY)
    const track = rowAt(rows, top)?.track
    return track && { trackId: track.id, tick: Math.max(0, tick) }
  }
  const follow = (event: DragEvent) => {
    if (!hasMaterialDragData(event.dataTransfer)) return
    event.preventDefault()
    enteredAt.current ||= event.timeStamp
    if (event.timeStamp - enteredAt.current > PASSING_MS) editor.viewport.scrollAtEdge(event.clientX, event.clientY)
    const place = placeOf(event)
    const track = editor.project.tracks.find(({ id }) => id === place?.trackId)
    if (track && isStickerTrack(track)) setActiveTrackDrag(track.id)
    // The event comes again and again while the pointer rests.
    const nextKey = `${place?.trackId} ${place?.tick}`
    if (nextKey === key.current) {
      event.dataTransfer.dropEffect = over?.reason ? 'none' : 'copy'
      return
    }
    key.current = nextKey
    const tried = place && overTrack(editor, place)
    event.dataTransfer.dropEffect = tried?.reason ? 'none' : 'copy'
    const { left = 0, top = 0 } = editor.viewport.area?.getBoundingClientRect() ?? {}
    setOver(place && { trackId: place.trackId, x: event.clientX - left, y: event.clientY - top, ...tried })
  }
  return {
    over,
    handlers: {
      onDragEnter: follow,
      onDragOver: follow,
      onDragLeave: (event: DragEvent) => {
        if (event.relatedTarget instanceof Node && event.currentTarget.contains(event.relatedTarget)) return
        end()
      },
      onDrop: (event: DragEvent) => {
        if (!hasMaterialDragData(event.dataTransfer)) return
        event.preventDefault()
        const place = placeOf(event)
        end()
        if (place) void dropMaterials(editor, readMaterialDragPayloads(event.dataTransfer), place)
        setActiveTrackDrag(undefined)
      },
    },
  }
}

interface MaterialDropMarksProps {
  over: MaterialOver | undefined
  rows: readonly RowPlace[]
  pixelsPerSecond: number
}

export function MaterialDropMarks({ over, rows, pixelsPerSecond }: MaterialDropMarksProps) {
  const target = rows.find(({ track }) => track.id === over?.trackId)
  const { clip, trackId } = over?.landing ?? {}
  const home = rows.find(({ track }) => track.id === trackId)
  if (!over || !target) return null
  return (
    <div className="timeline-marks">
      <i
        className={classNames('timeline-marks__target', over.reason && 'is-refused')}
        style={{ top: target.top, height: target.height }}
      />
      {clip && home && (
        <i
          className="timeline-marks__landing"
          style={{
            left: ticksToPixels(clip.timelineStart, pixelsPerSecond),
            width: clipWidth(clip.timelineStart, clipEnd(clip), pixelsPerSecond),
            top: home.top + 1,
            height: home.height - 3,
          }}
        />
      )}
    </div>
  )
}

export function MaterialDropReason({ over, area }: { over: MaterialOver | undefined; area: HTMLElement | null }) {
  const { t } = useI18n()
  if (!over?.reason || !area) return null
  return <ReasonAt x={over.x} y={over.y} width={area.clientWidth} height={area.clientHeight} text={t(over.reason)} />
}
