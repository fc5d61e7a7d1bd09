// The ways by which materials come into the slots.
import { MATERIAL_MIME } from '../../../../common/material'
import type { CloudItem } from '../../../../common/records/cloud'
import { isRecord } from '../../../../common/values'
import type { I18nKey } from '../../../i18n/translate'
import { translate } from '../../../i18n/translate'
import { isAudioFile, isImageFile, isVideoFile, isVideoOrAudioFile } from '../../../library/material/cloud-item'
import { droppedFilePath } from '../../../task-center/file-drop'
import { ask } from './ask'
import { resolveProjectRoots } from './material-project'
import { sourceOf } from './reference-video'
import type { ReplicateForm } from './replicate-form'
import { FILE_FORMAT, type SlotAsset, slotAssetOf } from './slot-asset'
import { validateSlotAsset } from './slot-rules'
import { type FilledSlotKind, type ImageSlotKind, imageSlot, type SlotKind } from './slots'

type TrackKind = 'voice' | 'bgm'
const isTrackKind = (kind: SlotKind): kind is TrackKind => kind === 'voice' || kind === 'bgm'

const refuse = (key: I18nKey): never => {
  throw new Error(translate(key))
}

/** A file that stands the rules of its slot; any other is refused with the reason. */
function checked(kind: SlotKind, item: CloudItem): SlotAsset {
  const asset = slotAssetOf(item, item.fileFormat ?? 0)
  const fault = validateSlotAsset(kind, asset)
  if (fault) throw new Error(fault)
  return asset
}

const setTrack = (form: ReplicateForm, kind: TrackKind, asset: SlotAsset | null) =>
  form.set(kind === 'voice' ? { voice: asset, userVoice: null } : { bgm: asset })

export function emptySlot(form: ReplicateForm, kind: FilledSlotKind): void {
  if (isTrackKind(kind)) setTrack(form, kind, null)
  else form.set({ [imageSlot(kind).field]: [] })
}

export function takeSource(form: ReplicateForm, item: CloudItem): void {
  checked('source', item)
  form.set({ source: sourceOf(item), fetching: null })
}

/** What the picker answers for an image slot; its list becomes the slot's. */
export function takePictures(form: ReplicateForm, kind: ImageSlotKind, items: readonly CloudItem[]): void {
  const picture = items.find(isImageFile)
  form.set({ [imageSlot(kind).field]: picture ? [checked(kind, picture)] : [] })
}

export function takeMusic(form: ReplicateForm, item: CloudItem | undefined): void {
  if (item?.folder) refuse('aiFilm.err.dropFolder')
  if (item && !isVideoOrAudioFile(item)) refuse('aiFilm.err.dropAudio')
  setTrack(form, 'bgm', item ? checked('bgm', item) : null)
}

/** Takes the sound out of a file, whatever it holds besides. */
async function importTrackToSlot(
  form: ReplicateForm,
  kind: TrackKind,
  from: { sourcePath?: string; url?: string },
): Promise<void> {
  form.set({ importing: [...form.state.importing, kind] })
  try {
    const { musicFolderId: parentId } = await resolveProjectRoots(form)
    const { item, duration } = await window.clone.importTrack({ parentId, kind, ...from })
    const measured = duration > 0 ? { ...item, indexJson: JSON.stringify({ duration }) } : item
    setTrack(form, kind, checked(kind, { ...measured, fileFormat: item.fileFormat || FILE_FORMAT.audio }))
  } finally {
    const { importing } = form.state
    form.set({ importing: importing.toSpliced(importing.indexOf(kind), 1) })
  }
}

async function readCloudDragItem(data: string): Promise<CloudItem | undefined> {
  let payload: unknown
  try {
    payload = JSON.parse(data)
  } catch {
    return undefined
  }
  if (!isRecord(payload) || Number(payload.folderId) > 0) return undefined
  const id = Number(payload.id)
  if (!id) return undefined
  const { items } = await ask(window.cloud.query({ ids: [id] }), 'aiFilm.err.readAsset')
  return items[0]
}

/** The data of a drop can be read only while its event lasts, so everything is taken out of it at once. */
export function dropOnSlot(form: ReplicateForm, kind: SlotKind, data: DataTransfer): Promise<void> {
  const [file] = data.files
  const sourcePath = isTrackKind(kind) && file ? droppedFilePath(file) : ''
  if (isTrackKind(kind) && sourcePath) return importTrackToSlot(form, kind, { sourcePath })
  return takeDragged(form, kind, data.getData(MATERIAL_MIME))
}

async function takeDragged(form: ReplicateForm, kind: SlotKind, data: string): Promise<void> {
  const item = (await readCloudDragItem(data)) ?? refuse('aiFilm.err.dropCloud')
  if (isTrackKind(kind)) {
    if (isVideoFile(item)) return importTrackToSlot(form, kind, { url: item.url })
    if (!isAudioFile(item)) refuse('aiFilm.err.dropAudio')
    return setTrack(form, kind, checked(kind, item))
  }
  if (item.folder) refuse('aiFilm.err.dropFolder')
  if (kind === 'source') {
    if (!isVideoFile(item)) refuse('aiFilm.err.dropVideo')
    return takeSource(form, item)
  }
  if (!isImageFile(item)) refuse('aiFilm.err.dropImage')
  const { field } = imageSlot(kind)
  if (!form.state[field].some(({ id }) => id === item.id)) form.set({ [field]: [checked(kind, item)] })
}
