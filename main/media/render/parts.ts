// A film is made in parts, several at once: so neither memory nor time grows faster than the film.
import { clamp } from '../../../common/numbers'

/** In frames of the film. */
export interface SegmentLength {
  shown: number
  /** What follows once the next segment has begun, for its transition to leave from. */
  tail: number
}

/** A stretch of a segment, in frames from the segment's first one; the last is not part of it. */
export interface SegmentPiece {
  segment: number
  from: number
  to: number
}
export interface FilmPart {
  /** In frames of the film; the last is not part of it. */
  from: number
  to: number
  pieces: SegmentPiece[]
}

/** Tests make short films in several parts. */
export const partLength = { seconds: 4.5 }
/** How far from its place a cut may go to meet one between segments, in lengths of a part. */
const REACH = 0.25

/** The frame itself, or where the transition ends that is under way then. */
function outsideTransitions(frame: number, starts: readonly number[], segments: readonly SegmentLength[]): number {
  const index = starts.findLastIndex((start) => start <= frame)
  const start = starts[index] ?? 0
  return frame === start ? frame : Math.max(frame, start + (segments[index - 1]?.tail ?? 0))
}

function cutNear(frame: number, length: number, starts: readonly number[], segments: readonly SegmentLength[]): number {
  const distance = (start: number) => Math.abs(start - frame)
  const [between] = starts
    .filter((start, index) => index > 0 && !segments[index - 1]?.tail && distance(start) <= length * REACH)
    .sort((one, other) => distance(one) - distance(other))
  return between ?? outsideTransitions(frame, starts, segments)
}

/** Equal parts of at most this many frames, give or take what it takes to cut where it is easiest. */
export function cutIntoParts(segments: readonly SegmentLength[], length: number): FilmPart[] {
  const starts: number[] = []
  let total = 0
  for (const { shown } of segments) {
    starts.push(total)
    total += shown
  }
  const count = Math.ceil(total / length)
  const cuts = Array.from({ length: count - 1 }, (_, cut) =>
    cutNear(Math.round(((cut + 1) * total) / count), total / count, starts, segments),
  )
  const edges = [...new Set([0, ...cuts, total])]
  return edges.slice(1).map((to, part) => {
    const from = edges[part] as number
    const pieces = segments.map(({ shown, tail }, segment): SegmentPiece => {
      const start = starts[segment] as number
      // A transition belongs to one part as a whole, with the picture that it leaves from.
      const end = to > start + shown ? shown + tail : shown
      return { segment, from: Math.max(0, from - start), to: clamp(to - start, 0, end) }
    })
    return { from, to, pieces: pieces.filter((piece) => piece.from < piece.to) }
  })
}
