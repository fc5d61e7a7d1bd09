import { EyeOff, Smile, VolumeX } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import type { ClipTransition, MixClip } from '../../../common/records/mix-project'
import { TRANSITION_PRESETS } from '../../../common/transitions'
import { type Translate, useI18n } from '../../i18n/locale'
import { speedOf } from '../../model/document/lookup'
import { pixelsToTicks, ticksToPixels } from '../../model/document/time'
import { formatSpeedLabel } from '../../model/document/timeline-layout'
import { classNames } from '../../ui/kit/class-names'
import { TransitionIcon } from '../../ui/kit/own-icons'
import { localizedClipLabel } from '../labels'
import { AudioWaveform } from './audio-waveform'
import { FrameStrip } from './frame-strip'
import './clip-box.css'

/** Narrower clips have no room for marks beside their name. */
const TAG_MIN_PX = 52

/** By its colours: those of a document may be older than these. */
export type ClipLook = 'slot' | 'video' | 'voice' | 'music' | 'subtitle' | 'text' | 'sticker'

export function lookOf({ kind, storyboardClipId }: Pick<MixClip, 'kind' | 'storyboardClipId'>): ClipLook {
  if (kind === 'edit') return 'slot'
  if (kind === 'audio') return 'music'
  if (kind === 'text') return storyboardClipId ? 'subtitle' : 'text'
  return kind === 'voice' || kind === 'sticker' ? kind : 'video'
}

export interface ClipBoxProps {
  clip: MixClip
  left: number
  width: number
  height: number
  pixelsPerSecond: number
  /** The part in view, in pixels from the clip's start: long clips have no more than that drawn. */
  from: number
  to: number
  /** Something else of its kind is on show in its place. */
  isIdle?: boolean
  /** Of clips whose own name says less: which slot and candidate the edit track shows, or the number of a slot. */
  note?: string
  className?: string
  /** Away from its row, where the frames of all videos lie below. */
  isAlone?: boolean
}

export const hasPicture = ({ kind, thumbnailUrl, spriteIndexJson }: MixClip): boolean =>
  kind === 'video' && (!!thumbnailUrl || !!spriteIndexJson)

function speedTag(clip: MixClip, corner = false): ReactNode {
  const speed = speedOf(clip)
  if (speed === 1) return null
  return (
    <span className={classNames('timeline-clip__tag num', corner && 'timeline-clip__tag--bottom')}>
      {formatSpeedLabel(speed)}x
    </span>
  )
}

const transitionName = ({ type }: ClipTransition, t: Translate): string => {
  const preset = TRANSITION_PRESETS.find((other) => other.type === type)
  return preset ? t(preset.labelKey) : type
}

/** Where there is little room the number stays: all else is the same for every slot. */
function SlotName({ name }: { name: string }) {
  const [, word, number] = /^(\D+)(\d+)$/.exec(name) ?? []
  if (!number) return <b>{name}</b>
  return (
    <b className="timeline-clip__numbered">
      <span>{word}</span>
      {number}
    </b>
  )
}

function SlotContent({ clip, note }: ClipBoxProps) {
  const { t } = useI18n()
  return (
    <>
      {clip.transition && (
        <span
          className="timeline-clip__transition"
          title={t('timeline.clip.transitionTip', { name: transitionName(clip.transition, t) })}
        >
          <TransitionIcon className="i i-12" />
        </span>
      )}
      <SlotName name={note ?? localizedClipLabel(clip, t)} />
      <span className="cut num">{clip.secondaryLabel}</span>
    </>
  )
}

function VideoContent({ clip, width, height, pixelsPerSecond, from, to, note, isAlone }: ClipBoxProps) {
  const { t } = useI18n()
  const hasTags = width >= TAG_MIN_PX
  return (
    <>
      {isAlone && <FrameStrip {...{ clip, from, to, height, pixelsPerSecond }} />}
      {!hasPicture(clip) && <span className="timeline-clip__name cut">{localizedClipLabel(clip, t)}</span>}
      <span className="timeline-clip__tags">
        {hasTags && note && <span className="timeline-clip__tag">{note}</span>}
        {clip.disabled && (
          <span className="timeline-clip__tag timeline-clip__tag--off">
            <EyeOff className="i i-12" />
          </span>
        )}
        {!clip.disabled && clip.audioMuted && (
          <span className="timeline-clip__tag timeline-clip__tag--muted">
            <VolumeX className="i i-12" />
          </span>
        )}
      </span>
      {hasTags && speedTag(clip, true)}
    </>
  )
}

/** The bars of the part in view, as if the clip were no longer than that. */
function Wave({ clip, from, to, pixelsPerSecond }: ClipBoxProps) {
  const skipped = pixelsToTicks(from, pixelsPerSecond) * speedOf(clip)
  return (
    <span className="timeline-clip__wave" style={{ left: from, width: to - from }}>
      <AudioWaveform
        clip={from > 0 ? { ...clip, sourceStart: clip.sourceStart + skipped } : clip}
        clipWidth={to - from}
        pixelsPerSecond={pixelsPerSecond}
      />
    </span>
  )
}

function Content(props: ClipBoxProps) {
  const { t } = useI18n()
  const { clip, width } = props
  switch (lookOf(clip)) {
    case 'slot':
      return <SlotContent {...props} />
    case 'video':
      return <VideoContent {...props} />
    case 'voice':
    case 'music':
      return (
        <>
          <Wave {...props} />
          <span className="timeline-clip__name cut">{localizedClipLabel(clip, t)}</span>
          {width >= 2 * TAG_MIN_PX && speedTag(clip)}
        </>
      )
    case 'sticker':
      return (
        <>
          <Smile className="i i-12" />
          <span className="cut">{localizedClipLabel(clip, t)}</span>
        </>
      )
    default:
      return <span className="cut">{localizedClipLabel(clip, t)}</span>
  }
}

/** A clip as it lies on its row. All that changes with the pointer or the selection is drawn above it. */
export const ClipBox = memo(function ClipBox(props: ClipBoxProps) {
  const { t } = useI18n()
  const { clip, left, width, isIdle, className } = props
  return (
    <div
      className={classNames(
        `timeline-clip timeline-clip--${lookOf(clip)}`,
        clip.disabled && 'is-disabled',
        isIdle && 'is-idle',
        hasPicture(clip) && !props.isAlone && 'has-frames-below',
        className,
      )}
      data-clip-id={clip.id}
      title={localizedClipLabel(clip, t)}
      style={{ left, width }}
    >
      <Content {...props} />
    </div>
  )
})

/** Widths as they are drawn: a pixel stays free between neighbours. */
export const clipWidth = (startTicks: number, endTicks: number, pixelsPerSecond: number): number =>
  Math.max(1, ticksToPixels(endTicks - startTicks, pixelsPerSecond) - 1)
