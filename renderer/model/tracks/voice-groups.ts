// A voice group is a pair of lanes: subtitles above, the voice that speaks them below. Passes change the working copy.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { defaultTextStyle } from '../document/clip-defaults'
import { groupBy } from '../document/group-by'
import { clipEnd, compareClips, speedOf, storyboardTrackOf } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import { TRACK_HEIGHTS } from '../document/track-height'
import { makeTrack } from './make-track'
import { fitSubtitlesToVoice } from './subtitle-fit'

/**
 * The lane settles the track kind in makeVoiceLane: 'subtitle' becomes a 'text' track, 'audio' a
 * 'voice' track.
 */
export type VoiceLane = 'subtitle' | 'audio'
/**
 * Group id, prefix of the lane and clip ids, and also the bare track id that
 * ensureDefaultVoiceGroup looks for and converts.
 */
export const DEFAULT_VOICE_GROUP_ID = 'voice-default'
export const VOICE_PENDING_LABEL = '待生成口播'

/**
 * The default height depends on `lane`, so callers that only want to reach the later parameters
 * pass undefined for it, as defaultVoiceLaneTrack does.
 */
export function makeVoiceLane(
  lane: VoiceLane,
  id: string,
  groupId: string,
  name: string,
  height: number = lane === 'subtitle' ? TRACK_HEIGHTS.text : TRACK_HEIGHTS.voice,
  clips: MixClip[] = [],
  helperText?: string,
): MixTrack {
  const kind = lane === 'subtitle' ? 'text' : 'voice'
  return { ...makeTrack(id, kind, name, height, clips, helperText), voiceGroupId: groupId, voiceLane: lane }
}

export function defaultVoiceLaneTrack(lane: VoiceLane): MixTrack {
  const [name, hint] =
    lane === 'subtitle'
      ? ['默认口播 · 字幕', '根据分镜自动生成默认字幕片段']
      : ['默认口播 · 音频', '根据分镜自动生成默认口播音频片段']
  return makeVoiceLane(lane, `${DEFAULT_VOICE_GROUP_ID}-${lane}`, DEFAULT_VOICE_GROUP_ID, name, undefined, [], hint)
}

/** Stands for speech that is still to be made; imports and builders start from it. */
export function defaultVoiceClip(slot: StoryboardSlot, slotIndex: number, lane: VoiceLane): MixClip {
  // The id follows from lane and slot alone: slot `s1` gives `voice-default-audio-s1` on each
  // call, so two clips made for the same slot and lane would share it.
  return makeClip(lane === 'subtitle' ? 'text' : 'voice', slot.timelineStart, slot.timelineDuration, {
    id: `${DEFAULT_VOICE_GROUP_ID}-${lane}-${slot.id}`,
    name: `口播 ${slotIndex + 1}`,
    storyboardClipId: slot.id,
    ...(lane === 'subtitle' ? { textStyle: defaultTextStyle() } : { secondaryLabel: VOICE_PENDING_LABEL, speed: 1 }),
  })
}

/** The lanes of the default group above the music, made when missing; a project with other voice groups needs none. */
export function ensureDefaultVoiceGroup(project: MixProject): void {
  // Without slots the project stays untouched, and a track with the bare group id isn't converted
  // either.
  if (!storyboardTrackOf(project)?.clips.length) return
  const lanes = { subtitle: defaultVoiceLaneTrack('subtitle'), audio: defaultVoiceLaneTrack('audio') }
  // Such a track becomes the audio lane in place and keeps its clips. This has to come before the
  // lookups below, which find it by its new id.
  const legacy = project.tracks.find((track) => track.id === DEFAULT_VOICE_GROUP_ID && track.kind === 'voice')
  if (legacy) {
    const { id, name, height } = lanes.audio
    Object.assign(legacy, { id, name, height, voiceGroupId: DEFAULT_VOICE_GROUP_ID, voiceLane: 'audio' })
  }
  const standing = (lane: MixTrack) => project.tracks.find((track) => track.id === lane.id && track.kind === lane.kind)
  // A voice track that isn't the default audio lane means the project has its own voices. The
  // converted track doesn't count as one, because it already carries the lane's id.
  if (!standing(lanes.audio) && project.tracks.some((track) => track.kind === 'voice')) return
  const group = [standing(lanes.subtitle) ?? lanes.subtitle, standing(lanes.audio) ?? lanes.audio]
  // The lanes are taken out before the music is looked up, so that the index fits the shortened
  // list. From video, audio lane, bgm remain video, bgm; the group goes in at 1, giving video,
  // subtitle, audio, bgm. Without music it goes to the end.
  const tracks = project.tracks.filter((track) => !group.includes(track))
  const music = tracks.findIndex((track) => track.kind === 'bgm')
  tracks.splice(music < 0 ? tracks.length : music, 0, ...group)
  project.tracks = tracks
}

