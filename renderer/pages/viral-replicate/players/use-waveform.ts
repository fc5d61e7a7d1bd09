import { useEffect, useState } from 'react'

const BARS = 96
/** Enough to tell loud from quiet, and four times less to keep in memory than the usual rate. */
const SAMPLE_RATE = 11025
const LEAST_PERCENT = 6

async function measure(url: string, signal: AbortSignal): Promise<string> {
  const file = await (await fetch(url, { signal })).arrayBuffer()
  const sound = await new OfflineAudioContext(1, 1, SAMPLE_RATE).decodeAudioData(file)
  const samples = sound.getChannelData(0)
  const size = Math.max(1, Math.floor(samples.length / BARS))
  const peaks = Array.from({ length: BARS }, (_, bar) =>
    samples.subarray(bar * size, (bar + 1) * size).reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0),
  )
  const loudest = Math.max(...peaks) || 1
  return peaks
    .map((peak, bar) => {
      const height = Math.max(LEAST_PERCENT, (peak / loudest) * 100)
      return `M${bar} ${50 - height / 2}h.66v${height}h-.66z`
    })
    .join('')
}

/** The loudness along a recording as the outline of 96 bars, 100 high; empty until it is measured. */
export function useWaveform(url: string): string {
  const [outline, setOutline] = useState('')
  useEffect(() => {
    const load = new AbortController()
    setOutline('')
    measure(url, load.signal).then(
      (measured) => load.signal.aborted || setOutline(measured),
      // The bar works as well without a picture of the sound.
      () => {},
    )
    return () => load.abort()
  }, [url])
  return outline
}
