import { inPool } from '../../../common/in-pool'
import type { VoiceDubbingProgress } from '../../shell/preview-tab'
import { DUB_LOCALIZE_WORKERS, type DubbedSource, localizeDubbedAudio } from './dubbed-audio'
import { type DubbingRequest, distinctVoiceIds } from './dubbing-requests'
import { DUB_RETRY_ROUNDS, synthesizeDubbing } from './synthesize'

/** By the key of the request. */
export type DubbedSources = ReadonlyMap<string, DubbedSource>

export interface DubbingOutcome {
  sources: DubbedSources
  /** What the user should know of sentences that failed. */
  error?: string
}

export interface DubbingRun {
  onProgress: (progress: VoiceDubbingProgress) => void
  signal: AbortSignal
  synthesize?: typeof synthesizeDubbing
  localize?: typeof localizeDubbedAudio
}

function summaryOf(requests: readonly DubbingRequest[], sources: DubbedSources): string | undefined {
  const failed = requests.filter(({ key }) => !sources.has(key))
  if (!failed.length) return undefined
  const heard = new Set(requests.filter(({ key }) => sources.has(key)).map(({ voiceId }) => voiceId))
  const silent = distinctVoiceIds(failed.map(({ voiceId }) => voiceId)).filter((id) => !heard.has(id))
  const consequence = silent.length
    ? `${silent.length} 个音色一条都没配上、不参与本次合成（其余音色照常）`
    : '这些句子按轨道上的原口播合成'
  return `${failed.length} 条配音失败（已自动重试 ${DUB_RETRY_ROUNDS} 轮），${consequence}`
}

/** Has all sentences spoken and brings them to this machine: two steps for each. Fails only when it is cancelled. */
export async function runBatchDubbing(requests: readonly DubbingRequest[], run: DubbingRun): Promise<DubbingOutcome> {
  const { onProgress, signal, synthesize = synthesizeDubbing, localize = localizeDubbedAudio } = run
  const total = 2 * requests.length
  let done = 0
  const report = (further: number, retrying?: VoiceDubbingProgress['retrying']) => {
    done = Math.min(total, done + further)
    onProgress({ done, total, finished: false, retrying })
  }
  report(0)
  const spoken = await synthesize(requests, {
    onSpoken: (count) => report(count),
    onRetry: (notice) => report(0, notice),
    signal,
  })
  const sources = new Map<string, DubbedSource>()
  await inPool(requests, DUB_LOCALIZE_WORKERS, async ({ key }) => {
    const sentence = spoken.get(key)
    if (sentence) sources.set(key, await localize(sentence))
    report(1)
  })
  return { sources, error: summaryOf(requests, sources) }
}
