/** A browser takes 2 MB from the line for a player that has enough for now. The rest would keep the connection busy. */
const PIECE_BYTES = 1.5 * 1024 * 1024

/**
 * A browser keeps six connections per host, and a film that rests holds its one as long as there is more to come: with six
 * of them open, no picture and no other film arrives for seconds. Players therefore get a piece at a time and ask again,
 * with an end of their own or without. Everybody else gets what was asked for.
 */
export function rangeToSend(headers: { range?: string; 'sec-fetch-dest'?: string | string[] }): string | undefined {
  const isPlayer = /^(video|audio)$/.test(String(headers['sec-fetch-dest']))
  const [, from = '', to] = (isPlayer && /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '')) || []
  if (!from) return headers.range
  const last = Number(from) + PIECE_BYTES - 1
  return `bytes=${from}-${to ? Math.min(Number(to), last) : last}`
}
