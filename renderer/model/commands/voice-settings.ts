import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { voiceSourceOf } from '../build/queries'
import { clampClipSpeed } from '../document/clip-values'
import { clipEnd, clipPlaces, compareClips, findClip, speedOf, storyboardSlotById } from '../document/lookup'
import { isVoiceLane } from '../document/track-rules'
import { syncEditMirrors } from '../slots/mirrors'
import { slotCandidates, sourceLength } from '../slots/packing'
import { keepVoicesApart } from '../slots/voice-pieces'
import { fitSubtitlesToVoice } from '../tracks/subtitle-fit'
import { coverClips, edit, setPlacementLimit } from './edit'
import { setVolume } from './edit-copies'
import type { ClipSettingsPatch, ClipTarget, SettingsScope } from './video-settings'

/** The voice clips that a setting reaches from a clip of a voice lane. */
export function voiceSettingTargets(
  project: MixProject,
  lane: MixTrack,
  clip: MixClip,
  scope: SettingsScope,
): ClipTarget[] {
  const own = [{ trackId: lane.id, clipId: clip.id }]
  if (scope === 'clip' || (scope === 'storyboard' && !clip.storyboardClipId)) return own
  if (scope !== 'track' && scope !== 'storyboard' && scope !== 'all') return []
  const lanes = scope === 'track' ? [lane] : project.tracks.filter(isVoiceLane)
  return lanes.flatMap((track) =>
    track.clips
      .filter((other) => other.kind === 'voice')
      .filter((other) => scope !== 'storyboard' || other.storyboardClipId === clip.storyboardClipId)
      .map((other) => ({ trackId: track.id, clipId: other.id })),
  )
}

/** Volume and speed of voice; a copy on the edit track stands for the clip on its lane. */
export const updateVoiceSettings = (
  project: MixProject,
  clipId: string,
  { volume, speed }: ClipSettingsPatch,
  scope: SettingsScope = 'clip',
): MixProject =>
  edit(project, (draft) => {
    const chosen = findClip(draft, clipId)
    const place = chosen?.clip.kind === 'voice' ? voiceSourceOf(draft, chosen) : undefined
    if (!place || !isVoiceLane(place.track)) return false
    const targetIds = voiceSettingTargets(draft, place.track, place.clip, scope).map((target) => target.clipId)
    const targets = [...clipPlaces(draft, targetIds).values()]
      .filter(({ track }) => !track.locked)
      .sort((a, b) => compareClips(a.clip, b.clip))
    const groupIds = new Set<string>()
    for (const { clip, track } of targets) {
      if (volume !== undefined) setVolume(draft, clip, volume)
      if (speed !== undefined && clampClipSpeed(speed) !== speedOf(clip)) {
        setVoiceSpeed(draft, track, clip, clampClipSpeed(speed))
        if (track.voiceGroupId) groupIds.add(track.voiceGroupId)
      }
    }
    if (groupIds.size > 0) fitSubtitlesToVoice(draft, { groupIds })
    coverClips(
      draft,
      targets.map(({ clip }) => clip),
    )
    return targets.length > 0
  })

/**
 * Voice plays on to the slot's end if its source lasts. A piece that was split off plays only its own words, and the later
 * pieces move along.
 */
function setVoiceSpeed(draft: MixProject, lane: MixTrack, clip: MixClip, speed: number): void {
  const oldEnd = clipEnd(clip)
  const slot = storyboardSlotById(draft, clip.storyboardClipId)
  const pieces = slot ? slotCandidates(lane, slot.id) : [clip]
  const later = pieces.filter((other) => other.timelineStart >= oldEnd)
  const remaining = Math.max(1, clip.sourceTotalDuration - clip.sourceStart)
  const source = later.length > 0 ? Math.max(1, Math.min(clip.sourceDuration, remaining)) : remaining
  const room = slot ? Math.max(1, clipEnd(slot) - clip.timelineStart) : Number.POSITIVE_INFINITY
  clip.speed = speed
  clip.timelineDuration = Math.max(1, Math.min(room, Math.round(source / speed)))
  clip.sourceDuration = Math.min(source, sourceLength(clip, clip.timelineDuration))
  for (const other of later) other.timelineStart += clipEnd(clip) - oldEnd
  if (slot) keepVoicesApart(pieces, slot)
  setPlacementLimit(clip, clip.timelineDuration)
  for (const piece of pieces) syncEditMirrors(draft, piece)
}
