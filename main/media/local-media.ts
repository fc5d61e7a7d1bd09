// Local files as addresses that pages can play and show: films of the composition folder by name, anything else by an id.
import { existsSync } from 'node:fs'
import path from 'node:path'
import { desktop } from '../core/desktop'
import {
  COMPOSITION_FILE_PATTERN,
  COMPOSITION_MEDIA_HOST,
  COMPOSITION_MEDIA_SCHEME,
  getCompositionFolder,
} from './composition-folder'
import { localFile } from './local-file'
import { type ServedFile, serveFile } from './serve-file'

export const EASY_MIX_MEDIA_SCHEME = 'quorix-easy'
export const EASY_MIX_MEDIA_HOST = 'asset'

const CONTENT_TYPES: Record<string, string> = {
  '.webp': 'image/webp',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.wav': 'audio/wav',
  '.aac': 'audio/aac',
  '.ogg': 'audio/ogg',
  '.flac': 'audio/flac',
  '.webm': 'video/webm',
  '.mov': 'video/quicktime',
  '.mkv': 'video/x-matroska',
}
export const mimeForPath = (filePath: string): string =>
  CONTENT_TYPES[path.extname(filePath).toLowerCase()] ?? 'video/mp4'

/** Files that the main process itself registered, by id; gone at the next start. */
const pathById = new Map<string, string>()

const nameIn = (url: URL): string => decodeURIComponent(url.pathname.replace(/^\/+/, ''))

function compositionFile(url: URL): ServedFile | undefined {
  const name = nameIn(url)
  if (url.host !== COMPOSITION_MEDIA_HOST || !COMPOSITION_FILE_PATTERN.test(name)) return
  return { path: path.join(getCompositionFolder(), name), contentType: mimeForPath(name) }
}

function easyMixFile(url: URL): ServedFile | undefined {
  const filePath = url.host === EASY_MIX_MEDIA_HOST ? pathById.get(nameIn(url)) : undefined
  return filePath === undefined ? undefined : { path: filePath, contentType: mimeForPath(filePath) }
}

export const registerCompositionMediaProtocol = (): void =>
  desktop().serveScheme(COMPOSITION_MEDIA_SCHEME, (request) => serveFile(request, compositionFile))

export const registerEasyMixMediaProtocol = (): void =>
  desktop().serveScheme(EASY_MIX_MEDIA_SCHEME, (request) => serveFile(request, easyMixFile))

export const toEasyMixMediaUrl = (id: string): string =>
  `${EASY_MIX_MEDIA_SCHEME}://${EASY_MIX_MEDIA_HOST}/${encodeURIComponent(id)}`

/** Answers the address under which pages reach the file. A second file under the same id takes its place. */
export function registerEasyMixMedia(id: string, filePath: string): string {
  if (!id || !filePath || !existsSync(filePath)) throw new Error('无效的本地媒体路径')
  pathById.set(id, path.resolve(filePath))
  return toEasyMixMediaUrl(id)
}

function resolveAddress(value: string, scheme: string, find: (url: URL) => ServedFile | undefined): string | undefined {
  if (!value.startsWith(`${scheme}://`)) return
  try {
    const file = find(new URL(value))
    return file && existsSync(file.path) ? file.path : undefined
  } catch {
    return undefined
  }
}

/** The file behind such an address, while it exists. */
export const resolveEasyMixMediaPath = (value: string): string | undefined =>
  resolveAddress(value, EASY_MIX_MEDIA_SCHEME, easyMixFile)

/** The file of this machine that a page names, by its path or by an address that it was given for it. */
export const localMediaFile = (value = ''): string | undefined =>
  resolveEasyMixMediaPath(value) ?? resolveAddress(value, COMPOSITION_MEDIA_SCHEME, compositionFile) ?? localFile(value)
