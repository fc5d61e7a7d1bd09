// A small orchestra: each tone runs through a table of one wave, from a bright table to a dull one as it fades.

export const RATE = 44100
const TABLE = 2048

/** Loudness of each harmonic, beginning with the fundamental. */
const wave = (...harmonics: number[]): Float32Array => {
  // Dividing by the sum keeps the wave between -1 and 1 for whatever harmonics are given: wave(1,
  // 0.2) weighs them 5/6 and 1/6.
  const sum = harmonics.reduce((total, gain) => total + Math.abs(gain), 0)
  return Float32Array.from({ length: TABLE }, (_, index) =>
    harmonics.reduce((value, gain, n) => value + (gain / sum) * Math.sin((2 * Math.PI * (n + 1) * index) / TABLE), 0),
  )
}

interface Timbre {
  bright: Float32Array
  dull: Float32Array
  /**
   * Seconds in which the tone rises evenly from silence.
   */
  attack: number
  /** Seconds after which a held tone has lost two thirds; endless for strings. */
  decay: number
  /**
   * Seconds that the tone sounds on after its end, falling to about 2 % (e^-4) of its level.
   */
  release: number
  /** A second, slightly higher voice that makes the tone wide. */
  detune: number
}

const TIMBRES = {
  piano: {
    bright: wave(1, 0.6, 0.35, 0.2, 0.12, 0.06),
    dull: wave(1, 0.2),
    attack: 0.004,
    decay: 0.9,
    release: 0.25,
    detune: 1.0015,
  },
  pluck: {
    bright: wave(1, 0.8, 0.5, 0.45, 0.3, 0.25, 0.2),
    dull: wave(1, 0.15),
    attack: 0.002,
    decay: 0.35,
    release: 0.12,
    detune: 1.002,
  },
  bell: {
    bright: wave(1, 0, 0.5, 0, 0, 0.35, 0, 0, 0.15),
    dull: wave(1, 0, 0.1),
    attack: 0.002,
    decay: 1.1,
    release: 0.6,
    detune: 1.001,
  },
  strings: {
    bright: wave(1, 0.5, 0.33, 0.25, 0.2, 0.16, 0.14),
    dull: wave(1, 0.45, 0.25, 0.15),
    attack: 0.25,
    decay: Number.POSITIVE_INFINITY,
    release: 0.5,
    detune: 1.005,
  },
  lead: {
    bright: wave(1, 0, 0.33, 0, 0.2, 0, 0.14),
    dull: wave(1, 0, 0.2),
    attack: 0.015,
    decay: 1.6,
    release: 0.15,
    detune: 1.004,
  },
  bass: { bright: wave(1, 0.45, 0.2, 0.1), dull: wave(1, 0.2), attack: 0.006, decay: 0.8, release: 0.08, detune: 1 },
} satisfies Record<string, Timbre>
export type Instrument = keyof typeof TIMBRES

interface Tone {
  instrument: Instrument
  at: number
  seconds: number
  /** As on a keyboard: 60 is the middle C. */
  pitch: number
  gain: number
  /** -1 left, 1 right. */
  pan?: number
}

export interface Mix {
  left: Float32Array
  right: Float32Array
}

/**
 * Adds a tone to what the mix already holds, so tones may overlap. `gain` must not be 0: `level /
 * gain` would be NaN and spoil the samples.
 */
export function play({ left, right }: Mix, { instrument, at, seconds, pitch, gain, pan = 0 }: Tone): void {
  const { bright, dull, attack, decay, release, detune } = TIMBRES[instrument]
  // Places in the table per sample. Pitch 69 is 440 Hz and gives about 20.43; twelve more doubles
  // it.
  const step = ((440 * 2 ** ((pitch - 69) / 12)) / RATE) * TABLE
  const start = Math.round(at * RATE)
  // Ends with the mix. A tone that starts behind its end gets a negative length, and the loop does
  // not run.
  const length = Math.min(Math.round((seconds + release) * RATE), left.length - start)
  // A factor for each sample. An endless decay makes it exactly 1, so strings hold their level
  // until the release.
  const fade = Math.exp(-1 / (decay * RATE))
  const releaseFade = Math.exp(-4 / (release * RATE))
  const releaseFrom = seconds * RATE
  // The second voice starts a third of the table ahead, so the two differ even where detune is 1.
  let [level, phase, phase2] = [gain, 0, TABLE / 3]
  for (let index = 0; index < length; index += 1) {
    // Falls from 1 along with the level and so blends the bright table into the dull one.
    const shade = level / gain
    const [a, b] = [phase | 0, phase2 | 0]
    const value = shade * ((bright[a] ?? 0) + (bright[b] ?? 0)) + (1 - shade) * ((dull[a] ?? 0) + (dull[b] ?? 0))
    const sample = value * level * Math.min(1, index / (attack * RATE))
    // A pan of 0.35 gives the left side 0.65 and the right side 1.35 of the sample.
    left[start + index] = (left[start + index] ?? 0) + sample * (1 - pan)
    right[start + index] = (right[start + index] ?? 0) + sample * (1 + pan)
    phase = (phase + step) % TABLE
    phase2 = (phase2 + step * detune) % TABLE
    level *= index < releaseFrom ? fade : releaseFade
  }
}

/**
 * Starts from a fixed seed, so the drums come out the same in every process. The tables below draw
 * from this one sequence while the module loads; changing their order changes their sound.
 */
const noise = (() => {
  let seed = 1
  return () => {
    seed = (seed * 1103515245 + 12345) & 0x7fffffff
    return seed / 0x3fffffff - 1
  }
})()
const sound = (seconds: number, at: (t: number) => number) =>
  Float32Array.from({ length: Math.round(seconds * RATE) }, (_, index) => at(index / RATE))
/** Noise without its low part. */
const hiss = (seconds: number, fade: number) => {
  // The difference between neighbouring samples cancels slow movement and keeps fast movement.
  // Halving it brings it back to between -1 and 1.
  let before = 0
  return sound(seconds, (t) => {
    const now = noise()
    const high = now - before
    before = now
    return high * 0.5 * Math.exp(-t * fade)
  })
}
/**
 * Has to stand before DRUMS, whose snare reads it while its own table is being filled.
 */
const snareHiss = hiss(0.22, 18)

/**
 * The kick's phase, 48t + 9(1 - e^-32t), has the slope 48 + 288e^-32t, so its tone drops from 336
 * Hz towards 48 Hz.
 */
const DRUMS = {
  kick: sound(0.32, (t) => Math.sin(2 * Math.PI * (48 * t + 9 * (1 - Math.exp(-t * 32)))) * Math.exp(-t * 11)),
  snare: sound(
    0.22,
    (t) => 0.35 * Math.sin(2 * Math.PI * 185 * t) * Math.exp(-t * 26) + (snareHiss[Math.round(t * RATE)] ?? 0),
  ),
  hat: hiss(0.05, 90),
  shaker: hiss(0.09, 45),
}
export type Drum = keyof typeof DRUMS

export function hit({ left, right }: Mix, drum: Drum, at: number, gain: number): void {
  const start = Math.round(at * RATE)
  for (const [index, value] of DRUMS[drum].entries()) {
    if (start + index >= left.length) return
    left[start + index] = (left[start + index] ?? 0) + value * gain
    right[start + index] = (right[start + index] ?? 0) + value * gain
  }
}
