import type { TtsBatchItem } from '../../../common/records/voice'
import { TTS_STATUS_DONE } from '../../voice/tts-calls'
import { runTtsBatch, TTS_BATCH_SIZE, type TtsRetryNotice } from '../../voice/tts-client'
import { abortableSleep, isTtsCancelled } from '../../voice/tts-retry'
import type { DubbedSource } from './dubbed-audio'
import type { DubbingRequest } from './dubbing-requests'

/** Further rounds for sentences that failed. */
export const DUB_RETRY_ROUNDS = 2
export const DUB_RETRY_DELAY_MS = 1500

export interface SynthesisWatch {
  /** Some more are spoken. */
  onSpoken: (count: number) => void
  onRetry: (notice: TtsRetryNotice) => void
  signal: AbortSignal
}

export type SpokenSentences = ReadonlyMap<string, Omit<DubbedSource, 'durationSeconds'>>

/** Answers by the key of the request; what stays unspoken is missing. Fails only when it is cancelled. */
export async function synthesizeDubbing(
  requests: readonly DubbingRequest[],
  watch: SynthesisWatch,
): Promise<SpokenSentences> {
  const spoken = new Map<string, Omit<DubbedSource, 'durationSeconds'>>()
  for (let from = 0; from < requests.length; from += TTS_BATCH_SIZE)
    await speak(requests.slice(from, from + TTS_BATCH_SIZE), spoken, watch)
  return spoken
}

async function speak(
  batch: readonly DubbingRequest[],
  spoken: Map<string, Omit<DubbedSource, 'durationSeconds'>>,
  { onSpoken, onRetry, signal }: SynthesisWatch,
): Promise<void> {
  const open = new Map(batch.map((request) => [request.clientUuid, request]))
  // Each one as soon as it is there: another one that fails would take it along.
  const collect = (items: readonly TtsBatchItem[]) => {
    const before = spoken.size
    for (const { clientUuid, ttsStatus, audioUrl } of items) {
      const request = open.get(clientUuid)
      if (!request || ttsStatus !== TTS_STATUS_DONE || !audioUrl.trim()) continue
      open.delete(clientUuid)
      spoken.set(request.key, { url: audioUrl, materialId: clientUuid })
    }
    if (spoken.size > before) onSpoken(spoken.size - before)
  }
  for (let round = 0; open.size > 0 && round <= DUB_RETRY_ROUNDS; round++) {
    if (round > 0) {
      onRetry({ round, totalRounds: DUB_RETRY_ROUNDS, failedCount: open.size })
      await abortableSleep(round * DUB_RETRY_DELAY_MS, signal)
    }
    const items = [...open.values()].map(({ clientUuid, voiceId, text }) => ({ clientUuid, voiceId, text }))
    await runTtsBatch(items, { persist: 0, signal, onProgress: collect }).catch((failure) => {
      if (isTtsCancelled(failure) || signal.aborted) throw failure
    })
  }
}
