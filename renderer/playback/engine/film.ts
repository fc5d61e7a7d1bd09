// What a player plays: the same cuts, pictures and sounds that the finished film has. Times in seconds.
import type { VideoAdjust, VideoTransform } from '../../../common/records/mix-project'
import { snapSecondsToFrame } from '../../../common/transitions'

export interface Span {
  timelineStart: number
  timelineDuration: number
}

export interface FilmPicture extends Span {
  id: string
  file: string
  /** What the user knows it by. */
  name?: string
  cover?: string
  sourceStart: number
  /** How much of the file is played; the last picture stands for the rest of the clip. */
  sourceDuration: number
  speed: number
  muted: boolean
  /** 0 to 100. */
  volume: number
  videoAdjust?: VideoAdjust
  videoTransform?: VideoTransform
}

/** A part of the main picture. */
export interface FilmSegment extends FilmPicture {
  /** Leads from the segment before into this one, and begins with it. */
  transition?: { type: string | undefined; seconds: number }
}

export type SoundKind = 'voice' | 'music'

export interface FilmSound extends Span {
  id: string
  kind: SoundKind
  /** An address, or the path of a file on this machine. */
  file: string
  /** Played where the file is gone. */
  remoteFile?: string
  trackId?: string
  sourceStart: number
  /** Silence follows where it is shorter than the clip; without it the sound has no end of its own. */
  sourceDuration?: number
  speed: number
  /** 0 to 100; music may be louder. */
  volume: number
  fadeOutSeconds?: number
  /** The whole file again and again. */
  loops?: boolean
}

export interface Film {
  duration: number
  frameRate: number
  /** Where it begins again after its end. */
  loopStart: number
  /** In the order of their starts, none over another. */
  segments: readonly FilmSegment[]
  /** Picture-in-picture videos, the lowest first. */
  pictures: readonly FilmPicture[]
  sounds: readonly FilmSound[]
}

export const EMPTY_FILM: Film = { duration: 0, frameRate: 30, loopStart: 0, segments: [], pictures: [], sounds: [] }

export const endOf = ({ timelineStart, timelineDuration }: Span): number => timelineStart + timelineDuration

/** Far less than a frame, far more than rounding loses. */
export const TIME_NOISE = 0.0005

export const isWithin = (span: Span, time: number): boolean =>
  time + TIME_NOISE >= span.timelineStart && time + TIME_NOISE < endOf(span)

/** Films show a clip on whole frames. */
export function onFrames<Clip extends Span>(clip: Clip, frameRate: number): Clip {
  const timelineStart = snapSecondsToFrame(clip.timelineStart, frameRate)
  return { ...clip, timelineStart, timelineDuration: snapSecondsToFrame(endOf(clip), frameRate) - timelineStart }
}

/** Pieces of one file that play on as if they had never been cut. */
export const playsOn = (before: FilmPicture, after: FilmSegment): boolean =>
  !after.transition &&
  before.file === after.file &&
  before.speed === after.speed &&
  before.muted === after.muted &&
  Math.abs(endOf(before) - after.timelineStart) < TIME_NOISE &&
  Math.abs(before.sourceStart + before.timelineDuration * before.speed - after.sourceStart) < 0.02

export interface Scene {
  /** The segment at this time; none in a gap. */
  segment?: FilmSegment
  /** Still seen while a transition leads away from it. */
  leaving?: FilmSegment
  /** How far the transition has come, from 0 to 1. */
  progress: number
  /** The next one that another element has to show. */
  next?: FilmSegment
}

function segmentAfter(segments: readonly FilmSegment[], index: number): FilmSegment | undefined {
  let next = index + 1
  for (let before = segments[index]; before; before = segments[next++]) {
    const after = segments[next]
    if (!after || !playsOn(before, after)) return after
  }
  return segments[next]
}

export function sceneAt({ segments, duration }: Pick<Film, 'segments' | 'duration'>, time: number): Scene {
  const index = segments.findLastIndex(({ timelineStart }) => timelineStart <= time + TIME_NOISE)
  const began = segments[index]
  const isOver = index === segments.length - 1 && time >= duration - TIME_NOISE
  // At its very end a film still shows its last picture.
  if (!began || !(isWithin(began, time) || isOver)) return { progress: 1, next: segments[index + 1] }
  const scene = { segment: began, next: segmentAfter(segments, index) }
  const leaving = segments[index - 1]
  const { seconds = 0 } = began.transition ?? {}
  const progress = seconds > 0 ? (time - began.timelineStart) / seconds : 1
  return leaving && progress < 1 ? { ...scene, leaving, progress: Math.max(0, progress) } : { ...scene, progress: 1 }
}
