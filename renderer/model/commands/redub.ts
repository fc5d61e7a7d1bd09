// Speech that was synthesised again, and its links.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { clampDubSpeed, ttsMetaOf } from '../document/clip-values'
import { edit } from '../document/edit'
import { idStamp } from '../document/ids'
import { clipEnd, compareClips, slotsOf, speedOf, storyboardSlotById } from '../document/lookup'
import { isSubtitleLane, isVoiceLane } from '../document/track-rules'
import { dropVoiceCopiesFromEditTracks } from '../edit-track/voice-copies'
import { splitDurationByText } from '../new-project/shots'
import { slotCandidates } from '../slots/packing'
import { silenceUnder } from '../slots/voice-pieces'
import { heightFor } from '../tracks/make-track'
import { fitSubtitlesToVoice, setOwnLength } from '../tracks/subtitle-fit'
import { defaultVoiceClip, makeVoiceLane, VOICE_PENDING_LABEL } from '../tracks/voice-groups'
import { addClip } from './drop'
import { type SynthesizedAudio, speakInSlot, ttsMetaText, VOICE_LABEL } from './synthesized-voice'

export interface RedubRequest extends SynthesizedAudio {
  voiceGroupId: string
  storyboardClipId: string
  text: string
  playbackSpeed?: number
}

/** Puts new speech into one slot of a voice group; the subtitles keep their texts and follow it. */
export const redubVoiceSlot = (project: MixProject, request: RedubRequest): MixProject =>
  edit(project, (draft) => {
    const text = request.text.trim()
    const slot = storyboardSlotById(draft, request.storyboardClipId)
    const group = request.voiceGroupId
      ? draft.tracks.filter((track) => track.voiceGroupId === request.voiceGroupId)
      : []
    const subtitleLane = group.find(isSubtitleLane)
    if (!text || !slot || (!request.audioUrl && !request.localPath)) return false
    if (group.some((track) => track.locked)) return false
    const lane = group.find(isVoiceLane) ?? (subtitleLane && addVoiceLane(draft, subtitleLane))
    if (!lane) return false

    const voice = voiceOfSlot(draft, lane, slot)
    const label = voice.secondaryLabel === VOICE_PENDING_LABEL ? undefined : voice.secondaryLabel
    voice.secondaryLabel = request.voiceName || label || VOICE_LABEL
    speakInSlot(voice, slot, request, text, clampDubSpeed(request.playbackSpeed ?? speedOf(voice)))
    silenceUnder(lane, voice)
    if (subtitleLane) layOutSubtitles(slotCandidates(subtitleLane, slot.id), slot, voice.timelineDuration)
    dropGroupCopies(draft, new Set(group.map((track) => track.id)))
    fitSubtitlesToVoice(draft, { storyboardId: slot.id, groupIds: new Set([request.voiceGroupId]) })
    return true
  })

function addVoiceLane(draft: MixProject, subtitleLane: MixTrack): MixTrack {
  const groupId = subtitleLane.voiceGroupId ?? ''
  const lane = makeVoiceLane('audio', `${groupId}-audio`, groupId, '口播音频', heightFor(draft, 'voice'))
  draft.tracks.splice(draft.tracks.indexOf(subtitleLane) + 1, 0, lane)
  return lane
}

/** The one clip that speaks in the slot; pieces of the old speech go, or two voices would speak at once. */
function voiceOfSlot(draft: MixProject, lane: MixTrack, slot: StoryboardSlot): MixClip {
  const [first, ...rest] = slotCandidates(lane, slot.id).sort(compareClips)
  lane.clips = lane.clips.filter((clip) => !rest.includes(clip))
  if (first) return first
  const slotIndex = slotsOf(draft).indexOf(slot)
  const voice = { ...defaultVoiceClip(slot, slotIndex, 'audio'), id: `${lane.id}-${slot.id}-${idStamp()}` }
  addClip(lane, voice)
  return voice
}

function layOutSubtitles(subtitles: MixClip[], slot: StoryboardSlot, length: number): void {
  const ordered = subtitles.sort(compareClips)
  const lengths = splitDurationByText(
    length,
    ordered.map((clip) => clip.name),
  )
  let start = slot.timelineStart
  ordered.forEach((clip, index) => {
    setOwnLength(clip, start, Math.max(1, lengths[index] ?? 1))
    clip.sourceStart = 0
    start = clipEnd(clip)
  })
}

function dropGroupCopies(draft: MixProject, trackIds: ReadonlySet<string>): void {
  for (const track of draft.tracks) {
    if (track.kind === 'edit') track.clips = track.clips.filter((copy) => !trackIds.has(copy.editSourceTrackId ?? ''))
  }
}

export interface TtsMediaPatch {
  clipId: string
  mediaUrl: string
  localPath?: string
  clientUuid?: string
  audioExpireTime?: string
  voiceId?: number
  userVoiceId?: number
  ossKey?: string
}

/** Renews the links of synthesised voice clips. */
export const patchTtsMedia = (project: MixProject, patches: readonly TtsMediaPatch[]): MixProject =>
  edit(project, (draft) => {
    const byClip = new Map(patches.map((patch) => [patch.clipId, patch]))
    let isNewSpeech = false
    for (const clip of draft.tracks.filter(isVoiceLane).flatMap((track) => track.clips)) {
      const patch = byClip.get(clip.id)
      if (!patch || clip.kind !== 'voice' || isUpToDate(clip, patch)) continue
      const { clipId, mediaUrl, ...meta } = patch
      if (mediaUrl) clip.mediaUrl = mediaUrl
      if (meta.clientUuid) clip.assetId = meta.clientUuid
      isNewSpeech ||= !!meta.clientUuid && meta.clientUuid !== ttsMetaOf(clip.mediaMeta)?.clientUuid
      const known = Object.entries(meta).filter(([, value]) => value !== undefined && value !== '')
      clip.mediaMeta = ttsMetaText({ ...ttsMetaOf(clip.mediaMeta), ...Object.fromEntries(known) })
    }
    if (isNewSpeech) dropVoiceCopiesFromEditTracks(draft)
    return byClip.size > 0
  })

function isUpToDate(clip: MixClip, { mediaUrl, localPath, clientUuid }: TtsMediaPatch): boolean {
  const meta = ttsMetaOf(clip.mediaMeta)
  return (
    clip.mediaUrl === mediaUrl &&
    (!localPath || localPath === meta?.localPath) &&
    (!clientUuid || clientUuid === meta?.clientUuid)
  )
}