/** After the slots were relaid: each slot's clips of the default group lie end to end from the slot's start. */
export function relayDefaultVoiceGroup(project: MixProject): void {
  const storyboard = storyboardTrackOf(project)
  if (!storyboard) return
  const lanes = project.tracks.filter((track) => track.voiceGroupId === DEFAULT_VOICE_GROUP_ID && track.voiceLane)
  for (const lane of lanes) {
    // The lane is rebuilt from the slots, so clips whose storyboardClipId matches no slot drop
    // out.
    const bySlot = groupBy(lane.clips, (clip) => clip.storyboardClipId)
    lane.clips = storyboard.clips.flatMap((slot, slotIndex) => {
      // Sorted before the lengths are worked out, because lengths and clips are paired by index.
      const clips = (bySlot.get(slot.id) ?? []).sort(compareClips)
      const lengths =
        lane.voiceLane === 'audio' ? voiceLengths(clips, slot) : clips.map((clip) => clip.timelineDuration)
      let cursor = slot.timelineStart
      clips.forEach((clip, index) => {
        layDefaultClip(clip, cursor, Math.max(1, lengths[index] ?? 1))
        // Audio clips are renumbered with their slot; a subtitle keeps the name it has.
        if (lane.voiceLane === 'audio' || !clip.name) clip.name = `口播 ${slotIndex + 1}`
        cursor = clipEnd(clip)
      })
      return clips
    })
  }
  // Runs last, when both lanes have their new places.
  if (lanes.length > 0) fitSubtitlesToVoice(project, { groupIds: new Set([DEFAULT_VOICE_GROUP_ID]) })
}

/** Placeholders fill the slot; real audio keeps its length, or 1.5 s of speech would count as the whole slot. */
function voiceLengths(clips: readonly MixClip[], slot: StoryboardSlot): number[] {
  // With 100 ticks and two clips of 20, the first being real audio, the shares are 50 each: the
  // audio keeps its 20 and the placeholder, being last, takes the remaining 80.
  const total = clips.reduce((sum, clip) => sum + Math.max(1, clip.timelineDuration), 0)
  let left = slot.timelineDuration
  return clips.map((clip, index) => {
    const after = clips.length - 1 - index
    // The last share is the rest, so rounding leaves no gap: three equal placeholders in 100 ticks
    // get 33, 33 and 34.
    const share = after === 0 ? left : Math.round((slot.timelineDuration * Math.max(1, clip.timelineDuration)) / total)
    // One tick is held back for each clip still to come. In a slot with fewer ticks than clips the
    // minimum of 1 wins, and the clips run past its end.
    const length = Math.max(1, Math.min(clip.mediaUrl ? clip.timelineDuration : share, left - after))
    left -= length
    return length
  })
}

function layDefaultClip(clip: MixClip, start: number, length: number): void {
  clip.timelineStart = start
  clip.timelineDuration = length
  // At speed 2, 60 ticks on the timeline use 120 ticks of the source.
  clip.sourceDuration = Math.max(1, Math.round(length * speedOf(clip)))
  // A placeholder has no file that bounds its length, so its total grows along; with real media
  // the total stays as it is.
  if (!clip.mediaUrl)
    clip.sourceTotalDuration = Math.max(clip.sourceTotalDuration, clip.sourceStart + clip.sourceDuration)
  clip.placementMaxDuration = Math.max(clip.placementMaxDuration, length)
}
