import type { MaterialPayload } from '../../../common/material'
import type { MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { edit, tickOf } from '../document/edit'
import { findClip, slotsOf, storyboardSlotById, trackById } from '../document/lookup'
import { TRACK_HEIGHTS } from '../document/track-height'
import { isOrdinaryVideoTrack } from '../document/track-rules'
import { makeTrack } from '../tracks/make-track'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { ensureVideoCompanions, slotForVideo } from './drop-video'
import { clipOfMaterial, materialTicks } from './material-clip'

export interface SlotImportResult {
  project: MixProject
  /** Place of the slot in time order, from 1; 0 when nothing was imported. */
  storyboardIndex: number
  importedCount: number
}

/** Puts several videos into one slot, each on a video track of its own, so that films choose among them. */
export function importMaterialsToSlot(
  project: MixProject,
  trackId: string,
  items: readonly MaterialPayload[],
  tick: number,
  idPrefix: string,
  importOrder: number,
  slotId?: string,
): SlotImportResult {
  const videos = items.filter((item) => item.kind === 'materials' && item.file)
  const [first] = videos
  let slot: StoryboardSlot | undefined
  const imported = edit(project, (draft) => {
    if (!first || videos.some((_, index) => findClip(draft, `${idPrefix}-${index}`))) return false
    slot = slotId
      ? storyboardSlotById(draft, slotId)
      : slotForVideo(draft, tickOf(tick), `${idPrefix}-0`, materialTicks(first))
    if (!slot) return false
    ensureVideoCompanions(draft)
    const tracks = tracksForSlot(draft, slot, videos.length, { trackId, idPrefix })
    for (const [index, item] of videos.entries()) {
      const clip = clipOfMaterial(
        item,
        { id: `${idPrefix}-${index}`, importOrder: importOrder + index },
        slot.timelineStart,
      )
      const length = Math.min(clip.timelineDuration, slot.timelineDuration)
      const place = { storyboardClipId: slot.id, storyboardOrder: 0, storyboardHidden: false }
      tracks[index]?.clips.push({ ...clip, ...place, timelineDuration: length, sourceDuration: length })
    }
    normalizeTrackLayout(draft)
    return true
  })
  if (imported === project || !slot) return { project, storyboardIndex: 0, importedCount: 0 }
  const storyboardIndex = slotsOf(imported).findIndex((candidate) => candidate.id === slot?.id) + 1
  return { project: imported, storyboardIndex, importedCount: videos.length }
}

/** Tracks without a clip in the slot, first those above one that has some, from below; then new ones on top. */
function tracksForSlot(
  draft: MixProject,
  slot: StoryboardSlot,
  count: number,
  names: { trackId: string; idPrefix: string },
): MixTrack[] {
  const fromBelow = draft.tracks.filter((track) => isOrdinaryVideoTrack(track) && !track.acceptsDrop).reverse()
  const isUsed = (track: MixTrack) => track.clips.some((clip) => clip.storyboardClipId === slot.id)
  const lowestUsed = fromBelow.findIndex(isUsed)
  const isFree = (track: MixTrack) => !track.locked && !isUsed(track)
  const above = lowestUsed < 0 ? [] : fromBelow.slice(lowestUsed).filter(isFree)
  const free = [...above, ...fromBelow.filter((track) => isFree(track) && !above.includes(track))]
  return [...free.slice(0, count), ...addVideoTracks(draft, Math.max(0, count - free.length), names)]
}

function addVideoTracks(
  draft: MixProject,
  count: number,
  { trackId, idPrefix }: { trackId: string; idPrefix: string },
): MixTrack[] {
  const videos = draft.tracks.filter(isOrdinaryVideoTrack)
  const dropTarget = videos.find((track) => track.acceptsDrop)
  const chosen = trackById(draft, trackId)
  const model = chosen && isOrdinaryVideoTrack(chosen) ? chosen : (dropTarget ?? videos[0])
  const top = videos.find((track) => !track.acceptsDrop)
  const added = Array.from({ length: count }, (_, index) =>
    makeTrack(`video-folder-${idPrefix}-new-${index + 1}`, 'video', '视频', model?.height ?? TRACK_HEIGHTS.video),
  )
  const index = top ? draft.tracks.indexOf(top) : dropTarget ? draft.tracks.indexOf(dropTarget) + 1 : 0
  draft.tracks.splice(index, 0, ...added.toReversed())
  return added
}
