import path from 'node:path'
import type { CloudUploadType } from '../../common/records/cloud'

export type MediaKind = 'video' | 'image' | 'audio'

export const MEDIA_EXTENSIONS: Record<MediaKind, readonly string[]> = {
  video: ['mp4', 'mov', 'avi', 'mkv', 'webm', 'flv', 'm4v'],
  image: ['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp'],
  audio: ['mp3', 'wav', 'aac', 'flac', 'ogg', 'm4a', 'wma'],
}
const KINDS = Object.keys(MEDIA_EXTENSIONS) as MediaKind[]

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
