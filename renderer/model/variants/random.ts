// Chance that repeats itself from a seed text, on every machine alike.

/** 32-bit FNV-1a over the UTF-16 units of a text. */
export function fnv1a32(text: string): number {
  let hash = 2166136261
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619)
  return hash >>> 0
}

/** Draws unsigned 32-bit numbers. */
export function xorshift32(seed: string): () => number {
  let state = fnv1a32(seed) || 1
  return () => {
    state ^= state << 13
    state ^= state >>> 17
    state ^= state << 5
    state >>>= 0
    return state
  }
}

/** Draws from 0 up to 1. */
export function seededRandom(seed: string): () => number {
  const next = xorshift32(seed)
  return () => next() / 2 ** 32
}
