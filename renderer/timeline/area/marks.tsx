import { Ban } from 'lucide-react'
import { useMemo } from 'react'
import type { MixTrack } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import { clipEnd } from '../../model/document/lookup'
import { formatTimecode, ticksToPixels, ticksToSeconds } from '../../model/document/time'
import { canTrimStart, isEditableTrack } from '../../model/document/track-rules'
import { classNames } from '../../ui/kit/class-names'
import { reachedClip } from '../gestures/clip-keys'
import { type RowPlace, type SlotEnds, shownEnd } from '../gestures/layout'
import type { Ghost, LiveTime } from '../gestures/live'
import { localizedClipLabel, localizedTrackName } from '../labels'
import { ClipBox, clipWidth } from '../rows/clip-box'
import { type Editor, useEditorView } from '../state/editor'
import type { DrawnPart } from '../state/viewport'
import './marks.css'

/** Of larger groups only the shapes are drawn: their contents would cost more than the whole timeline. */
const MAX_DETAILED_GHOSTS = 6

interface MarksProps {
  editor: Editor
  rows: readonly RowPlace[]
  part: DrawnPart
  slotEnds: SlotEnds
  pixelsPerSecond: number
  /** Names the mark of the clip that the keyboard has reached. */
  reachedMarkId?: string
}

/** All that changes with the pointer or the selection lies above the rows, so that they stay as they are. */
export function Marks({ editor, rows, part, slotEnds, pixelsPerSecond, reachedMarkId }: MarksProps) {
  const { t } = useI18n()
  const reachedId = useEditorView(editor, (view) => view.reachedId)
  const live = useEditorView(editor, (view) => view.live)
  const kept = useEditorView(editor, (view) => view.state.selection)
  const selection = useMemo(() => (live ? new Set(live.selection) : kept), [live, kept])
  const places = useMemo(() => new Map(rows.map((row) => [row.track.id, row])), [rows])
  const x = (tick: number) => ticksToPixels(tick, pixelsPerSecond)

  const boxOf = (track: MixTrack, start: number, end: number) => {
    const row = places.get(track.id)
    if (!row || x(end) < part.left || x(start) > part.right || row.top > part.bottom) return undefined
    return { left: x(start), width: clipWidth(start, end, pixelsPerSecond), top: row.top + 1, height: row.height - 3 }
  }
  const { ghosts = [], landing, band, snap, reason, targetId, rest } = live ?? {}
  const selected = rows.flatMap(({ track, folded }) =>
    folded ? [] : track.clips.filter((clip) => selection.has(clip.id)).map((clip) => ({ clip, track })),
  )
  const reached = reachedId === undefined ? undefined : reachedClip(editor, { rows, slotEnds })
  const target = ghosts.length > 0 && targetId ? places.get(targetId) : undefined
  const restTrack = rest && places.get(rest.trackId)?.track
  const restBox = restTrack && boxOf(restTrack, rest.start, rest.end)
  return (
    <div className="timeline-marks">
      {target && (
        <i
          className={classNames('timeline-marks__target', reason && 'is-refused')}
          style={{ top: target.top, height: target.height }}
        />
      )}
      {selected.map(({ clip, track }) => {
        const box = boxOf(track, clip.timelineStart, shownEnd(track, clip, slotEnds))
        if (!box) return null
        if (ghosts.length > 0) return <i key={clip.id} className="timeline-marks__from" style={box} />
        return <i key={clip.id} className={ringClass(track, selected.length)} style={box} />
      })}
      {rest && restBox && <i className="timeline-marks__rest" style={{ ...restBox, background: rest.clip.color }} />}
      {landing && ghosts[0] && (
        <Landing
          box={boxOf(landingTrack(rows, landing.trackId, ghosts[0]), landing.clip.timelineStart, clipEnd(landing.clip))}
        />
      )}
      {ghosts.map((ghost) => {
        const box = boxOf(ghost.track, ghost.start, ghost.start + shownLength(ghost, slotEnds))
        return (
          box && (
            <GhostBox
              key={ghost.clip.id}
              {...{ ghost, box, pixelsPerSecond }}
              isRefused={!!reason}
              isDetailed={ghosts.length <= MAX_DETAILED_GHOSTS}
            />
          )
        )
      })}
      {reached && (
        <button
          key={reachedId}
          id={reachedMarkId}
          type="button"
          tabIndex={-1}
          className="timeline-marks__reached"
          aria-label={`${localizedTrackName(reached.track, t)} ${localizedClipLabel(reached.clip, t)}`}
          aria-pressed={selection.has(reached.clip.id)}
          style={boxOf(reached.track, reached.clip.timelineStart, shownEnd(reached.track, reached.clip, slotEnds))}
        />
      )}
      {snap && <i className="timeline-marks__guide" style={{ left: x(snap.tick) }} />}
      {band && (
        <i
          className="timeline-marks__band"
          style={{ left: x(band.start), width: x(band.end - band.start), ...band.rows }}
        />
      )}
    </div>
  )
}

