// Library items on their way onto the timeline: by a drop, from a panel, or chosen for one slot.
import type { MaterialPayload } from '../../../common/material'
import type { MixProject } from '../../../common/records/mix-project'
import type { I18nKey } from '../../i18n/translate'
import { cloudItemToMaterialPayload, isVideoFile, VIDEO_UPLOAD_TYPE } from '../../library/material/cloud-item'
import { activeTrackDrag } from '../../library/material/track-drag'
import { addMusicTrack, dropMaterialPayload } from '../../model/commands/drop'
import { importMaterialsToSlot } from '../../model/commands/import-to-slot'
import { addStickerAtStart } from '../../model/commands/insert'
import { edit } from '../../model/document/edit'
import { idStamp } from '../../model/document/ids'
import {
  findClip,
  slotsOf,
  storyboardSlotAtOrEnd,
  storyboardSlotById,
  storyboardTrackOf,
  trackById,
} from '../../model/document/lookup'
import { ticksToPixels } from '../../model/document/time'
import { isCompositeHeader, isOrdinaryVideoTrack, isStickerTrack } from '../../model/document/track-rules'
import { ensureStickerTracks } from '../../model/tracks/sticker-tracks'
import { probeAudioDuration } from '../../voice/tts-client'
import { noRoomForVideo } from '../gestures/refusal'
import type { Editor } from '../state/editor'

/** Music that is dropped this near to the start begins with the film. */
const MUSIC_START_PX = 35

let importCount = 0
const nextImport = () => ({ stamp: idStamp(), order: ++importCount })

/** Asked for in the background, so that the film does not have to wait for it. */
function cache(editor: Editor, { id, file }: MaterialPayload): void {
  if (!file) return
  window.timeline.cacheMedia({ materialId: id, url: file }).then(
    (answer) => answer.ok || editor.say('timeline.toast.cacheFailed'),
    () => editor.say('timeline.toast.cacheFailed'),
  )
}

export interface DropPlace {
  trackId: string
  tick: number
}

const NO_TRACK: Record<MaterialPayload['kind'], I18nKey> = {
  materials: 'timeline.toast.noVideoTrackDrop',
  music: 'timeline.toast.noBgmTrack',
  sticker: 'timeline.toast.noStickerTrack',
}

/** The folded composite group takes what its lanes take; a sticker beside all tracks goes to the last one it was over. */
function dropTarget(project: MixProject, kind: MaterialPayload['kind'], trackId: string): string {
  const track = trackById(project, trackId)
  if (track && isCompositeHeader(track)) {
    const role = kind === 'sticker' ? 'sticker' : 'video'
    return project.tracks.find((lane) => lane.compositeRole === role)?.id ?? trackId
  }
  if (kind === 'sticker' && track?.kind !== 'sticker') return activeTrackDrag() ?? trackId
  return trackId
}

/** The document with the material at its place; the very same one when it finds none there. */
export function dropped(
  project: MixProject,
  payload: MaterialPayload,
  { trackId, tick }: DropPlace,
  clipId: string,
  order: number,
): MixProject {
  const target = dropTarget(project, payload.kind, trackId)
  const placed = dropMaterialPayload(project, target, payload, tick, clipId, order)
  if (payload.kind !== 'sticker' || placed === project) return placed
  return edit(placed, (draft) => {
    ensureStickerTracks(draft)
    return true
  })
}

export const snapMusicStart = (kind: string, tick: number, pixelsPerSecond: number): number =>
  kind === 'music' && ticksToPixels(tick, pixelsPerSecond) <= MUSIC_START_PX ? 0 : tick

export function dropRefusalOf(project: MixProject, { kind }: MaterialPayload, { trackId, tick }: DropPlace): I18nKey {
  const track = trackById(project, dropTarget(project, kind, trackId))
  if (track?.locked) return 'timeline.refusal.locked'
  if (kind === 'sticker' && project.tracks.some(isStickerTrack) && track?.kind === 'sticker') {
    return 'timeline.toast.voicePasteFailed'
  }
  const takesVideo = track && (isOrdinaryVideoTrack(track) || track.kind === 'storyboard')
  return kind === 'materials' && takesVideo ? noRoomForVideo(project, tick) : NO_TRACK[kind]
}

function addOne(editor: Editor, payload: MaterialPayload, place: DropPlace): void {
  const { stamp, order } = nextImport()
  const clipId = `library-${payload.kind}-${payload.id}-${stamp}-${order}`
  const tick = snapMusicStart(payload.kind, Math.max(0, place.tick), editor.state.pixelsPerSecond)
  if (!editor.edit((project) => dropped(project, payload, { ...place, tick }, clipId, order))) {
    editor.say(dropRefusalOf(editor.project, payload, place))
    return
  }
  editor.select([clipId])
  cache(editor, payload)
}

/** Each on a track of its own in the slot at the drop, so that films choose among them. */
function addSeveral(editor: Editor, videos: readonly MaterialPayload[], place: DropPlace, prefix: string): void {
  const { stamp, order } = nextImport()
  const idPrefix = `${prefix}-${stamp}-${order}`
  const isAdded = editor.edit(
    (project) => importMaterialsToSlot(project, place.trackId, videos, place.tick, idPrefix, order).project,
  )
  if (!isAdded) {
    const hasSlot = storyboardSlotAtOrEnd(editor.project, place.tick)
    editor.say(hasSlot ? 'timeline.toast.noRoomForVideos' : 'timeline.refusal.noSlotHere')
    return
  }
  importCount += videos.length
  editor.select(videos.map((_, index) => `${idPrefix}-${index}`))
  editor.say('timeline.toast.materialsAdded', { count: videos.length })
  for (const video of videos) cache(editor, video)
}

