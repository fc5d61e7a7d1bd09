// What folder cards show of their content. Previews are fetched once, shared by all cards of the page and kept a while.
import type { CloudItem, FolderListing } from '../../../common/records/cloud'
import { isAudioFile, isImageFile, itemCoverUrl } from './cloud-item'

export interface FolderPreview {
  covers: string[]
  /** File format of each cover, 0 when unknown. */
  coverFormats: number[]
  fileCount: number
  audioCount?: number
  imageCount?: number
}

export const FOLDER_PREVIEW_MAX_COVERS = 5
export const FOLDER_PREVIEW_CACHE_SIZE = 256
export const FOLDER_PREVIEW_TTL_MS = 300000
export const FOLDER_PREVIEW_CONCURRENCY = 3

/** Oldest use first. */
const cache = new Map<string, { preview: FolderPreview; fetchedAt: number }>()
const requests = new Map<string, Promise<FolderPreview>>()
let running = 0
const waiting: (() => void)[] = []

/** A changed folder gets a new key. */
export const folderPreviewKey = ({ uploadType, id, updateTime = '' }: CloudItem): string =>
  `${uploadType}:${id}:${updateTime}`

/** How many covers a folder card stacks. */
export const folderPreviewCoverCount = (fileCount?: number): number =>
  !fileCount || fileCount < 5 ? 3 : fileCount < 10 ? 4 : 5

const countOf = (count: unknown): number => (typeof count === 'number' && count > 0 ? count : 0)

interface Cover {
  url: string
  format: number
}

const ownCovers = ({ previewCovers = [], previewCoverFormats = [] }: CloudItem): Cover[] =>
  previewCovers
    .map((url, index) => ({
      url: typeof url === 'string' ? url.trim() : '',
      format: countOf(previewCoverFormats[index]),
    }))
    .filter(({ url }) => url)

function previewOf(candidates: readonly Cover[], fileCount: number): FolderPreview {
  const covers = candidates.filter(({ url }) => url).slice(0, FOLDER_PREVIEW_MAX_COVERS)
  return { covers: covers.map(({ url }) => url), coverFormats: covers.map(({ format }) => format), fileCount }
}

/** The preview that a folder brings along; nothing when it has neither covers nor a count. */
export function folderPreviewFromItem(item: CloudItem): FolderPreview | undefined {
  if (!item.folder) return undefined
  const preview = previewOf(ownCovers(item), countOf(item.childFileCount))
  return preview.covers.length > 0 || preview.fileCount > 0 ? preview : undefined
}

/** Whether the folder itself knows too little of its content. */
export function needsFolderPreview(item: CloudItem): boolean {
  if (!item.folder) return false
  if (ownCovers(item).length === 0) return true
  return typeof item.childFileCount === 'number' && item.childFileCount <= FOLDER_PREVIEW_MAX_COVERS
}

function previewOfListing({ items, fileCount }: FolderListing): FolderPreview {
  const files = items.filter((item) => !item.folder)
  const folders = items.filter((item) => item.folder)
  const covers = [
    ...files.map((file) => ({ url: itemCoverUrl(file), format: countOf(file.fileFormat) })),
    ...folders.flatMap(ownCovers).map(({ url }) => ({ url, format: 0 })),
  ]
  const nested = folders.reduce((sum, folder) => sum + countOf(folder.childFileCount), 0)
  const listed = Number.isFinite(fileCount) && fileCount >= 0 ? fileCount : files.length
  return {
    ...previewOf(covers, Math.max(listed, files.length + nested)),
    audioCount: files.filter(isAudioFile).length,
    imageCount: files.filter(isImageFile).length,
  }
}

async function takeSlot(): Promise<void> {
  if (running < FOLDER_PREVIEW_CONCURRENCY) running++
  else await new Promise<void>((resolve) => waiting.push(resolve))
}

/** Hands the slot on to the fetch that has waited longest. */
function releaseSlot(): void {
  const next = waiting.shift()
  if (next) next()
  else running--
}

function remember(key: string, preview: FolderPreview): void {
  cache.set(key, { preview, fetchedAt: Date.now() })
  const [oldest] = cache.keys()
  if (cache.size > FOLDER_PREVIEW_CACHE_SIZE && oldest !== undefined) cache.delete(oldest)
}

function recall(key: string): FolderPreview | undefined {
  const entry = cache.get(key)
  if (!entry) return undefined
  cache.delete(key)
  if (Date.now() - entry.fetchedAt >= FOLDER_PREVIEW_TTL_MS) return undefined
  cache.set(key, entry)
  return entry.preview
}

async function load(key: string, { uploadType, id }: CloudItem): Promise<FolderPreview> {
  await takeSlot()
  try {
    const reply = await window.cloud.browse({ uploadType, folderId: id })
    if (!reply.ok) return previewOf([], 0)
    const preview = previewOfListing(reply.data)
    remember(key, preview)
    return preview
  } catch {
    return previewOf([], 0)
  } finally {
    releaseSlot()
    requests.delete(key)
  }
}

/** Never fails: a folder that can't be listed has an empty preview, and is asked for again by the next card. */
export async function fetchFolderPreview(item: CloudItem): Promise<FolderPreview> {
  if (!item.folder) return previewOf([], 0)
  const key = folderPreviewKey(item)
  const known = recall(key)
  if (known) return known
  const request = requests.get(key) ?? load(key, item)
  requests.set(key, request)
  return request
}
