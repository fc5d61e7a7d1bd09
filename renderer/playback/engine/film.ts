// What a player plays: the same cuts, pictures and sounds that the finished film has. Times in seconds.
import type { FilmSound } from '../../../common/film-sounds'
import type { VideoAdjust, VideoTransform } from '../../../common/records/mix-project'
import { endOf, isWithin, type Span, TIME_NOISE } from '../../../common/span'
import { snapSecondsToFrame } from '../../../common/transitions'
import type { SoughtFile } from './ended-addresses'

export interface FilmPicture extends Span, SoughtFile {
  id: string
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

/** The sounds of pictures are played by their own elements. */
export interface PlayedSound extends FilmSound {
  id: string
  kind: 'voice' | 'music'
  /** Played where the file is gone. */
  remoteFile?: string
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
  sounds: readonly PlayedSound[]
}

export const EMPTY_FILM: Film = { duration: 0, frameRate: 30, loopStart: 0, segments: [], pictures: [], sounds: [] }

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
  /** Directly behind the one that is on the screen, or that leaves it. */
  after?: FilmSegment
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
  const scene = { segment: began, after: segments[index + 1], next: segmentAfter(segments, index) }
  const leaving = segments[index - 1]
  const { seconds = 0 } = began.transition ?? {}
  const progress = seconds > 0 ? (time - began.timelineStart) / seconds : 1
  return leaving && progress < 1
    ? { ...scene, leaving, after: began, progress: Math.max(0, progress) }
    : { ...scene, progress: 1 }
}
