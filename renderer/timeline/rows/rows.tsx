import { Plus } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { MixClip, MixTrack } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import { clipEnd } from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { classNames } from '../../ui/kit/class-names'
import { type SlotEnds, shownEnd } from '../gestures/layout'
import type { Editor } from '../state/editor'
import { ClipBox, type ClipBoxProps, type ClipLook, clipWidth, lookOf } from './clip-box'
import { laneButtonOf, laneHintOf } from './lane-hints'
import './rows.css'

/** Narrower clips carry neither name nor handle; a row draws them all as one shape. */
export const NARROW_PX = 20

interface RowProps {
  editor: Editor
  track: MixTrack
  top: number
  height: number
  left: number
  right: number
  slotEnds: SlotEnds
  pixelsPerSecond: number
  /** Slots for which other tracks are on show, one a line; for free texts "all" or nothing. */
  idle: string
  /** What the clips are called here, by clip, where that is not their own name: "id\tname", one a line. */
  notes: string
  /** The composite group's header has no clips of its own. */
  children?: ReactNode
}

interface Narrow {
  look: ClipLook
  isIdle: boolean
  path: string
}

/** Gets nothing that changes while something else does: no project, no selection, no fresh function. */
export const Row = memo(function Row(props: RowProps) {
  const { editor, track, top, height, left, right, slotEnds, pixelsPerSecond, idle, notes, children } = props
  const boxes: ClipBoxProps[] = []
  const narrow = new Map<string, Narrow>()
  const idleSlots = new Set(idle ? idle.split('\n') : [])
  const noteOf = new Map(notes.split('\n').map((line) => line.split('\t') as [string, string]))
  for (const clip of track.clips) {
    const start = ticksToPixels(clip.timelineStart, pixelsPerSecond)
    const end = shownEnd(track, clip, slotEnds)
    if (end <= clip.timelineStart) continue
    const width = clipWidth(clip.timelineStart, end, pixelsPerSecond)
    if (start > right || start + width < left) continue
    const isIdle = idle === 'all' || idleSlots.has(clip.storyboardClipId ?? '')
    if (width >= NARROW_PX) {
      const [from, to] = [Math.max(0, left - start), Math.min(width, right - start)]
      const note = noteOf.get(clip.id)
      boxes.push({ clip, left: start, width, height: height - 3, pixelsPerSecond, from, to, isIdle, note })
      continue
    }
    const look = lookOf(clip)
    const key = `${look} ${isIdle}`
    const shape = narrow.get(key) ?? { look, isIdle, path: '' }
    shape.path += `M${(start - left).toFixed(1)} 1h${width.toFixed(1)}v${height - 3}h${(-width).toFixed(1)}z`
    narrow.set(key, shape)
  }
  return (
    <div
      className={classNames(
        'timeline-row',
        !track.visible && 'is-hidden',
        track.muted && 'is-muted',
        track.locked && 'is-locked',
        track.textHidden && 'is-text-hidden',
      )}
      data-track-id={track.id}
      data-kind={track.kind}
      data-lane={track.voiceLane}
      style={{ top, height }}
    >
      {narrow.size > 0 && (
        <svg aria-hidden="true" style={{ left }} width={right - left} height={height}>
          {[...narrow.values()].map(({ look, isIdle, path }) => (
            <path
              key={`${look} ${isIdle}`}
              className={classNames(`timeline-clip--${look}`, isIdle && 'is-idle')}
              d={path}
            />
          ))}
        </svg>
      )}
      {boxes.map((box) => (
        <ClipBox key={box.clip.id} {...box} />
      ))}
      {children}
      <LaneEnd {...{ editor, track, pixelsPerSecond }} />
    </div>
  )
})

/** Behind the last clip: what an empty lane is for, and the button that adds the next one. */
function LaneEnd({ editor, track, pixelsPerSecond }: Pick<RowProps, 'editor' | 'track' | 'pixelsPerSecond'>) {
  const { t } = useI18n()
  const hint = laneHintOf(track, t)
  const button = track.locked ? undefined : laneButtonOf(track)
  if (!hint && !button) return null
  const end = ticksToPixels(Math.max(0, ...track.clips.map(clipEnd)), pixelsPerSecond)
  return (
    <div className="timeline-row__end" style={{ left: end + (hint && track.clips.length > 0 ? 15 : 6) }}>
      {hint && <p className="timeline-row__hint">{hint}</p>}
      {button && (
        <button
          type="button"
          className="timeline-row__add"
          aria-label={t(button.label)}
          data-instant-tip={t(button.tip)}
          data-instant-tip-side="top"
          onClick={() => button.add(editor, track)}
        >
          <Plus className="i i-14" />
        </button>
      )}
    </div>
  )
}

interface FoldProps {
  clips: readonly MixClip[]
  look: ClipLook | 'reach'
  top: number
  height: number
  pixelsPerSecond: number
}

/** Bars without names, where there is no room for more. */
export const Fold = memo(function Fold({ clips, look, top, height, pixelsPerSecond }: FoldProps) {
  return (
    <div className={`timeline-fold timeline-clip--${look}`} style={{ top, height }}>
      {clips.map((clip) => (
        <i
          key={clip.id}
          style={{
            left: ticksToPixels(clip.timelineStart, pixelsPerSecond),
            width: clipWidth(clip.timelineStart, clipEnd(clip), pixelsPerSecond),
          }}
        />
      ))}
    </div>
  )
})
