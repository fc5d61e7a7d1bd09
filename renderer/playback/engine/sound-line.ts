// Pieces of one recording that follow each other there and here are one sound, so that nothing is heard of the cut.
import { clamp } from '../../../common/numbers'
import { endOf, type FilmSound, TIME_NOISE } from './film'

export interface SoundLine extends FilmSound {
  /** Tells which sounds of another version of the film are the same. */
  key: string
  /** What it was cut into; each piece has a loudness of its own. */
  pieces: readonly FilmSound[]
}

const keyOf = ({ id, file, sourceStart, timelineStart, speed }: FilmSound): string =>
  JSON.stringify([id, file, sourceStart, timelineStart, speed])

export const positionIn = (sound: FilmSound, time: number): number =>
  sound.sourceStart + (time - sound.timelineStart) * sound.speed

const goesOn = (before: FilmSound, after: FilmSound): boolean =>
  before.kind === after.kind &&
  before.file === after.file &&
  before.speed === after.speed &&
  !before.loops &&
  Math.abs(endOf(before) - after.timelineStart) < TIME_NOISE &&
  Math.abs(positionIn(before, after.timelineStart) - after.sourceStart) < 0.05

export function joinSounds(sounds: readonly FilmSound[]): SoundLine[] {
  const lines: SoundLine[] = []
  for (const sound of sounds.toSorted((a, b) => a.timelineStart - b.timelineStart)) {
    const before = lines.findLastIndex((line) => goesOn(line, sound))
    const line = lines[before]
    if (line) {
      const timelineDuration = endOf(sound) - line.timelineStart
      lines[before] = { ...line, timelineDuration, pieces: [...line.pieces, sound] }
    } else lines.push({ ...sound, key: keyOf(sound), pieces: [sound] })
  }
  return lines
}

/** From 0 to 1.5, faded as in the film. `volume` goes before that of the pieces. */
export function loudnessAt({ pieces }: SoundLine, time: number, volume?: number): number {
  const piece = pieces.findLast(({ timelineStart }) => timelineStart <= time + TIME_NOISE) ?? pieces[0]
  if (!piece) return 0
  const { fadeOutSeconds = 0 } = piece
  const fade = fadeOutSeconds > 0.01 ? clamp((endOf(piece) - time) / fadeOutSeconds, 0, 1) : 1
  return (volume ?? clamp(piece.volume / 100, 0, 1.5)) * fade
}
