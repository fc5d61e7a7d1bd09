// What may be heard in a slot: the voice and subtitles of one voice group.
import type { MixClip, MixProject, StoryboardSlot } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips } from '../document/lookup'
import { isSubtitleLane, isVoiceLane } from '../document/track-rules'
import type { ShownText } from './shown-texts'

export interface VoiceSlotSource {
  groupId: string
  textClips: readonly MixClip[]
  voiceClips: readonly MixClip[]
  /** Pictures and subtitles still follow a voice whose sound is off. */
  muted: boolean
}

export const EMPTY_VOICE_OPTION: VoiceSlotSource = { groupId: '', textClips: [], voiceClips: [], muted: false }

const visibleVoiceLanes = (project: MixProject) => project.tracks.filter((track) => isVoiceLane(track) && track.visible)

/** By slot, then by voice group in the order of the tracks. */
export type VoiceSources = ReadonlyMap<string, ReadonlyMap<string, VoiceSlotSource>>

export function collectVoiceSources(
  project: MixProject,
  texts: readonly ShownText[],
  slots: readonly StoryboardSlot[],
): VoiceSources {
  const sources = new Map(slots.map((slot) => [slot.id, new Map<string, VoiceSlotSource>()]))
  const change = (
    clip: MixClip,
    groupId: string | undefined,
    changed: (source: VoiceSlotSource) => Partial<VoiceSlotSource>,
  ) => {
    const groups = sources.get(clip.storyboardClipId ?? '')
    if (!groups || !groupId) return
    const source = groups.get(groupId) ?? { ...EMPTY_VOICE_OPTION, groupId }
    groups.set(groupId, { ...source, ...changed(source) })
  }
  const textsByTrack = groupBy(texts, ({ track }) => track)
  const lanes = new Set(visibleVoiceLanes(project))
  for (const track of project.tracks) {
    for (const { clip, voiceGroupId } of textsByTrack.get(track) ?? []) {
      change(clip, voiceGroupId, ({ textClips }) => ({ textClips: [...textClips, clip].sort(compareClips) }))
    }
    if (!lanes.has(track)) continue
    for (const clip of track.clips) {
      if (clip.kind !== 'voice' || !clip.mediaUrl) continue
      change(clip, track.voiceGroupId, ({ voiceClips }) => ({
        voiceClips: [...voiceClips, clip].sort(compareClips),
        muted: track.muted,
      }))
    }
  }
  return sources
}

/** Voice groups in the order in which variants take them by turns. */
export const voiceGroupOrderOf = (project: MixProject): string[] => [
  ...new Set(visibleVoiceLanes(project).flatMap((track) => track.voiceGroupId || [])),
]

/** How far the voice reaches into its slot, in ticks. */
export const voiceExtentTicks = (source: VoiceSlotSource, slot: StoryboardSlot): number =>
  Math.max(0, ...source.voiceClips.map((clip) => Math.round(clipEnd(clip) - slot.timelineStart)))

/** Without a storyboard: for every slot that clips still name, the voice group whose subtitles are shown; one that speaks goes first. */
export function primaryVoiceGroups(project: MixProject): Map<string, string> {
  const speaking = new Map<string | undefined, string | undefined>()
  for (const track of visibleVoiceLanes(project).reverse()) {
    for (const clip of track.clips) speaking.set(clip.storyboardClipId, track.voiceGroupId)
  }
  const primary = new Map<string, string>()
  for (const track of project.tracks) {
    if (!isSubtitleLane(track) || !track.visible || !track.voiceGroupId) continue
    for (const { kind, storyboardClipId: slotId } of track.clips) {
      if (kind !== 'text' || !slotId) continue
      if (!primary.has(slotId) || track.voiceGroupId === speaking.get(slotId)) primary.set(slotId, track.voiceGroupId)
    }
  }
  return primary
}
