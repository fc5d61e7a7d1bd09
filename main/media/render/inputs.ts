// Turns the addresses of a variant into local files, remote ones through the media cache.
import { stat } from 'node:fs/promises'
import { clamp } from '../../../common/numbers'
import type { ExportVariant, VariantBgmClip } from '../../../common/records/variant'
import { waitFor } from '../../core/waiting'
import { ensureMediaCached } from '../media-cache'
import { lastPictureAt, probeMedia } from '../probe'

const PREFETCH_CONCURRENCY = 4

/** `fraction` goes from 0 to 1. Only remote inputs report. */
export type OnDownload = (fraction: number) => void

export interface MediaAddress {
  url: string
  /** Under which the cache keeps the file; the address itself where a material has no id. */
  identity: string
}

export function addressOf(address: string | undefined, materialId?: string): MediaAddress {
  const url = address?.trim() ?? ''
  return { url, identity: materialId?.trim() || url }
}
export const stickerAddress = (clip: { id: string; url: string }) => addressOf(clip.url, `sticker-${clip.id}`)
export const pictureAddress = (clip: { id: string; url: string }) => addressOf(clip.url, `composite-${clip.id}`)

const isRemote = (url: string) => /^https?:/i.test(url)

export async function resolveInput({ url, identity }: MediaAddress, onDownload: OnDownload): Promise<string> {
  const { filePath } = await ensureMediaCached({ materialId: identity, url }, isRemote(url) ? onDownload : undefined)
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

function addressesOf(variants: readonly ExportVariant[], batchMusic: readonly VariantBgmClip[]): MediaAddress[] {
  const musicOf = (clips: readonly VariantBgmClip[] = []) => clips.map((clip) => addressOf(clip.file, clip.materialId))
  const all = variants.flatMap((variant) => [
    ...(variant.segments ?? []).map((segment) => addressOf(segment.url, segment.materialId)),
    ...musicOf(variant.bgmClips),
    ...(variant.audioClips ?? []).map((clip) => addressOf(clip.url, clip.materialId)),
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
