// The main picture: every segment cut to its frames, then joined directly or by transitions.
import { transitionFfmpegName } from '../../../common/transitions'
import { isDefaultVideoTransform, normalizeVideoTransform } from '../../../common/video-look'
import { adjustFilters } from './adjust-filters'
import { FILM_COLOURS } from './colours'
import { type FilterGraph, type Label, seeThrough } from './filter-graph'
import type { FilmPart, SegmentPiece } from './parts'
import { fitInto, toFilm } from './picture-look'
import type { RenderProfile } from './profiles'
import { type FrameRange, readFrames } from './read-frames'
import type { SegmentSource } from './sources'

interface Placement {
  filters: string[]
  left: string
  top: string
}

/** Fitted into the frame, then zoomed and moved. Of a picture of known size only the part that will be seen is scaled. */
function place(source: SegmentSource, frame: RenderProfile): Placement {
  const { segment, width, height } = source
  const { scale: percent, x, y, rotation } = normalizeVideoTransform(segment.videoTransform)
  const zoom = percent / 100
  const shift = { x: (x / 100) * frame.width, y: (y / 100) * frame.height }
  if (zoom <= 1 || rotation !== 0 || !width || !height || source.shape) {
    return {
      filters: toFilm(fitInto(frame.width * zoom, frame.height * zoom, source), source),
      left: `(W-w)/2+${Math.round(shift.x)}`,
      top: `(H-h)/2+${Math.round(shift.y)}`,
    }
  }
  const factor = Math.min(frame.width / width, frame.height / height) * zoom
  const across = seenPart(width, frame.width, factor, shift.x)
  const down = seenPart(height, frame.height, factor, shift.y)
  return {
    filters: [
      `crop=${across.length}:${down.length}:${across.start}:${down.start}`,
      ...toFilm(`${across.scaled}:${down.scaled}`, source),
    ],
    left: String(across.position),
    top: String(down.position),
  }
}

/** In even pixels of the source, since colours are stored for two by two. */
function seenPart(length: number, frameLength: number, factor: number, shift: number) {
  const position = (frameLength - length * factor) / 2 + shift
  const start = Math.max(0, 2 * Math.floor(-position / factor / 2))
  const end = Math.min(length, 2 * Math.ceil((frameLength - position) / factor / 2))
  const seen = Math.max(2, end - start)
  return {
    start,
    length: seen,
    scaled: Math.max(2, Math.round(seen * factor)),
    position: Math.round(position + start * factor),
  }
}

/** What is read for a piece: one frame at least. Held ones are added when the picture is ready, which costs less. */
function readable({ from, to }: FrameRange, { frames, last }: SegmentSource['picture']): FrameRange {
  const first = Math.min(from, frames - 1)
  return { from: first, to: Math.max(first + 1, Math.min(to, frames, last + 2)) }
}

function segmentPicture(graph: FilterGraph, source: SegmentSource, piece: FrameRange, profile: RenderProfile): Label {
  const { width, height, fps } = profile
  const { file, segment, speed, picture } = source
  const placement = place(source, profile)
  const footage = { file, start: picture.start, speed }
  const read = readFrames(graph, footage, readable(piece, picture), fps, picture.last)
  const filters = [
    ...read.filters,
    ...placement.filters,
    'format=yuv420p',
    // Before the picture gets its surroundings, which stay black as in the preview.
    ...adjustFilters(segment.videoAdjust),
  ]
  const hold = 'tpad=stop=-1:stop_mode=clone'
  const length = [`trim=end_frame=${piece.to - piece.from}`, 'setpts=N']
  if (isDefaultVideoTransform(segment.videoTransform)) {
    const surroundings = `pad=${width}:${height}:(ow-iw)/2:(oh-ih)/2:color=black`
    return graph.filter(read.input, [...filters, surroundings, hold, ...length])
  }
  const { opacity, rotation } = normalizeVideoTransform(segment.videoTransform)
  const placed = graph.filter(read.input, [...filters, ...seeThrough(opacity / 100, rotation), hold, 'setpts=N'])
  const canvas = graph.filter([], [`color=c=black:s=${width}x${height}:r=${fps}`, 'format=yuv420p'])
  const onCanvas = `overlay=x='${placement.left}':y='${placement.top}'`
  return graph.filter([canvas, placed], [onCanvas, 'setsar=1', FILM_COLOURS, ...length])
}

interface Cuts {
  /** Mixed with the end of the segment before. */
  head?: Label
  body?: Label
  /** What the next segment's transition leaves from. */
  tail?: Label
}

/** Only the frames of a transition go through its filter, which turns every picture into a larger format and back. */
function cutForTransitions(
  graph: FilterGraph,
  picture: Label,
  piece: FrameRange,
  { overlap, shown, tail }: { overlap: number; shown: number; tail: number },
  fps: number,
): Cuts {
  const cuts = { head: [0, overlap], body: [overlap, shown], tail: [shown, shown + tail] } as const
  const wanted = Object.entries(cuts)
    .map(([cut, [from, to]]) => ({ cut, from: Math.max(from, piece.from), to: Math.min(to, piece.to) }))
    .filter(({ from, to }) => to > from)
  const copies = wanted.length > 1 ? graph.split(picture, wanted.length) : [picture]
  return Object.fromEntries(
    wanted.map(({ cut, from, to }, copy) => {
      const range = [`trim=start_frame=${from - piece.from}:end_frame=${to - piece.from}`, 'setpts=N']
      // Transitions insist on a frame rate, which new times make FFmpeg forget, and swallow a frame at their end.
      const forTransition = [`fps=${fps}`, 'tpad=stop=1:stop_mode=clone']
      return [cut, graph.filter(copies[copy] as Label, [...range, ...(cut === 'body' ? [] : forTransition)])]
    }),
  )
}

function mix(graph: FilterGraph, leaving: Label, coming: Label, type: string | undefined, frames: number, fps: number) {
  const transition = `transition=${transitionFfmpegName(type)}`
  return graph.filter(
    [leaving, coming],
    [
      `xfade=${transition}:duration=${(frames / fps).toFixed(6)}:offset=0`,
      'format=yuv420p',
      `trim=end_frame=${frames}`,
    ],
  )
}

/** The pieces of a part. A segment that a transition leads into begins while the picture before it is still there. */
export function addSegments(
  graph: FilterGraph,
  segments: readonly SegmentSource[],
  part: FilmPart,
  profile: RenderProfile,
): Label {
  const { fps } = profile
  const joined: Label[] = []
  let leaving: Label | undefined
  for (const piece of part.pieces as readonly SegmentPiece[]) {
    const source = segments[piece.segment] as SegmentSource
    const overlap = segments[piece.segment - 1]?.tail ?? 0
    const picture = segmentPicture(graph, source, piece, profile)
    const { head, body, tail } = cutForTransitions(graph, picture, piece, { ...source, overlap }, fps)
    if (leaving && head) joined.push(mix(graph, leaving, head, source.segment.transition?.type, overlap, fps))
    if (body) joined.push(body)
    leaving = tail
  }
  // The layers above keep their times in the film, whatever part of it this is.
  const count = [`settb=1/${fps}`, `setpts=N+${part.from}`]
  return graph.filter(joined, [joined.length > 1 && `concat=n=${joined.length}:v=1:a=0`, ...count])
}
