import path from 'node:path'
import { desktop } from '../core/desktop'

export const COMPOSITION_MEDIA_SCHEME = 'quorix-media'
export const COMPOSITION_MEDIA_HOST = 'composition'

/** Only files named like this are served, saved, moved or deleted: rendered films, their covers and stills of materials. */
export const COMPOSITION_FILE_PATTERN =
  /^(?:quorix-mix-\d+-\d+(?:-cover)?\.(?:mp4|webp)|quorix-frame-[\da-f]{8,32}\.webp)$/i

/** Not created here; every writer does that before use. */
export const getCompositionFolder = (): string => path.join(desktop().folders.temporary, 'quorix-compositions')

/** Stills are worth keeping: they are made anew whenever a page asks for one that is gone. */
export const isMaterialStill = (filePath: string): boolean => path.basename(filePath).startsWith('quorix-frame-')

/** Whether the path names such a file directly inside the folder; the file need not exist. */
export const isCompositionFilePath = (filePath: string): boolean =>
  filePath !== '' && COMPOSITION_FILE_PATTERN.test(path.relative(getCompositionFolder(), path.resolve(filePath)))

export function toCompositionMediaUrl(filePath: string): string {
  if (!isCompositionFilePath(filePath)) throw new Error('无效的本地成片路径')
  return `${COMPOSITION_MEDIA_SCHEME}://${COMPOSITION_MEDIA_HOST}/${encodeURIComponent(path.basename(filePath))}`
}
