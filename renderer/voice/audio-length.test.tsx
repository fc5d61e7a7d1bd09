import { expect, test } from 'vitest'
import { probeAudioDuration } from './tts-client'

/** Silence of the given length. */
function wave(seconds: number): string {
  const rate = 8000
  const samples = new Uint8Array(seconds * rate).fill(128)
  const head = new DataView(new ArrayBuffer(44))
  const texts: [number, string][] = [
    [0, 'RIFF'],
    [8, 'WAVEfmt '],
    [36, 'data'],
  ]
  for (const [at, text] of texts) for (let i = 0; i < text.length; i++) head.setUint8(at + i, text.charCodeAt(i))
  for (const [at, value] of [
    [4, 36 + samples.length],
    [16, 16],
    [24, rate],
    [28, rate],
    [40, samples.length],
  ] as const)
    head.setUint32(at, value, true)
  for (const [at, value] of [
    [20, 1],
    [22, 1],
    [32, 1],
    [34, 8],
  ] as const)
    head.setUint16(at, value, true)
  return URL.createObjectURL(new Blob([head, samples], { type: 'audio/wav' }))
}

test('the length of an audio file is known before it plays; what is no audio has none', async () => {
  const urls = [wave(1.5), '', 'blob:gone', '/missing.mp3']
  expect(await Promise.all(urls.map(probeAudioDuration))).toEqual([1.5, 0, 0, 0])
})
