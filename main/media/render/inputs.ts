// Turns the addresses of a variant into local files, remote ones through the media cache.
import { stat } from 'node:fs/promises'
import path from 'node:path'
import querystring from 'node:querystring'
import { clamp } from '../../../common/numbers'
import type {
  ExportVariant,
  VariantAudioClip,
  VariantBgmClip,
  VariantSegment,
  VariantVideoClip,
} from '../../../common/records/variant'
import { waitFor } from '../../core/waiting'
import { ensureMediaCached } from '../media-cache'
import { lastPictureAt, loopSecondsOf, probeMedia } from '../probe'

const PREFETCH_CONCURRENCY = 4

/** `fraction` goes from 0 to 1. Only remote inputs report. */
export type OnDownload = (fraction: number) => void

export interface MediaAddress {
  url: string
  /** Under which the cache keeps the file; the address itself where a material has no id. */
  identity: string
  /** By which the user knows the file. */
  name: string
}

/** For files that came without a name; copies of remote ones are named after nothing that the user knows. */
const nameOf = (url: string): string =>
  querystring.unescape(path.posix.basename(isRemote(url) ? new URL(url).pathname : url.replaceAll('\\', '/')))

function addressOf(address: string | undefined, materialId?: string, name?: string): MediaAddress {
  const url = address?.trim() ?? ''
  return { url, identity: materialId?.trim() || url, name: name?.trim() || nameOf(url) }
}
export const segmentAddress = ({ url, materialId, name }: VariantSegment) => addressOf(url, materialId, name)
export const musicAddress = ({ file, materialId, name }: VariantBgmClip) => addressOf(file, materialId, name)
export const voiceAddress = ({ url, materialId }: VariantAudioClip) => addressOf(url, materialId)
interface Layer {
  id: string
  url: string
  name?: string
}
export const stickerAddress = ({ id, url, name }: Layer) => addressOf(url, `sticker-${id}`, name)
export const pictureAddress = ({ id, url, materialId, name }: VariantVideoClip) =>
  addressOf(url, materialId || `composite-${id}`, name)

const isRemote = (url: string) => /^https?:/i.test(url)

export async function resolveInput({ url, identity, name }: MediaAddress, onDownload: OnDownload): Promise<string> {
  const request = { materialId: identity, url, name }
  const { filePath } = await ensureMediaCached(request, isRemote(url) ? onDownload : undefined)
  return filePath
}

const MAX_KNOWN_FILES = 1000

/** Measures a file once for all films that use it; gives nothing when it can't be measured. */
function measuredOnce<T>(measure: (file: string) => Promise<T>): (file: string) => Promise<T | undefined> {
  const known = new Map<string, Promise<T | undefined>>()
  return async (file) => {
    const { size = 0, mtimeMs = 0 } = (await stat(file).catch(() => undefined)) ?? {}
    const key = `${file}|${size}|${mtimeMs}`
    const measured = known.get(key) ?? measure(file).catch(() => undefined)
    if (known.size >= MAX_KNOWN_FILES) known.clear()
    known.set(key, measured)
    return measured
  }
}
export const probeInput = measuredOnce(probeMedia)
export const lastPictureOf = measuredOnce(lastPictureAt)
export const loopOf = measuredOnce(loopSecondsOf)

function addressesOf(variants: readonly ExportVariant[], batchMusic: readonly VariantBgmClip[]): MediaAddress[] {
  const musicOf = (clips: readonly VariantBgmClip[] = []) => clips.map(musicAddress)
  const all = variants.flatMap((variant) => [
    ...(variant.segments ?? []).map(segmentAddress),
    ...musicOf(variant.bgmClips),
    ...(variant.audioClips ?? []).map(voiceAddress),
    ...(variant.stickerClips ?? []).map(stickerAddress),
  ])
  const distinct = new Map([...all, ...musicOf(batchMusic)].map((entry) => [`${entry.identity}::${entry.url}`, entry]))
  return [...distinct.values()].filter(({ url }) => url)
}

/** Brings all inputs of a batch before its first film. What fails here is tried again, and reported, by the film that needs it. */
export async function prefetchBatchMediaInputs(
  variants: readonly ExportVariant[],
  batchMusic: readonly VariantBgmClip[],
  onDownload: OnDownload,
  cancelled: AbortSignal,
): Promise<void> {
  const addresses = addressesOf(variants, batchMusic)
  const waiting = addresses.values()
  let done = 0
  const report = (fraction: number) => onDownload((done + clamp(fraction, 0, 1)) / addresses.length)
  const worker = async () => {
    for (const address of waiting) {
      if (cancelled.aborted) return
      await waitFor(resolveInput(address, report), cancelled).catch(() => undefined)
      done++
      report(0)
    }
  }
  await Promise.all(Array.from({ length: Math.min(PREFETCH_CONCURRENCY, addresses.length) }, worker))
}
