import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { setPlacementLimit } from '../document/edit'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips } from '../document/lookup'
import { SLOT_EDGE_TOLERANCE_TICKS } from '../document/time'
import { isSubtitleLane, isVoiceLane, voiceSlotKey } from '../document/track-rules'
import { syncEditMirrors } from '../edit-track/write-back'

/** Texts have no source: every length is their own. Changes the clip. */
export function setOwnLength(clip: MixClip, start: number, length: number): void {
  clip.timelineStart = start
  clip.timelineDuration = length
  clip.sourceDuration = length
  clip.sourceTotalDuration = length
  setPlacementLimit(clip, length)
}

export interface SubtitleFit {
  groupIds?: ReadonlySet<string>
  storyboardId?: string
  /** How the subtitles of a slot share its voice: by their characters, else by their present lengths. */
  weightMode?: 'text' | 'length'
}

/** The subtitles of a slot cover exactly what its voice covers. */
export function fitSubtitlesToVoice(
  project: MixProject,
  { groupIds, storyboardId, weightMode = 'length' }: SubtitleFit = {},
): void {
  const isWanted = (track: MixTrack) => !!track.voiceGroupId && (!groupIds || groupIds.has(track.voiceGroupId))
  const clipsBySlot = (track: MixTrack, kind: MixClip['kind']) =>
    groupBy(
      track.clips.filter((clip) => clip.kind === kind && (!storyboardId || clip.storyboardClipId === storyboardId)),
      (clip) => voiceSlotKey(track.voiceGroupId, clip.storyboardClipId),
    )

  const voices = new Map<string, { start: number; end: number }>()
  for (const lane of project.tracks.filter((track) => isVoiceLane(track) && isWanted(track))) {
    for (const [key, clips] of clipsBySlot(lane, 'voice')) {
      if (!key) continue
      const start = Math.min(...clips.map((clip) => clip.timelineStart))
      voices.set(key, { start, end: Math.max(...clips.map(clipEnd)) })
    }
  }
  if (voices.size === 0) return

  for (const lane of project.tracks.filter((track) => isSubtitleLane(track) && isWanted(track))) {
    for (const [key, clips] of clipsBySlot(lane, 'text')) {
      const voice = voices.get(key ?? '')
      if (!voice) continue
      const fitted = spreadSubtitles(clips.sort(compareClips), voice.start, voice.end - voice.start, weightMode)
      if (fitted) for (const clip of clips) syncEditMirrors(project, clip)
    }
  }
}

/** False when the subtitles already fit. */
function spreadSubtitles(
  clips: readonly MixClip[],
  start: number,
  voiceLength: number,
  weightMode: SubtitleFit['weightMode'],
): boolean {
  const length = Math.max(1, voiceLength)
  const present = clips.reduce((sum, clip) => sum + clip.timelineDuration, 0)
  const isNear = (a: number, b: number) => Math.abs(a - b) <= SLOT_EDGE_TOLERANCE_TICKS
  if (isNear(clips[0]?.timelineStart ?? start, start) && isNear(present, length)) return false
  const weights = clips.map((clip) =>
    Math.max(1, weightMode === 'text' ? [...clip.name].length : clip.timelineDuration),
  )
  shareLength(length, weights).reduce((cursor, share, index) => {
    const clip = clips[index]
    if (clip) setOwnLength(clip, cursor, share)
    return cursor + share
  }, start)
  return true
}

/** Splits a length by weights; every part is at least 1, and rounding goes to the last. */
export function shareLength(length: number, weights: readonly number[]): number[] {
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  let used = 0
  return weights.map((weight, index) => {
    const after = weights.length - 1 - index
    const most = Math.max(1, length - used - after)
    const share = after === 0 ? most : Math.min(Math.max(1, Math.round((length * weight) / total)), most)
    used += share
    return share
  })
}
