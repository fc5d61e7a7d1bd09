// Has sentences spoken: submits them, waits for all, and submits again what failed.
import type { TtsBatchItem, TtsRequestItem, TtsVoiceCatalog } from '../../common/records/voice'
import { POLLING_INTERVALS, TTS_BATCH_TIMEOUT_MS } from '../task-center/polling'
import { createTtsBatch, isTtsSettled, queryTtsBatch, TTS_STATUS_DONE } from './tts-calls'
import {
  abortableSleep,
  isTransientTtsError,
  TTS_RETRY_ATTEMPTS,
  TtsRefusal,
  throwIfTtsCancelled,
  withTransientRetry,
} from './tts-retry'

/** Most sentences for one run; callers split their work. */
export const TTS_BATCH_SIZE = 200
/** Further rounds for sentences that failed. */
export const TTS_RETRY_ROUNDS = 2
export const TTS_ROUND_DELAY_MS = 1500
export const TTS_POLL_GRACE_MS = 60000
const HEAD_START_MS = 200
const PROBE_TIMEOUT_MS = 5000

export interface TtsRetryNotice {
  round: number
  totalRounds: number
  failedCount: number
}

export interface TtsBatchOptions {
  onProgress?: (items: TtsBatchItem[]) => void
  onRetry?: (notice: TtsRetryNotice) => void
  signal?: AbortSignal
  persist?: 0 | 1
}

export const loadTtsVoices = (): Promise<TtsVoiceCatalog> => window.remix.listTtsVoices()

/** Names a sentence in every later question. */
export const newClientUuid = (): string => crypto.randomUUID()

const uuidKey = (uuid: string): string => uuid.trim().toLowerCase()

/** Waits until all sentences are spoken or have failed; answers them by their lower-case UUIDs. */
async function pollTtsBatch(
  uuids: readonly string[],
  onProgress: TtsBatchOptions['onProgress'],
  signal: AbortSignal,
): Promise<Map<string, TtsBatchItem>> {
  const pending = new Set(uuids.map(uuidKey).filter(Boolean))
  const known = new Map<string, TtsBatchItem>()
  const query = async () => {
    const items = await withTransientRetry(() => queryTtsBatch([...pending]), TTS_RETRY_ATTEMPTS, signal)
    for (const item of items) {
      known.set(item.clientUuid, item)
      if (isTtsSettled(item)) pending.delete(item.clientUuid)
    }
    return items
  }

  const deadline = Date.now() + TTS_BATCH_TIMEOUT_MS + TTS_POLL_GRACE_MS
  while (pending.size > 0) {
    throwIfTtsCancelled(signal)
    if (Date.now() >= deadline) break
    const items = await query()
    onProgress?.(items)
    if (pending.size > 0) await abortableSleep(POLLING_INTERVALS.remixTtsBatch, signal)
  }
  if (pending.size > 0) await query().catch(() => throwIfTtsCancelled(signal))
  if (pending.size > 0) throw new Error(`配音超时（${pending.size} 条仍在合成中），请稍后重试`)
  return known
}

/** Submits and polls at once: large batches are spoken while they are still being submitted. */
function speak(
  items: TtsRequestItem[],
  { onProgress, signal, persist }: TtsBatchOptions,
): Promise<Map<string, TtsBatchItem>> {
  const refused = new AbortController()
  const stopped = signal ? AbortSignal.any([signal, refused.signal]) : refused.signal
  withTransientRetry(() => createTtsBatch(items, persist), TTS_RETRY_ATTEMPTS, signal).catch((failure) => {
    // After trouble on the way the sentences may have arrived all the same; a refusal is final.
    if (!isTransientTtsError(failure)) refused.abort(new TtsRefusal(failure))
  })
  return abortableSleep(HEAD_START_MS, stopped).then(() =>
    pollTtsBatch(
      items.map(({ clientUuid }) => clientUuid),
      onProgress,
      stopped,
    ),
  )
}

/** Answers one spoken sentence for each item, in the order of the items. */
export async function runTtsBatch(
  items: readonly TtsRequestItem[],
  options: TtsBatchOptions = {},
): Promise<TtsBatchItem[]> {
  const spoken = new Map<TtsRequestItem, TtsBatchItem>()
  // Sentences that failed go out under new UUIDs: the backend would answer the old failure.
  let open = items.map((item) => ({ item, request: item }))
  for (let round = 0; open.length > 0 && round <= TTS_RETRY_ROUNDS; round++) {
    throwIfTtsCancelled(options.signal)
    if (round > 0) {
      options.onRetry?.({ round, totalRounds: TTS_RETRY_ROUNDS, failedCount: open.length })
      await abortableSleep(round * TTS_ROUND_DELAY_MS, options.signal)
    }
    const answers = await speak(
      open.map(({ request }) => request),
      options,
    )
    open = open.flatMap(({ item, request }) => {
      const answer = answers.get(uuidKey(request.clientUuid))
      const isSpoken = answer?.ttsStatus === TTS_STATUS_DONE
      if (isSpoken) spoken.set(item, { ...answer, clientUuid: item.clientUuid })
      return isSpoken ? [] : [{ item, request: { ...item, clientUuid: newClientUuid() } }]
    })
  }
  if (open.length > 0) {
    throw new Error(`${open.length} 条配音失败（已自动重试 ${TTS_RETRY_ROUNDS} 轮），请稍后重试或更换音色`)
  }
  return items.flatMap((item) => spoken.get(item) ?? [])
}

/** Seconds that an audio file lasts; 0 when that can't be found out in time. */
export function probeAudioDuration(url: string): Promise<number> {
  if (!url) return Promise.resolve(0)
  return new Promise((resolve) => {
    const audio = new Audio()
    const end = (seconds: number) => {
      clearTimeout(timer)
      audio.onloadedmetadata = audio.onerror = null
      audio.removeAttribute('src')
      audio.load()
      resolve(Number.isFinite(seconds) ? seconds : 0)
    }
    const timer = setTimeout(() => end(0), PROBE_TIMEOUT_MS)
    audio.onloadedmetadata = () => end(audio.duration)
    audio.onerror = () => end(0)
    audio.preload = 'metadata'
    audio.src = url
  })
}
