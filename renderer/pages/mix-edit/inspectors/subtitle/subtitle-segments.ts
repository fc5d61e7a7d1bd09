import type { StoryboardSubtitleRow } from '../../../../model/variants/subtitle-rows'

export type SubtitleSegment = StoryboardSubtitleRow['segments'][number]

/** What one voice says in a shot. */
export interface Sentence {
  trackId: string
  trackIndex: number
  segments: readonly SubtitleSegment[]
}

export function sentencesOf(segments: readonly SubtitleSegment[]): Sentence[] {
  const lanes = new Map<string, SubtitleSegment[]>()
  for (const segment of segments) lanes.set(segment.trackId, [...(lanes.get(segment.trackId) ?? []), segment])
  return [...lanes.values()]
    .flatMap((lane) => (lane[0] ? [{ trackId: lane[0].trackId, trackIndex: lane[0].trackIndex, segments: lane }] : []))
    .sort((a, b) => a.trackIndex - b.trackIndex)
}

/** The segments as they stand in the panel. */
export const inReadingOrder = (sentences: readonly Sentence[]): SubtitleSegment[] =>
  sentences.flatMap((sentence) => sentence.segments)

export const neighbourOf = (
  segments: readonly SubtitleSegment[],
  clipId: string,
  distance: 1 | -1,
): SubtitleSegment | undefined => {
  const place = segments.findIndex((segment) => segment.clipId === clipId)
  const neighbour = place < 0 ? undefined : segments[place + distance]
  return neighbour?.trackId === segments[place]?.trackId ? neighbour : undefined
}
