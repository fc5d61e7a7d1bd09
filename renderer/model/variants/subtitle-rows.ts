// The subtitles of a timeline slot by slot, as the subtitle panel lists and edits them.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { type I18nKey, type MessageValues, translate } from '../../i18n/translate'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips, slotsOf } from '../document/lookup'
import { ticksToSeconds } from '../document/time'
import { isSubtitleLane } from '../document/track-rules'
import { splitAtCommas } from '../new-project/shots'

interface SubtitleSegment {
  clipId: string
  text: string
  /** Grapheme indexes. */
  keywords: number[]
  trackId: string
  /** Number of the subtitle lane, from 1. */
  trackIndex: number
}

export interface StoryboardSubtitleRow {
  storyboardClipId: string
  /** From 1. */
  index: number
  label: string
  text: string
  clipIds: string[]
  hasSubtitle: boolean
  keywords: number[]
  segments: SubtitleSegment[]
  startSeconds: number
  endSeconds: number
}

type Translate = (key: I18nKey, values?: MessageValues) => string

interface Subtitle {
  clip: MixClip
  track: MixTrack
  /** Number of the subtitle lane, from 1. */
  trackIndex: number
}

const subtitlesOf = (project: MixProject): Subtitle[] =>
  project.tracks
    .filter(isSubtitleLane)
    .flatMap((track, lane) => track.clips.map((clip) => ({ clip, track, trackIndex: lane + 1 })))
    .filter(({ clip }) => clip.kind === 'text')

const segmentsInOrder = (subtitles: readonly Subtitle[]): SubtitleSegment[] =>
  [...subtitles]
    .sort((a, b) => a.clip.timelineStart - b.clip.timelineStart)
    .map(({ clip, track, trackIndex }) => ({
      clipId: clip.id,
      text: clip.name,
      keywords: [...(clip.textStyle?.keywords ?? [])],
      trackId: track.id,
      trackIndex,
    }))

export const storyboardSlotLabel = (index: number, t: Translate = translate): string =>
  t('clipLabel.storyboardCompact', { index })

export function storyboardSubtitleRows(
  project: MixProject | null | undefined,
  t: Translate = translate,
): StoryboardSubtitleRow[] {
  if (!project) return []
  const bySlot = groupBy(subtitlesOf(project), ({ clip }) => clip.storyboardClipId)
  return [...slotsOf(project)].sort(compareClips).map((slot, place) => {
    const segments = segmentsInOrder(bySlot.get(slot.id) ?? [])
    const texts = segments.map(({ text }) => text.trim()).filter(Boolean)
    return {
      storyboardClipId: slot.id,
      index: place + 1,
      label: storyboardSlotLabel(place + 1, t),
      text: texts.join('，'),
      clipIds: segments.map(({ clipId }) => clipId),
      hasSubtitle: segments.length > 0,
      keywords: segments[0]?.keywords ?? [],
      segments,
      startSeconds: ticksToSeconds(slot.timelineStart),
      endSeconds: ticksToSeconds(clipEnd(slot)),
    }
  })
}

/** At the very end the last row still holds. */
export function segmentAtTime<Row extends Pick<StoryboardSubtitleRow, 'startSeconds' | 'endSeconds'>>(
  rows: readonly Row[],
  seconds: number,
): Row | undefined {
  const last = rows.at(-1)
  const isAtEnd = last && Number.isFinite(seconds) && seconds >= last.endSeconds - 0.001
  return (
    rows.find(({ startSeconds, endSeconds }) => startSeconds <= seconds && seconds < endSeconds) ??
    (isAtEnd ? last : undefined)
  )
}

/** Spreads a text over as many subtitles as there are: what is too much joins the last one. */
export function splitSubtitleLines(text: string, count: number): string[] {
  if (count <= 0) return []
  const parts = splitAtCommas(text)
  const lines = [...parts.slice(0, count - 1), parts.slice(count - 1).join('，')]
  return Array.from({ length: count }, (_, index) => lines[index] ?? '')
}