/** Several clips have no handles: they are not trimmed together. */
const ringClass = (track: MixTrack, count: number): string =>
  classNames(
    'timeline-marks__ring',
    count === 1 && isEditableTrack(track) && 'has-end',
    count === 1 && canTrimStart(track) && !track.locked && 'has-start',
  )

const landingTrack = (rows: readonly RowPlace[], trackId: string, ghost: Ghost): MixTrack =>
  rows.find(({ track }) => track.id === trackId)?.track ?? ghost.track

const shownLength = ({ clip, track }: Ghost, slotEnds: SlotEnds): number =>
  Math.max(1, shownEnd(track, clip, slotEnds) - clip.timelineStart)

interface Box {
  left: number
  width: number
  top: number
  height: number
}

const Landing = ({ box }: { box?: Box }) => box && <i className="timeline-marks__landing" style={box} />

interface GhostBoxProps {
  ghost: Ghost
  box: Box
  pixelsPerSecond: number
  isRefused: boolean
  isDetailed: boolean
}

/** Only its place changes with the pointer; what it shows stays drawn. */
function GhostBox({ ghost: { clip }, box, pixelsPerSecond, isRefused, isDetailed }: GhostBoxProps) {
  const { left, top, width, height } = box
  return (
    <div
      className={classNames('timeline-marks__ghost', isRefused && 'is-refused')}
      style={{
        transform: `translate(${left}px, ${top}px)`,
        width,
        height,
        background: isDetailed ? undefined : clip.color,
      }}
    >
      {isDetailed && (
        <ClipBox isAlone {...{ clip, width, height, pixelsPerSecond }} left={0} from={0} to={Math.min(width, 2400)} />
      )}
    </div>
  )
}

const signed = (ticks: number): string => `${ticks < 0 ? '−' : '+'}${Math.abs(ticksToSeconds(ticks)).toFixed(2)}s`

/** The new start, or the new length, and the difference; on the ruler, where times stand. */
export function LiveChip({ editor, pixelsPerSecond }: { editor: Editor; pixelsPerSecond: number }) {
  const time = useEditorView(editor, (view): LiveTime | undefined => view.live?.time)
  const rate = useEditorView(editor, (view) => view.state.project.frameRate)
  if (!time) return null
  const { tick, length, change } = time
  return (
    <span className="timeline-chip num" style={{ left: ticksToPixels(tick, pixelsPerSecond) + 5 }}>
      {length === undefined ? formatTimecode(tick, true, rate).slice(3) : `${ticksToSeconds(length).toFixed(2)}s`}
      <small>{signed(change)}</small>
    </span>
  )
}

/** Stands beside the pointer, wherever the timeline is scrolled to. */
export function LiveReason({ editor }: { editor: Editor }) {
  const { t } = useI18n()
  const reason = useEditorView(editor, (view) => view.live?.reason)
  const at = useEditorView(editor, (view) => ('at' in view.gesture ? view.gesture.at : undefined))
  const area = editor.viewport.area?.getBoundingClientRect()
  if (!reason || !at || !area) return null
  return (
    <ReasonAt
      {...{ x: at.x - area.left, y: at.y - area.top, width: area.width, height: area.height }}
      text={t(reason)}
    />
  )
}

interface ReasonAtProps {
  x: number
  y: number
  /** Of the box it must stay in. */
  width: number
  height: number
  text: string
}

export function ReasonAt({ x, y, width, height, text }: ReasonAtProps) {
  const side = x > width - 220 ? { right: width - x + 12 } : { left: x + 18 }
  return (
    <output className="timeline-chip timeline-chip--refusal" style={{ ...side, top: Math.min(y + 20, height - 28) }}>
      <Ban className="i i-12" />
      {text}
    </output>
  )
}
