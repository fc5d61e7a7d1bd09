// Videos of the cloud drive on their way onto a shot: as drag data, and as the record that a shot keeps.
import {
  type DragData,
  hasMaterialDragData,
  MATERIAL_MIME,
  type MaterialPayload,
  parseMaterialPayload,
  readMaterialDragPayloads,
} from '../../../../common/material'
import type { CloudItem } from '../../../../common/records/cloud'
import { isListed } from '../../../library/import/importable-items'
import {
  cloudItemToMaterialPayload,
  durationFromIndexJson,
  isVideoFile,
  VIDEO_UPLOAD_TYPE,
} from '../../../library/material/cloud-item'
import type { EasyMixLocalVideo } from './records'

export const EASY_MIX_MATERIAL_BATCH_MIME = 'application/x-quorix-easy-mix-batch'
/** Seconds; variants can't use anything shorter. */
const SHORTEST_VIDEO = 0.05

export function parseEasyMixMaterialBatch(text: string): MaterialPayload[] {
  try {
    const values: unknown = JSON.parse(text)
    const payloads = Array.isArray(values) ? values.flatMap((value) => parseMaterialPayload(value) ?? []) : []
    return payloads.filter(({ kind }) => kind === 'materials')
  } catch {
    return []
  }
}

export function readEasyMixMaterialDropPayloads(data: DragData): MaterialPayload[] {
  const batch = parseEasyMixMaterialBatch(data.getData(EASY_MIX_MATERIAL_BATCH_MIME))
  return batch.length ? batch : readMaterialDragPayloads(data).filter(({ kind }) => kind === 'materials')
}

export const dataTransferHasEasyMixMaterials = (data: Pick<DragData, 'types'>): boolean =>
  data.types.includes(EASY_MIX_MATERIAL_BATCH_MIME) || hasMaterialDragData(data)

export function writeEasyMixMaterialDragData(data: DragData, payloads: readonly MaterialPayload[]): void {
  if (payloads.length > 1) data.setData(EASY_MIX_MATERIAL_BATCH_MIME, JSON.stringify(payloads))
  data.setData(MATERIAL_MIME, JSON.stringify(payloads[0]))
  data.setData('text/plain', payloads.map(({ name }) => name).join(', '))
  data.effectAllowed = 'copy'
}

/** Nothing for a folder that is not known to hold a video, and for a file without an address. */
export function buildEasyMixMaterialPayload(
  item: CloudItem,
  foldersWithVideo: Pick<ReadonlySet<number>, 'has'>,
): MaterialPayload | undefined {
  if (!item.folder) return cloudItemToMaterialPayload(item)
  if (!foldersWithVideo.has(item.id) && !item.childFileCount) return undefined
  const { id, name, coverUrl = '' } = item
  return {
    kind: 'materials',
    id: String(id),
    name,
    meta: '文件夹',
    cover: coverUrl,
    file: '',
    preview: '',
    durationSec: 0,
    folderId: id,
  }
}

interface CloudVideo {
  id: string
  name: string
  url: string
  durationSeconds: number
  coverUrl?: string
  spriteUrl?: string
  indexJson?: string
}

function toShotVideo({ id, name, url, durationSeconds, coverUrl, spriteUrl, indexJson }: CloudVideo) {
  if (!url || !(durationSeconds > SHORTEST_VIDEO)) return undefined
  return {
    id,
    path: url,
    playUrl: url,
    name,
    durationSeconds,
    coverUrl: coverUrl || spriteUrl || undefined,
    spriteUrl: spriteUrl || undefined,
    indexJson: indexJson || JSON.stringify({ duration: durationSeconds }),
    spriteReady: Boolean(spriteUrl && indexJson),
    loading: false,
  } satisfies EasyMixLocalVideo
}

export function cloudItemToEasyMixLocalVideo(item: CloudItem): EasyMixLocalVideo | undefined {
  if (!isVideoFile(item)) return undefined
  const { id, url = '' } = item
  return toShotVideo({ ...item, id: String(id), url, durationSeconds: durationFromIndexJson(item) })
}

export function easyMixPayloadToLocalVideo(payload: MaterialPayload): EasyMixLocalVideo | undefined {
  const { id, name, file, cover, durationSec, spriteIndexJson: indexJson } = payload
  return toShotVideo({
    id,
    name,
    url: file,
    durationSeconds: durationSec > SHORTEST_VIDEO ? durationSec : durationFromIndexJson({ indexJson }),
    coverUrl: cover,
    spriteUrl: payload.spriteSheetUrls?.[0] || payload.preview || payload.spriteUrl,
    indexJson,
  })
}

async function listFolder(folderId: number): Promise<CloudItem[]> {
  const answer = await window.cloud.browse({ uploadType: VIDEO_UPLOAD_TYPE, folderId })
  return answer.ok ? answer.data.items : []
}

/** A folder stands for the videos that lie in it; those of its subfolders stay out. */
export async function resolveEasyMixMaterialPayload(payload: MaterialPayload): Promise<EasyMixLocalVideo[]> {
  if (payload.folderId === undefined) return [easyMixPayloadToLocalVideo(payload) ?? []].flat()
  return (await listFolder(payload.folderId)).flatMap((item) => cloudItemToEasyMixLocalVideo(item) ?? [])
}

export async function resolveEasyMixMaterialDropVideos(
  payloads: readonly MaterialPayload[],
): Promise<{ videos: EasyMixLocalVideo[]; failed: number }> {
  const videos = new Map<string, EasyMixLocalVideo>()
  let failed = 0
  for (const payload of payloads) {
    const found = await resolveEasyMixMaterialPayload(payload)
    if (!found.length) failed++
    for (const video of found) if (!videos.has(video.id)) videos.set(video.id, video)
  }
  return { videos: [...videos.values()], failed }
}

/** What the user is shown there, folder by folder in the order of the drive; one that can't be listed is passed over. */
export async function collectCloudVideosFromFolder(
  folderId: number,
  materialScope: 'allFolders' | 'currentOnly',
): Promise<EasyMixLocalVideo[]> {
  const videos = new Map<string, EasyMixLocalVideo>()
  const visit = async (folder: number) => {
    for (const item of (await listFolder(folder)).filter(isListed)) {
      if (item.folder && materialScope === 'allFolders') await visit(item.id)
      const video = item.folder ? undefined : cloudItemToEasyMixLocalVideo(item)
      if (video && !videos.has(video.id)) videos.set(video.id, video)
    }
  }
  await visit(folderId)
  return [...videos.values()]
}
