// How fast the voices of a variant speak: about as fast as whoever speaks in the source video.
import { clamp } from '../../../../common/numbers'
import type { TaskShot } from '../../../../common/records/remix'
import { shotSeconds } from '../document/shot-texts'
import { type AsrWord, asrWordsInRange } from '../split/asr-words'
import { SPLIT_PUNCTUATION } from '../split/script-text'

export const EASY_MIX_MIN_VOICE_SPEED = 0.85
export const EASY_MIX_MAX_VOICE_SPEED = 2
export const EASY_MIX_VOICE_SPEED_STEP = 0.05
export const MAX_AUTO_VOICE_SPEED = 1.25
const SHORTEST_SECONDS = 0.05

export const clampEasyMixVoiceSpeed = (speed: number): number =>
  Number.isFinite(speed) ? clamp(speed, EASY_MIX_MIN_VOICE_SPEED, EASY_MIX_MAX_VOICE_SPEED) : 1

export function snapEasyMixVoiceSpeed(speed: number): number {
  const steps = Math.round((clampEasyMixVoiceSpeed(speed) - EASY_MIX_MIN_VOICE_SPEED) / EASY_MIX_VOICE_SPEED_STEP)
  // Written with two decimals, or rounding would leave 1.2000000000000002.
  return clampEasyMixVoiceSpeed(Number((EASY_MIX_MIN_VOICE_SPEED + steps * EASY_MIX_VOICE_SPEED_STEP).toFixed(2)))
}

export const formatVoiceSpeed = (speed: number): string => `${snapEasyMixVoiceSpeed(speed).toFixed(2)}x`

export const countSpokenChars = (text: string): number =>
  [...text].filter((character) => character.trim() && !SPLIT_PUNCTUATION.includes(character)).length

function spokenSpan(words: readonly AsrWord[]): { fromMs: number; toMs: number } {
  let fromMs = Number.POSITIVE_INFINITY
  let toMs = Number.NEGATIVE_INFINITY
  for (const { beginMs, endMs } of words) {
    fromMs = Math.min(fromMs, beginMs)
    toMs = Math.max(toMs, endMs)
  }
  return { fromMs, toMs }
}

/** Characters a second in the source video; 0 when nothing was heard there. */
export function asrSpeechRate(asrJson: unknown): number {
  const words = asrWordsInRange(asrJson, 0, Number.MAX_SAFE_INTEGER)
  const characters = words.reduce((count, { text }) => count + countSpokenChars(text), 0)
  const { fromMs, toMs } = spokenSpan(words)
  return characters && toMs > fromMs ? characters / Math.max(SHORTEST_SECONDS, (toMs - fromMs) / 1000) : 0
}

type Stretch = Pick<TaskShot, 'startMs' | 'endMs'>

/** From the first to the last word of a shot; without any, all of it. */
export function spokenSecondsInRange(asrJson: unknown, shot: Stretch): number {
  const { fromMs, toMs } = spokenSpan(asrWordsInRange(asrJson, shot.startMs, shot.endMs))
  const spokenMs = Math.min(toMs, shot.endMs) - Math.max(fromMs, shot.startMs)
  return spokenMs > 0 ? Math.max(SHORTEST_SECONDS, spokenMs / 1000) : shotSeconds(shot)
}

/** One speed for all voices of a variant, from how long they are and how long they should be. */
export function autoVoiceSpeed(naturalSeconds: number, wantedSeconds: number): number {
  if (!(naturalSeconds > 0) || !(wantedSeconds > 0)) return 1
  return clamp(naturalSeconds / wantedSeconds, EASY_MIX_MIN_VOICE_SPEED, MAX_AUTO_VOICE_SPEED)
}