async function videosOfFolder(editor: Editor, folderId: number): Promise<MaterialPayload[] | undefined> {
  const answer = await window.cloud.browse({ uploadType: VIDEO_UPLOAD_TYPE, folderId }).catch(() => undefined)
  if (!answer?.ok) {
    editor.say('timeline.toast.readFolderFailed')
    return undefined
  }
  return answer.data.items.filter(isVideoFile).flatMap((item) => cloudItemToMaterialPayload(item) ?? [])
}

async function withLength(payload: MaterialPayload): Promise<MaterialPayload> {
  if (payload.durationSec > 0 || payload.kind === 'sticker' || !payload.file) return payload
  return { ...payload, durationSec: await probeAudioDuration(payload.file) }
}

/** What was dropped is judged by the first item. Folders stand for the videos in them. */
export async function dropMaterials(
  editor: Editor,
  payloads: readonly MaterialPayload[],
  place: DropPlace,
): Promise<void> {
  const [first] = payloads
  if (!first) return
  const alike = payloads.filter((payload) => payload.kind === first.kind)
  const found: MaterialPayload[] = []
  for (const payload of alike) {
    if (payload.folderId === undefined) found.push(payload)
    else {
      const videos = await videosOfFolder(editor, payload.folderId)
      if (!videos) return
      found.push(...videos)
    }
  }
  const measured = await Promise.all(found.map(withLength))
  const [only] = measured
  editor.whenStill(() => {
    if (!only) editor.say(alike.length === 1 ? 'timeline.toast.folderNoVideos' : 'timeline.toast.batchNoVideos')
    else if (first.kind === 'materials' && (measured.length > 1 || first.folderId !== undefined)) {
      const prefix = first.folderId !== undefined ? `library-folder-${first.id}` : 'library-multi'
      addSeveral(editor, measured, place, prefix)
    } else for (const payload of measured) addOne(editor, payload, place)
  })
}

/** Videos chosen for one slot; false leaves the choice open. */
export async function addMaterialsToSlot(
  editor: Editor,
  slotId: string,
  payloads: readonly MaterialPayload[],
): Promise<boolean> {
  const videos = await Promise.all(payloads.filter(({ kind, file }) => kind === 'materials' && file).map(withLength))
  const refusal = slotRefusal(editor.project, slotId, videos)
  if (refusal) {
    editor.say(refusal)
    return false
  }
  const { stamp, order } = nextImport()
  const idPrefix = `library-storyboard-${slotId}-${stamp}-${order}`
  const tick = storyboardSlotById(editor.project, slotId)?.timelineStart ?? 0
  const trackId = editor.project.tracks.find(isOrdinaryVideoTrack)?.id ?? ''
  const isAdded = editor.edit(
    (project) => importMaterialsToSlot(project, trackId, videos, tick, idPrefix, order, slotId).project,
  )
  if (!isAdded) {
    editor.say('timeline.toast.noVideoTrack')
    return false
  }
  importCount += videos.length
  const [only] = videos
  if (videos.length === 1 && only) editor.say('timeline.toast.materialAdded', { name: only.name })
  else editor.say('timeline.toast.materialsAdded', { count: videos.length })
  for (const video of videos) cache(editor, video)
  return true
}

function slotRefusal(project: MixProject, slotId: string, videos: readonly MaterialPayload[]): I18nKey | undefined {
  if (!slotsOf(project).some((slot) => slot.id === slotId)) return 'timeline.toast.storyboardNotFound'
  if (storyboardTrackOf(project)?.locked) return 'timeline.toast.storyboardLocked'
  return videos.length === 0 ? 'timeline.toast.folderNoImportableVideos' : undefined
}

export function addMusicToBgmTracks(editor: Editor, payload: MaterialPayload): void {
  if (payload.kind !== 'music' || !payload.file) {
    editor.say('timeline.toast.musicNoUrl')
    return
  }
  const { stamp, order } = nextImport()
  const clipId = `library-music-${payload.id}-${stamp}-${order}`
  if (!editor.edit((project) => addMusicTrack(project, payload, clipId, order))) {
    editor.say('timeline.toast.noAudioTrack')
    return
  }
  editor.selectInView(clipId)
  editor.say('timeline.toast.audioAdded', { name: payload.name })
  cache(editor, payload)
}

export function addStickerToTrackStart(editor: Editor, payload: MaterialPayload): void {
  const mediaUrl = payload.file || payload.cover
  if (payload.kind !== 'sticker' || !mediaUrl) {
    editor.say('timeline.toast.stickerNoUrl')
    return
  }
  const { stamp, order } = nextImport()
  const clipId = `library-sticker-${payload.id}-${stamp}-${order}`
  const sticker = {
    assetId: payload.id,
    name: payload.name,
    mediaUrl,
    thumbnailUrl: payload.cover || payload.preview,
    ...(payload.durationSec > 0 && { durationSeconds: payload.durationSec }),
  }
  if (!editor.edit((project) => addStickerAtStart(project, sticker, clipId))) {
    editor.say('timeline.toast.stickerTrackLocked')
    return
  }
  editor.selectInView(clipId)
  editor.say('timeline.toast.stickerAdded', { name: findClip(editor.project, clipId)?.clip.name ?? payload.name })
  cache(editor, payload)
}
