import { setImmediate as breathe } from 'node:timers/promises'
import type { Programs } from '../programs'
import { type Drum, hit, type Instrument, type Mix, play, RATE } from './instruments'

export interface Song {
  name: string
  /** The film frame that its cover shows. */
  cover: string
  tags: string[]
  beatsPerMinute: number
  /** The keyboard's key that the scale begins on. */
  key: number
  scale: 'major' | 'minor' | 'pentatonic'
  /** The chord of each bar, by its step in the scale; repeated. */
  chords: number[]
  melody: Instrument
  accompaniment: Instrument
  /** Sixteen places of a bar for each drum, "x" loud and "o" soft. */
  drums: Partial<Record<Drum, string>>
  /** How far every second eighth comes late. */
  swing?: number
}

const SCALES = { major: [0, 2, 4, 5, 7, 9, 11], minor: [0, 2, 3, 5, 7, 8, 10], pentatonic: [0, 2, 4, 7, 9] }
const ABOUT_SECONDS = 42
const BEATS = 4
const LOUDNESS = 0.2

const barSeconds = ({ beatsPerMinute }: Song) => (BEATS * 60) / beatsPerMinute
/** Whole rounds through the chords. */
function barsOf(song: Song): number {
  const round = song.chords.length
  return Math.max(2, Math.round(ABOUT_SECONDS / barSeconds(song) / round)) * round
}
export const songSeconds = (song: Song) => barsOf(song) * barSeconds(song) + 1.5

function random(seed: string): () => number {
  let state = [...seed].reduce((hash, char) => Math.imul(hash ^ (char.codePointAt(0) ?? 0), 16777619), 2166136261)
  return () => {
    state = Math.imul(state ^ (state >>> 15), 2246822507) + 0x9e3779b9
    return ((state ^ (state >>> 13)) >>> 0) / 2 ** 32
  }
}

/** Steps above the key to a pitch; steps beyond the scale go on in the next octave. */
const pitchOf = ({ key, scale }: Song, step: number) => {
  const steps = SCALES[scale]
  const octave = Math.floor(step / steps.length)
  return key + 12 * octave + (steps[step - octave * steps.length] ?? 0)
}

interface Note {
  eighth: number
  length: number
  /** Steps from the bar's chord. */
  step: number
}
const RHYTHMS = [
  [0, 2, 3, 4, 6],
  [0, 3, 4, 6, 7],
  [0, 1, 2, 4, 6],
  [0, 2, 4, 5, 6],
]

/** A bar of melody: chord tones on the beats, neighbours between them. */
function motif(next: () => number): Note[] {
  const places = RHYTHMS[Math.floor(next() * RHYTHMS.length)] ?? []
  let step = [0, 2, 4][Math.floor(next() * 3)] ?? 0
  return places.map((eighth, index) => {
    if (index) step += eighth % 2 ? (next() < 0.5 ? 1 : -1) : ([-2, 0, 2, 2][Math.floor(next() * 4)] ?? 0)
    step = Math.min(6, Math.max(-2, step))
    const onBeat = eighth % 2 === 0 && step % 2 !== 0 ? step - 1 : step
    return { eighth, length: (places[index + 1] ?? 8) - eighth, step: onBeat }
  })
}

/** Question, answer, question, close: what makes a tune out of bars. */
function tune(next: () => number): Note[][] {
  const [question, answer] = [motif(next), motif(next)]
  const close = [...question.filter(({ eighth }) => eighth < 4), { eighth: 4, length: 4, step: 0 }]
  return [question, answer, question, close]
}

function playBar(mix: Mix, song: Song, bar: number, bars: number, melody: Note[]): void {
  const seconds = barSeconds(song)
  const chord = song.chords[bar % song.chords.length] ?? 0
  // High chords sound an octave lower, so that hands stay where they are.
  const register = chord > 3 ? -12 : 0
  const start = bar * seconds
  const at = (eighth: number) => start + ((eighth + (eighth % 2 === 1 ? (song.swing ?? 0) : 0)) * seconds) / 8
  const part = bar / bars
  const chordTones = [0, 2, 4].map((step) => pitchOf(song, chord + step) + register)

  for (const [index, pitch] of chordTones.entries())
    play(mix, { instrument: 'strings', at: start, seconds, pitch, gain: 0.035, pan: (index - 1) * 0.5 })
  for (let eighth = 0; eighth < 8; eighth += 1) {
    const pitch = (chordTones[[0, 1, 2, 1][eighth % 4] ?? 0] ?? 60) + (eighth >= 4 ? 12 : 0)
    const pan = eighth % 2 ? 0.35 : -0.35
    play(mix, { instrument: song.accompaniment, at: at(eighth), seconds: seconds / 8, pitch, gain: 0.06, pan })
  }
  if (part >= 0.12)
    for (const eighth of [0, 3, 4, 6]) {
      const pitch = pitchOf(song, chord) - 24 + (eighth === 6 ? 7 : 0)
      play(mix, { instrument: 'bass', at: at(eighth), seconds: seconds / 7, pitch, gain: 0.17 })
    }
  if (part >= 0.12 && part < 0.94)
    for (const { eighth, length, step } of melody) {
      const pitch = pitchOf(song, chord + step) + 12 + register
      play(mix, { instrument: song.melody, at: at(eighth), seconds: (length * seconds) / 8.5, pitch, gain: 0.12 })
    }
  if (part >= 0.24 && part < 0.94)
    for (const [drum, pattern] of Object.entries(song.drums) as [Drum, string][])
      for (const [place, mark] of [...pattern].entries())
        if (mark !== '.') hit(mix, drum, at(place / 2), mark === 'x' ? 0.42 : 0.2)
}

/** Brings the song to an even loudness; tanh rounds off what would be too loud. */
function toSamples({ left, right }: Mix): Int16Array {
  const power = left.reduce((sum, value) => sum + value * value, 0) / left.length
  const gain = LOUDNESS / Math.sqrt(power)
  const samples = new Int16Array(left.length * 2)
  for (let index = 0; index < left.length; index += 1) {
    samples[2 * index] = 32767 * Math.tanh(gain * (left[index] ?? 0))
    samples[2 * index + 1] = 32767 * Math.tanh(gain * (right[index] ?? 0))
  }
  return samples
}

/** Composes, plays and writes a song; the same song sounds the same every time. */
export async function record(programs: Programs, song: Song, target: string): Promise<void> {
  const length = Math.round(songSeconds(song) * RATE)
  const mix: Mix = { left: new Float32Array(length), right: new Float32Array(length) }
  const next = random(song.name)
  const [verse, chorus] = [tune(next), tune(next)]
  const bars = barsOf(song)
  for (let bar = 0; bar < bars; bar += 1) {
    const lines = Math.floor(bar / 4) % 2 ? chorus : verse
    playBar(mix, song, bar, bars, lines[bar % 4] ?? [])
    await breathe()
  }
  const samples = toSamples(mix)
  const room = 'aecho=0.9:0.8:47|83|127:0.22|0.16|0.1,alimiter=limit=0.92'
  const fade = `afade=t=out:st=${songSeconds(song) - 2.5}:d=2.5`
  const input = ['-f', 's16le', '-ar', String(RATE), '-ac', '2', '-i', 'pipe:0']
  const output = ['-af', `${room},${fade}`, '-c:a', 'libmp3lame', '-b:a', '160k', target]
  await programs.ffmpeg([...input, ...output], new Uint8Array(samples.buffer))
}
