import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { edit } from '../document/edit'
import { trackById } from '../document/lookup'
import { canDeleteTrack, isFreeTextTrack, isStickerTrack } from '../document/track-rules'
import { dropOrphanEditCopies, emptiedVoiceSlots } from '../edit-track/follow-clip'
import { normalizeStickerTracks } from '../tracks/sticker-tracks'
import { ensureTextTracks, textGroupIdOf } from '../tracks/text-groups'
import { normalizeTrackLayout } from '../tracks/track-layout'

/** The tracks that go with a track: its text group, all sticker tracks, or its voice group. */
function familyOf(track: MixTrack): (other: MixTrack) => boolean {
  if (isFreeTextTrack(track)) return (other) => isFreeTextTrack(other) && textGroupIdOf(other) === textGroupIdOf(track)
  if (isStickerTrack(track)) return isStickerTrack
  return (other) => other === track || (!!track.voiceGroupId && other.voiceGroupId === track.voiceGroupId)
}

export const deleteTrack = (project: MixProject, trackId: string): MixProject =>
  edit(project, (draft) => {
    const track = trackById(draft, trackId)
    if (!track || !canDeleteTrack(track)) return false
    const isInFamily = familyOf(track)
    const family = draft.tracks.filter(isInFamily)
    const deleted = family.flatMap((other) => other.clips.map((clip) => ({ clip, track: other })))
    draft.tracks = draft.tracks.filter((other) => !isInFamily(other))
    dropOrphanEditCopies(
      draft,
      new Set(deleted.map(({ clip }) => clip.id)),
      emptiedVoiceSlots(deleted, draft),
      new Set(family.map((other) => other.id)),
    )
    if (isFreeTextTrack(track)) ensureTextTracks(draft)
    else if (isStickerTrack(track)) normalizeStickerTracks(draft)
    else normalizeTrackLayout(draft)
    return true
  })
