// The main picture: every segment cut to its frames, then joined directly or by transitions.
import { transitionFfmpegName } from '../../../common/transitions'
import { isDefaultVideoTransform, normalizeVideoTransform } from '../../../common/video-look'
import { mediaInput } from '../media-input'
import { adjustFilters } from './adjust-filters'
import { type FilterGraph, type Label, retime, seeThrough } from './filter-graph'
import type { RenderProfile } from './profiles'
import type { SegmentSource } from './sources'

/** Every segment keeps a decoder, and each of its threads some frames; more threads than these bring no speed. */
const DECODER_THREADS = '3'
const shortSeconds = (value: number) => String(Number(value.toFixed(4)))

/** Answers the inputs' numbers, which the sound needs too. */
export const addSegmentInputs = (graph: FilterGraph, segments: readonly SegmentSource[]): number[] =>
  segments.map(({ file, read }) => {
    const range = ['-ss', shortSeconds(read.seekStart), '-t', shortSeconds(read.readable)]
    return graph.input(['-threads', DECODER_THREADS, ...range, ...mediaInput(file)])
  })

interface Placement {
  filters: string[]
  left: string
  top: string
}

/** Fitted into the frame, then zoomed and moved. Of a picture of known size only the part that will be seen is scaled. */
function place({ segment, width, height }: SegmentSource, frame: RenderProfile): Placement {
  const { scale, x, y, rotation } = normalizeVideoTransform(segment.videoTransform)
  const zoom = scale / 100
  const shift = { x: (x / 100) * frame.width, y: (y / 100) * frame.height }
  if (zoom <= 1 || rotation !== 0 || !width || !height) {
    const size = [frame.width, frame.height].map((length) => Math.round(length * zoom)).join(':')
    return {
      filters: [`scale=${size}:force_original_aspect_ratio=decrease`, 'setsar=1'],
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
      `scale=${across.scaled}:${down.scaled}`,
      'setsar=1',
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

function segmentPicture(graph: FilterGraph, input: number, source: SegmentSource, profile: RenderProfile): Label {
  const { width, height, fps } = profile
  const { segment, speed, aligned, toneMapping = 'format=yuv420p' } = source
  const placement = place(source, profile)
  const picture = [
    retime(speed),
    `fps=${fps}`,
    ...placement.filters,
    toneMapping,
    // Before the picture gets its surroundings, which stay black as in the preview.
    ...adjustFilters(segment.videoAdjust),
  ]
  // The last frame is held where the source runs short, and while the next segment's transition lies over it.
  const frames = Math.round(aligned.videoLength * fps)
  const length = ['tpad=stop=-1:stop_mode=clone', `trim=end_frame=${frames}`, 'settb=AVTB']
  if (isDefaultVideoTransform(segment.videoTransform)) {
    const surroundings = `pad=${width}:${height}:(ow-iw)/2:(oh-ih)/2:color=black`
    return graph.filter(`${input}:v:0`, [...picture, surroundings, ...length])
  }
  const { opacity, rotation } = normalizeVideoTransform(segment.videoTransform)
  const placed = graph.filter(`${input}:v:0`, [...picture, ...seeThrough(opacity / 100, rotation)])
  const canvas = graph.filter([], [`color=c=black:s=${width}x${height}:r=${fps}`, 'format=yuv420p'])
  const onCanvas = `overlay=x='${placement.left}':y='${placement.top}':shortest=1`
  return graph.filter([canvas, placed], [onCanvas, 'setsar=1', ...length])
}

interface Pieces {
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
  { overlap, shown, tail }: { overlap: number; shown: number; tail: number },
  fps: number,
): Pieces {
  const cuts = { head: [0, overlap], body: [overlap, shown], tail: [shown, shown + tail] } as const
  const wanted = Object.entries(cuts).filter(([, [from, to]]) => to > from)
  const [only, ...others] = wanted
  if (only && !others.length) return { [only[0]]: picture }
  const copies = graph.split(picture, wanted.length)
  return Object.fromEntries(
    wanted.map(([piece, [from, to]], copy) => {
      // New times make FFmpeg forget the frame rate, which transitions insist on.
      const range = [`trim=start_frame=${from}:end_frame=${to}`, 'setpts=PTS-STARTPTS', `fps=${fps}`]
      return [piece, graph.filter(copies[copy] as Label, range)]
    }),
  )
}

/** Segment by segment: one that a transition leads into begins while the picture before it is still there. */
export function addSegments(
  graph: FilterGraph,
  inputs: readonly number[],
  segments: readonly SegmentSource[],
  profile: RenderProfile,
): Label {
  const frames = (seconds: number) => Math.round(seconds * profile.fps)
  const parts: Label[] = []
  let leaving: Label | undefined
  let overlap = 0
  for (const [index, source] of segments.entries()) {
    const { tail, videoLength } = source.aligned
    const picture = segmentPicture(graph, inputs[index] as number, source, profile)
    const lengths = { overlap, shown: frames(videoLength - tail), tail: frames(tail) }
    const pieces = cutForTransitions(graph, picture, lengths, profile.fps)
    if (leaving && pieces.head) {
      const transition = transitionFfmpegName(source.segment.transition?.type)
      const mix = `xfade=transition=${transition}:duration=${(overlap / profile.fps).toFixed(6)}:offset=0`
      parts.push(graph.filter([leaving, pieces.head], [mix, 'format=yuv420p']))
    }
    if (pieces.body) parts.push(pieces.body)
    leaving = pieces.tail
    overlap = frames(tail)
  }
  return parts.length === 1 ? (parts[0] as Label) : graph.filter(parts, [`concat=n=${parts.length}:v=1:a=0`])
}
