import { rm } from 'node:fs/promises'
import { findProgram, type Programs } from './programs'

/** How a voice sounds: the language, the timbre, and pitch and speed on the speech program's scales. */
export interface Speaker {
  language: 'cmn-latn-pinyin' | 'yue' | 'en-us' | 'en-gb'
  timbre: string
  pitch: number
  wordsPerMinute: number
}

// Takes the metal out of a synthetic voice: less hiss, a little body, an even level, no silence at the ends.
const POLISH = [
  'silenceremove=start_periods=1:start_threshold=-45dB',
  'highpass=f=90',
  'equalizer=f=220:t=q:w=1:g=3',
  'equalizer=f=3200:t=q:w=1.2:g=-3',
  'lowpass=f=8500',
  'acompressor=threshold=-18dB:ratio=3:makeup=3',
  'alimiter=limit=0.9',
].join(',')
const MP3 = ['-ar', '44100', '-ac', '1', '-c:a', 'libmp3lame', '-b:a', '96k']

const TONE_SECONDS_PER_CHARACTER = 0.2

interface Sentence {
  text: string
  speaker: Speaker
  /** The MP3 file to write. */
  target: string
}

/** Speaks sentences into files, all in one go. Without a speech program tones of the right lengths stand in. */
export async function speak(programs: Programs, sentences: Sentence[]): Promise<void> {
  const voiced = findProgram('espeak-ng') !== undefined
  const waves = sentences.map(({ target }) => `${target}.wav`)
  try {
    if (voiced) await Promise.all(sentences.map((sentence, index) => voice(programs, sentence, waves[index] ?? '')))
    const inputs = sentences.flatMap(({ text }, index) => (voiced ? ['-i', waves[index] ?? ''] : toneFor(text)))
    const outputs = sentences.flatMap(({ target }, index) => ['-map', `${index}:a`, '-af', POLISH, ...MP3, target])
    await programs.ffmpeg([...inputs, ...outputs])
  } finally {
    for (const wave of waves) await rm(wave, { force: true })
  }
}

async function voice(programs: Programs, { text, speaker }: Sentence, wave: string): Promise<void> {
  const { language, timbre, pitch, wordsPerMinute } = speaker
  const options = ['-v', `${language}+${timbre}`, '-p', String(pitch), '-s', String(wordsPerMinute), '-w', wave]
  // The text comes by standard input: as an argument it could pass for an option.
  await programs.run('espeak-ng', [...options, '--stdin'], Buffer.from(`${text}\n`))
}

function toneFor(text: string): string[] {
  const seconds = Math.max(1, [...text].length * TONE_SECONDS_PER_CHARACTER)
  return ['-f', 'lavfi', '-i', `sine=frequency=220:duration=${seconds}`]
}

const SAMPLE_RATE = 8000
const WINDOW = 512
const STRIDE = 4096
const LOWEST_HZ = 70
const HIGHEST_HZ = 400

/** A speaker near the voice of a recording: its median pitch chooses timbre and pitch. */
export async function speakerLike(programs: Programs, recording: string): Promise<Speaker> {
  const raw = await programs.ffmpeg([
    ...['-t', '20', '-i', recording, '-vn', '-ac', '1', '-ar', String(SAMPLE_RATE), '-f', 's16le', 'pipe:1'],
  ])
  const samples = new Int16Array(raw.buffer.slice(raw.byteOffset, raw.byteOffset + raw.length - (raw.length % 2)))
  const pitches: number[] = []
  for (let start = 0; start + 2 * WINDOW < samples.length; start += STRIDE) {
    const pitch = pitchAt(samples, start)
    if (pitch) pitches.push(pitch)
  }
  const hertz = pitches.sort((a, b) => a - b)[Math.floor(pitches.length / 2)] ?? 150
  const high = hertz > 165
  const pitch = Math.round(Math.min(95, Math.max(5, high ? 50 + (hertz - 210) / 2.5 : 50 + (hertz - 115) / 1.5)))
  return { language: 'cmn-latn-pinyin', timbre: high ? 'f3' : 'm3', pitch, wordsPerMinute: 225 }
}

/** The strongest repetition within a window, where there is a clear one. */
function pitchAt(samples: Int16Array, start: number): number | undefined {
  const correlation = (lag: number) => {
    let [product, first, second] = [0, 0, 0]
    for (let index = start; index < start + WINDOW; index += 1) {
      const [a, b] = [samples[index] ?? 0, samples[index + lag] ?? 0]
      product += a * b
      first += a * a
      second += b * b
    }
    return first && second ? product / Math.sqrt(first * second) : 0
  }
  let [best, bestLag] = [0.6, 0]
  for (let lag = Math.floor(SAMPLE_RATE / HIGHEST_HZ); lag <= SAMPLE_RATE / LOWEST_HZ; lag += 1) {
    const value = correlation(lag)
    // A whole multiple of the period repeats as well as the period; only a clearly better one counts.
    if (value > best + (bestLag ? 0.05 : 0)) [best, bestLag] = [value, lag]
  }
  return bestLag ? SAMPLE_RATE / bestLag : undefined
}
