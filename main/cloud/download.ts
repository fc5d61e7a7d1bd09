// Files from the web, written beside their place and moved there when they are whole.
import { randomUUID } from 'node:crypto'
import { createWriteStream } from 'node:fs'
import { rename, rm } from 'node:fs/promises'
import path from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { defaultError } from '../../common/errors'
import { moveIntoFolder } from '../media/export-files'

const IDLE_MS = 60_000

export interface DownloadOptions {
  headers?: Record<string, string>
  /** Called with bytes received and, when the server tells it, the whole length, else 0. */
  onProgress?(received: number, total: number): void
  signal?: AbortSignal
  /** Ends a download on which no byte came for so long. */
  idleMs?: number
}

export const isWebAddress = (url: unknown): url is string =>
  typeof url === 'string' && URL.canParse(url) && /^https?:$/.test(new URL(url).protocol)

/** Replaces a file of that name. */
export const downloadFile = (url: string, target: string, options?: DownloadOptions): Promise<void> =>
  throughDraft(url, path.dirname(target), options, (draft) => rename(draft, target))

/** Takes a free name in the folder, and answers the file's path. */
export const downloadIntoFolder = (
  url: string,
  folder: string,
  name: string,
  options?: DownloadOptions,
): Promise<string> => throughDraft(url, folder, options, (draft) => moveIntoFolder(draft, folder, name))

async function throughDraft<T>(
  url: string,
  folder: string,
  options: DownloadOptions = {},
  moveOn: (draft: string) => Promise<T>,
): Promise<T> {
  if (!isWebAddress(url)) throw defaultError('下载地址无效（只支持 http/https）')
  const draft = path.join(folder, `.${randomUUID()}.part`)
  try {
    await fetchTo(url, draft, options)
    return await moveOn(draft)
  } catch (failure) {
    await rm(draft, { force: true }).catch(() => undefined)
    throw failure
  }
}

async function fetchTo(url: string, draft: string, { headers, onProgress, signal, idleMs = IDLE_MS }: DownloadOptions) {
  const idle = new AbortController()
  const timer = setTimeout(() => idle.abort(defaultError('下载超时，请检查网络后重试')), idleMs)
  try {
    const response = await fetch(url, {
      headers: { ...headers, 'accept-encoding': 'identity' },
      signal: signal ? AbortSignal.any([signal, idle.signal]) : idle.signal,
    })
    if (!response.ok || !response.body) {
      await response.body?.cancel()
      throw defaultError(`下载失败 HTTP ${response.status}`)
    }
    // The length of an encoded answer says nothing about the file.
    const total = response.headers.has('content-encoding') ? 0 : Number(response.headers.get('content-length')) || 0
    let received = 0
    const count = async function* (pieces: AsyncIterable<Buffer>) {
      for await (const piece of pieces) {
        timer.refresh()
        received += piece.length
        onProgress?.(received, total)
        yield piece
      }
    }
    await pipeline(Readable.fromWeb(response.body as ReadableStream), count, createWriteStream(draft, { flags: 'wx' }))
    if (total && received !== total) throw defaultError('下载失败：文件不完整')
  } finally {
    clearTimeout(timer)
  }
}
