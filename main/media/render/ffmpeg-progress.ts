// FFmpeg reports how far it is as "key=value" lines among its other messages.

function secondsOfClock(value: string): number {
  const parts = value.split(':').map((part) => (part.trim() ? Number(part) : Number.NaN))
  const [hours = 0, minutes = 0, seconds = 0] = parts
  return parts.length === 3 ? hours * 3600 + minutes * 60 + seconds : Number.NaN
}

/** The encoded position in seconds that a line tells, if it tells one. */
export function progressSeconds(line: string): number | undefined {
  const [, key, text = ''] = /^(out_time|time|out_time_us|out_time_ms)=\s*(.*?)\s*$/.exec(line) ?? []
  if (!key) return
  // Both of these keys carry microseconds, whatever the name of the second says.
  if (key === 'out_time_us' || key === 'out_time_ms') return /^-?\d+$/.test(text) ? Number(text) / 1_000_000 : undefined
  const seconds = key === 'out_time' && /^-?[\d.]+$/.test(text) ? Number(text) : secondsOfClock(text)
  return Number.isFinite(seconds) ? seconds : undefined
}

/** How many frames a line tells to be encoded, if it tells it. */
export function encodedFrames(line: string): number | undefined {
  const [, frames] = /^frame=\s*(\d+)/.exec(line) ?? []
  return frames === undefined ? undefined : Number(frames)
}

/** Calls back for each line of a text that comes in pieces; FFmpeg ends some with a carriage return alone. */
export function byLine(take: (line: string) => void): (piece: string) => void {
  let rest = ''
  return (piece) => {
    const lines = (rest + piece).split(/[\r\n]+/)
    rest = lines.pop() ?? ''
    for (const line of lines) if (line) take(line)
  }
}
