// What may be seen in a slot: runs of videos that follow each other on one track. Runs on other tracks, and videos lying
// over each other, are alternatives.
import type { MixClip, MixProject, StoryboardSlot } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, compareIds } from '../document/lookup'
import { isOrdinaryVideoTrack } from '../document/track-rules'

export interface SlotCandidate {
  clip: MixClip
  trackIndex: number
  clipIndex: number
  trackMuted: boolean
  /** Of the slot, in ticks. */
  storyboardStart: number
  storyboardDuration: number
}

/** Videos that play one after the other. */
export type CandidateGroup = readonly SlotCandidate[]

export interface UsableSlot {
  /** Missing in projects without a storyboard, where every video is a slot of its own. */
  storyboard?: StoryboardSlot
  groups: readonly CandidateGroup[]
}

const videoCandidates = (project: MixProject): SlotCandidate[] =>
  project.tracks.flatMap((track, trackIndex) => {
    if (!isOrdinaryVideoTrack(track) || !track.visible) return []
    return track.clips.flatMap((clip, clipIndex) => {
      if (clip.kind !== 'video' || !clip.mediaUrl) return []
      const span = { storyboardStart: clip.timelineStart, storyboardDuration: clip.timelineDuration }
      return [{ clip, trackIndex, clipIndex, trackMuted: track.muted, ...span }]
    })
  })

const compareSlotCandidates = (a: SlotCandidate, b: SlotCandidate): number =>
  (a.clip.storyboardOrder ?? Number.MAX_SAFE_INTEGER) - (b.clip.storyboardOrder ?? Number.MAX_SAFE_INTEGER) ||
  a.trackIndex - b.trackIndex ||
  a.clipIndex - b.clipIndex ||
  compareIds(a.clip, b.clip)

const compareStarts = (a: SlotCandidate, b: SlotCandidate): number =>
  a.clip.timelineStart - b.clip.timelineStart || compareSlotCandidates(a, b)

/** The videos of one track, cut where one begins before the last has ended. A video without room stands alone. */
function runsOf(candidates: readonly SlotCandidate[]): CandidateGroup[] {
  const runs: SlotCandidate[][] = []
  let open: SlotCandidate[] | undefined
  let end = 0
  for (const candidate of [...candidates].sort(compareStarts)) {
    const { clip } = candidate
    if (clip.storyboardHidden) {
      runs.push([candidate])
    } else if (open && clip.timelineStart >= end - 1) {
      open.push(candidate)
      end = Math.max(end, clipEnd(clip))
    } else {
      open = [candidate]
      runs.push(open)
      end = clipEnd(clip)
    }
  }
  return runs
}

/** Equal for groups that show the same. */
const pictureKey = (group: CandidateGroup): string =>
  JSON.stringify(
    group.map(({ clip }) => [
      clip.assetId,
      clip.mediaUrl,
      clip.sourceStart,
      clip.placementMaxDuration,
      clip.timelineStart,
    ]),
  )

export function groupSlotCandidates(candidates: readonly SlotCandidate[]): CandidateGroup[] {
  const byTrack = [...groupBy(candidates, ({ trackIndex }) => trackIndex)].sort(([a], [b]) => a - b)
  const groups = byTrack.flatMap(([, onTrack]) => runsOf(onTrack))
  const seen = new Set<string>()
  return groups.filter((group) => {
    const key = pictureKey(group)
    return !seen.has(key) && seen.add(key)
  })
}

/** The slots that have videos, in their order. */
export function usableSlotsOf(project: MixProject, storyboards: readonly StoryboardSlot[]): UsableSlot[] {
  const candidates = videoCandidates(project)
  if (storyboards.length === 0) return candidates.sort(compareStarts).map((candidate) => ({ groups: [[candidate]] }))
  const bySlot = groupBy(candidates, ({ clip }) => clip.storyboardClipId)
  return storyboards.flatMap((storyboard) => {
    const span = { storyboardStart: storyboard.timelineStart, storyboardDuration: storyboard.timelineDuration }
    const groups = groupSlotCandidates(
      (bySlot.get(storyboard.id) ?? []).map((candidate) => ({ ...candidate, ...span })),
    )
    return groups.length > 0 ? [{ storyboard, groups }] : []
  })
}
