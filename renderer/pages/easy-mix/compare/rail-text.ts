// The rail shows whole characters, while cuts and times count UTF-16 units.
import type { ScriptCharTime } from '../split/script-times'
import type { RailChar } from './rail-scroll'

export interface RailText {
  chars: RailChar[]
  /** The unit offset before each character, and behind the last one. */
  offsets: number[]
}

export function railText(text: string, times: readonly ScriptCharTime[]): RailText {
  const chars: RailChar[] = []
  const offsets = [0]
  for (const char of text) {
    const begin = offsets.at(-1) ?? 0
    const end = begin + char.length
    chars.push({ char, beginMs: times[begin]?.beginMs, endMs: times[end - 1]?.endMs })
    offsets.push(end)
  }
  return { chars, offsets }
}

/** The character that is spoken at that time, among those from one index to another; -1 before the first. */
export function spokenChar(chars: readonly RailChar[], timeMs: number, from = 0, to = chars.length): number {
  return chars.findLastIndex(({ beginMs = 0 }, index) => index >= from && index < to && beginMs <= timeMs)
}
