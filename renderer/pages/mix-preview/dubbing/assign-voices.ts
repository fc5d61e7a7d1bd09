import { xorshift32 } from '../../../model/variants/random'
import { distinctVoiceIds } from '../../../workbench/dubbing/dubbing-requests'
import type { DubbedSources } from '../../../workbench/dubbing/run-dubbing'

/** Stands for the voice that the timeline has already. */
export const KEEP_NARRATION_VOICE = 0

/** Voices without a single sentence are left out. */
export function buildVoicePool(voiceIds: readonly number[], sources: DubbedSources): number[] {
  const heard = new Set([...sources.keys()].map((key) => Number(key.slice(0, key.indexOf('|')))))
  return [...distinctVoiceIds(voiceIds).filter((id) => heard.has(id)), KEEP_NARRATION_VOICE]
}

export function seededShuffle<Item>(items: readonly Item[], seed: string): Item[] {
  const shuffled = [...items]
  const next = xorshift32(seed)
  for (let last = shuffled.length - 1; last > 0; last--) {
    const at = next() % (last + 1)
    const item = shuffled[last] as Item
    shuffled[last] = shuffled[at] as Item
    shuffled[at] = item
  }
  return shuffled
}

/** Answers the voice of the variant at each position; the same seed gives the same voices. */
export function assignVoices(pool: readonly number[], seed: string): (position: number) => number {
  const order = seededShuffle(pool, `${seed}|voice`)
  return (position) => order[position % order.length] ?? KEEP_NARRATION_VOICE
}
