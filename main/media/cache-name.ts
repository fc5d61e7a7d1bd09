import { createHash } from 'node:crypto'
import path from 'node:path'
import { filmFolder } from '../core/kept-folder'

export interface CacheRequest {
  /** Materials without an id are told apart by their address. */
  materialId?: string
  url: string
  /** By which the user knows it. */
  name?: string
}

/** Query keys that sign an address and change while the file stays the same. */
const SIGNATURE_KEYS = [
  'token',
  'access_token',
  'signature',
  'expires',
  'x-amz-signature',
  'x-amz-credential',
  'x-amz-date',
  'x-amz-expires',
  'x-amz-security-token',
]
const ALLOWED_EXTENSIONS = /\.(?:mp4|mov|mkv|webm|m4v|mp3|wav|m4a|aac|flac|ogg)$/

export function stableRemoteIdentity(url: string): string {
  const address = new URL(url)
  for (const key of SIGNATURE_KEYS) address.searchParams.delete(key)
  address.hash = ''
  return address.href
}

export function cacheExtension(url: string): string {
  const { pathname = '' } = URL.canParse(url) ? new URL(url) : {}
  return ALLOWED_EXTENSIONS.exec(pathname.toLowerCase())?.[0] ?? '.media'
}

export const getMediaCacheFolder = (): string => filmFolder('media-cache')

export function cachePathFor({ materialId, url }: CacheRequest): string {
  const address = stableRemoteIdentity(url)
  const owner = materialId && materialId !== url ? materialId : address
  const name = createHash('sha256').update(`${owner}|${address}`).digest('hex')
  return path.join(getMediaCacheFolder(), name + cacheExtension(url))
}
