import type { CloudItem, CloudUploadType, LibraryItem, LibraryQuery } from '../../../common/records/cloud'
import type { SpriteIndex } from '../../../common/records/compose'
import { browse } from '../drive/drive'

interface Shelf {
  uploadType: CloudUploadType
  /** The tens of its file formats. */
  formats: number
  kindName: string
}
export const SHELVES: Record<string, Shelf> = {
  materials: { uploadType: 1, formats: 1, kindName: '视频' },
  'my-music': { uploadType: 4, formats: 3, kindName: '音乐' },
}

function readIndex(indexJson?: string): Partial<SpriteIndex> {
  try {
    return JSON.parse(indexJson || '{}') ?? {}
  } catch {
    return {}
  }
}

/** Only the first sheet comes as an address; the others are named by their keys in the same storage. */
const sheetUrls = (spriteUrl: string, images: string[]): string[] =>
  URL.canParse(spriteUrl)
    ? [spriteUrl, ...images.slice(1).map((name) => new URL(name, new URL('/', spriteUrl)).href)]
    : []

function toLibraryItem(item: CloudItem, { formats, kindName }: Shelf): LibraryItem {
  if (item.folder) return { id: `folder-${item.id}`, name: item.name, cover: item.previewCovers?.[0], meta: '文件夹' }
  const { duration = 0, thumbWidth, thumbHeight, images = [] } = readIndex(item.indexJson)
  const extension = (item.extension ?? '').toUpperCase()
  const isVideo = formats === 1
  return {
    id: String(item.id),
    name: item.name,
    cover: item.coverUrl,
    meta: isVideo && thumbWidth && thumbHeight ? `${thumbWidth}×${thumbHeight} · ${extension}` : extension || kindName,
    duration,
    file: item.url,
    preview: isVideo ? item.spriteUrl : item.url,
    ...(isVideo && { spriteIndexJson: item.indexJson, spriteSheetUrls: sheetUrls(item.spriteUrl ?? '', images) }),
  }
}

/** Folders and then the files of a shelf in one folder of the drive. */
export async function listShelf(shelf: Shelf, { folderId = 0, keyword }: LibraryQuery): Promise<LibraryItem[]> {
  const { items } = await browse({ uploadType: shelf.uploadType, folderId })
  const folders = items.filter(({ folder }) => folder)
  const files = items.filter(({ folder, fileFormat = 0 }) => !folder && Math.floor(fileFormat / 10) === shelf.formats)
  const wanted = (keyword ?? '').trim().toLowerCase()
  return [...folders, ...files]
    .map((item) => toLibraryItem(item, shelf))
    .filter(({ name, meta = '' }) => [name, meta].some((text) => text.toLowerCase().includes(wanted)))
}
