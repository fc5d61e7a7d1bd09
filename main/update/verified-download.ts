// Packages come to their place only after their length and digest were found right.
import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { mkdir, rename, rm, stat } from 'node:fs/promises'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { defaultError } from '../../common/errors'
import { onceFree } from '../../common/once-free.mjs'
import { reasonOf } from '../core/failures'
import { receiveFile } from '../core/receive-file'
import type { FeedFile } from './feed'
import type { Machine } from './machine'
import { secureFetch } from './secure-fetch'
import { formatError, log, warn } from './update-log'

const ATTEMPTS = 3
const PAUSE_MS = 1200
const ATTEMPT_LIMIT_MS = 30 * 60_000
const IDLE_MS = 60_000
const TOO_LONG = '下载超时，请检查网络后重试'
const TEXTS = {
  silent: TOO_LONG,
  refused: (status: number) => `下载失败 HTTP ${status}`,
  incomplete: '下载失败：文件不完整',
}

type Expected = Pick<FeedFile, 'sha512' | 'size'>

export interface Download extends Expected {
  url: string
  destination: string
  /** Of the last call, `isLast` is true; a total of 0 is unknown. */
  onProgress(received: number, total: number, isLast?: boolean): void
  signal?: AbortSignal
}

/** Answers the destination, which is used as it lies there when its digest is right. */
export async function downloadVerified(download: Download, { pause }: Pick<Machine, 'pause'>): Promise<string> {
  const { url, destination, signal } = download
  await mkdir(path.dirname(destination), { recursive: true })
  if (await isVerified(destination, download)) {
    log('use cached package:', destination)
    return destination
  }
  // What lies here failed the check or had no digest to be checked by. It goes before the first
  // attempt, so after a failed download the destination is empty.
  await rm(destination, { force: true })
  // The part lies in the same folder, so the rename at the end moves no bytes and the destination
  // appears whole.
  const part = `${destination}.part`
  for (let attempt = 1; ; attempt++) {
    try {
      await rm(part, { force: true })
      log(`download attempt ${attempt}/${ATTEMPTS}: ${url}`)
      await receive(download, part)
      await verify(part, download)
      await onceFree(() => rename(part, destination))
      return destination
    } catch (failure) {
      // A failed cleanup is swallowed, or it would hide why the download failed.
      await rm(part, { force: true }).catch(() => undefined)
      // When the caller has cancelled, the loop ends here with the reason of the abort. The time
      // limit of one attempt has its own signal and leads to another try.
      signal?.throwIfAborted()
      if (attempt === ATTEMPTS) throw new Error(`下载更新包失败：${reasonOf(failure)}`, { cause: failure })
      warn('download failed, retry:', formatError(failure))
      await pause(PAUSE_MS * attempt)
    }
  }
}

async function receive({ url, size = 0, onProgress, signal }: Download, part: string): Promise<void> {
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(defaultError(TOO_LONG)), ATTEMPT_LIMIT_MS)
  try {
    // Takes what the server tells, else the size from the feed, else 0 for unknown.
    let total = size
    const received = await receiveFile(url, part, {
      fetch: secureFetch,
      headers: { 'Cache-Control': 'no-cache' },
      signal: signal ? AbortSignal.any([signal, limit.signal]) : limit.signal,
      idleMs: IDLE_MS,
      texts: TEXTS,
      onProgress(count, told) {
        total = told || size
        onProgress(count, total)
      },
    })
    // When neither the server nor the feed gave a size, the received count serves as the total, so
    // the last report comes to 100 percent.
    onProgress(received, total || received, true)
  } finally {
    clearTimeout(timer)
  }
}

/** A file without an expected digest may be anybody's. */
async function isVerified(file: string, expected: Expected): Promise<boolean> {
  if (!expected.sha512) return false
  return verify(file, expected).then(
    () => true,
    () => false,
  )
}

/**
 * Looks at the length first, which costs no reading of the file. A missing size or digest skips
 * its check, which is why `isVerified` asks for a digest beforehand.
 */
export async function verify(file: string, { sha512, size }: Expected): Promise<void> {
  const { size: length } = await stat(file)
  if (!length) throw defaultError('更新包是空文件')
  if (size && length !== size) throw defaultError(`更新包大小校验失败：${length} != ${size}`)
  if (sha512 && !(await hasDigest(file, sha512.trim()))) throw defaultError('更新包 sha512 校验失败')
}

async function hasDigest(file: string, expected: string): Promise<boolean> {
  const hash = createHash('sha512')
  // The pipeline ends the hash, and after that the digest can be read from it.
  await pipeline(createReadStream(file), hash)
  const digest: Buffer = hash.read()
  // The digest may be written as 128 hex digits, in either case, or as base64, where case matters.
  // Base64 of these 64 bytes has 88 characters, so the two forms cannot be confused.
  return /^[\da-f]{128}$/i.test(expected)
    ? digest.toString('hex') === expected.toLowerCase()
    : digest.toString('base64') === expected
}
