import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { edit, editAnew } from '../document/edit'
import { type ClipPlace, clipPlaces, isClipLocked, storyboardSlotById, storyboardTrackOf } from '../document/lookup'
import { isCompositeHeader, isCompositeLane } from '../document/track-rules'
import { dropOrphanEditCopies, emptiedVoiceSlots } from '../edit-track/follow-clip'
import { relaySlotByTime } from '../slots/packing'
import { copySlots, relayStoryboardClips } from '../slots/relay'
import { syncCompositeOverlays } from '../tracks/composite-group'
import { ensureStickerTracks } from '../tracks/sticker-tracks'
import { regroupTextTracks } from '../tracks/text-groups'
import { normalizeTrackLayout } from '../tracks/track-layout'

/** What is to be deleted: a copy on the edit track stands for its source. Clips of locked tracks stay. */
function deletableClips(draft: MixProject, clipIds: readonly string[]): ClipPlace[] {
  const chosen = [...clipPlaces(draft, clipIds).values()].filter((place) => !isClipLocked(draft, place))
  const copies = chosen.filter(({ track }) => track.kind === 'edit')
  if (copies.length === 0) return chosen
  const sourceIdOf = ({ clip }: ClipPlace) => clip.editSourceClipId || clip.editSourceRootClipId || ''
  const sources = clipPlaces(draft, copies.map(sourceIdOf))
  return chosen.map((place) => {
    const source = place.track.kind === 'edit' ? sources.get(sourceIdOf(place)) : undefined
    return source && source.track.kind !== 'edit' ? source : place
  })
}

function removeClips(draft: MixProject, clipIds: readonly string[]): void {
  const deleted = deletableClips(draft, clipIds)
  if (deleted.length === 0) return
  const ids = new Set(deleted.map(({ clip }) => clip.id))
  const slotIds = new Set(deleted.flatMap(({ clip, track }) => (track.kind === 'storyboard' ? clip.id : [])))
  const storyboard = storyboardTrackOf(draft)
  const slotsBefore = storyboard && slotIds.size > 0 ? copySlots(storyboard) : undefined
  const isDeleted = (clip: MixClip) =>
    ids.has(clip.id) || ids.has(clip.editSourceClipId ?? '') || slotIds.has(clip.storyboardClipId ?? '')
  for (const track of draft.tracks) track.clips = track.clips.filter((clip) => !isDeleted(clip))
  dropOrphanEditCopies(draft, ids, emptiedVoiceSlots(deleted, draft))

  const freedSlots = new Map(
    deleted
      .filter(
        ({ track, clip }) => track.kind === 'video' && clip.storyboardClipId && !slotIds.has(clip.storyboardClipId),
      )
      .map(({ track, clip }) => [`${track.id}|${clip.storyboardClipId}`, { track, clip }]),
  )
  for (const { track, clip } of freedSlots.values()) relaySlotByTime(draft, track.id, clip.storyboardClipId ?? '')
  if (storyboard && slotsBefore) relayStoryboardClips(draft, storyboard, slotsBefore)
  normalizeTrackLayout(draft)
}

/** Always answers a new project. */
export const deleteClip = (project: MixProject, clipId: string): MixProject =>
  editAnew(project, (draft) => {
    removeClips(draft, [clipId])
    return true
  })

/** Deletes clips and tidies the tracks they leave empty. */
export const deleteClips = (project: MixProject, clipIds: readonly string[]): MixProject =>
  edit(project, (draft) => {
    removeClips(draft, clipIds)
    draft.tracks = regroupTextTracks(draft).tracks
    ensureStickerTracks(draft)
    Object.assign(draft, syncCompositeOverlays(draft))
    return true
  })

/** "material" names a slot's video clips, "voice" its voice and subtitles. */
export type SlotContent = 'material' | 'voice'

export function storyboardContentClipIds(project: MixProject, slotId: string, content: SlotContent): string[] {
  const kinds = content === 'material' ? ['video'] : ['voice', 'text']
  return project.tracks
    .filter((track) => kinds.includes(track.kind))
    .flatMap((track) => track.clips.filter((clip) => clip.storyboardClipId === slotId).map((clip) => clip.id))
}

export function clearStoryboardContent(project: MixProject, slotId: string, content: SlotContent): MixProject {
  const clipIds = storyboardSlotById(project, slotId) ? storyboardContentClipIds(project, slotId, content) : []
  return clipIds.length > 0 ? deleteClips(project, clipIds) : project
}

export const clearComposite = (project: MixProject): MixProject =>
  edit(project, (draft) => {
    for (const track of draft.tracks) {
      if (isCompositeLane(track) && !track.locked) track.clips = []
      if (isCompositeHeader(track)) track.compositeCollapsed = true
    }
    return true
  })
