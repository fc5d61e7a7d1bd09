import path from 'node:path'
import type { CloudUploadType } from '../../common/records/cloud'
import type { FileFilter } from '../../platform/desktop'

export type MediaKind = 'video' | 'image' | 'audio'

export const MEDIA_EXTENSIONS: Record<MediaKind, readonly string[]> = {
  video: ['mp4', 'mov', 'avi', 'mkv', 'webm', 'flv', 'm4v'],
  image: ['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp'],
  audio: ['mp3', 'wav', 'aac', 'flac', 'ogg', 'm4a', 'wma'],
}
const KINDS = Object.keys(MEDIA_EXTENSIONS) as MediaKind[]
const KIND_NAMES: Record<MediaKind, string> = { video: '视频', image: '图片', audio: '音频' }

/** In lower case, without the dot. */
export const extensionOf = (fileName: string): string => path.extname(fileName).slice(1).toLowerCase()

/** Undefined for files that are stored as they are. */
export function mediaKindOf(fileName: string): MediaKind | undefined {
  const extension = extensionOf(fileName)
  return KINDS.find((kind) => MEDIA_EXTENSIONS[kind].includes(extension))
}

/** Each kind of media has a cloud space of its own. */
export const SPACE_OF_KIND = { video: 1, image: 6, audio: 4 } as const satisfies Record<MediaKind, CloudUploadType>
export const kindOfSpace = (uploadType: CloudUploadType): MediaKind =>
  KINDS.find((kind) => SPACE_OF_KIND[kind] === uploadType) ?? 'video'

export const mediaFilter = (kinds: readonly MediaKind[], name?: string): FileFilter => ({
  name: name ?? kinds.map((kind) => KIND_NAMES[kind]).join('、'),
  extensions: kinds.flatMap((kind) => MEDIA_EXTENSIONS[kind]),
})
