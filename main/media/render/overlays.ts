// Layers over the main picture: picture-in-picture videos, then stickers.
import { clamp } from '../../../common/numbers'
import { speedOf } from '../../../common/segment-timeline'
import { TIME_NOISE } from '../../../common/span'
import { normalizeCompositeVideoTransform } from '../../../common/video-look'
import { evenDim } from '../fit/video-plan'
import { mediaInput } from '../media-input'
import { adjustFilters } from './adjust-filters'
import { scale } from './colours'
import {
  during,
  enableDuring,
  type FilterGraph,
  type FrameWindow,
  frameWindow,
  isSeen,
  type Label,
  seeThrough,
} from './filter-graph'
import { toFilm } from './picture-look'
import { type FrameRange, readFrames } from './read-frames'
import type { PictureSource, StickerSource } from './sources'
import type { Stage } from './stage'
import type { EmojiLayer } from './texts/emoji-layers'

interface Layer {
  filters: string[]
  /** Of the layer's middle, in pixels of the film. */
  centreX: number
  centreY: number
}

/**
 * Puts one layer over `below` and returns the label of the result, so that calls can be chained.
 * The overlay works out `w/2` and `h/2` from the layer as it arrives, after scaling and rotation,
 * so the centre stays in place whatever size the filters leave.
 */
function lay(
  graph: FilterGraph,
  below: Label,
  from: Label,
  layer: Layer,
  window: FrameWindow,
  atEnd: 'pass' | 'repeat',
) {
  const picture = graph.filter(from, layer.filters)
  const place = `x=${Math.round(layer.centreX)}-w/2:y=${Math.round(layer.centreY)}-h/2`
  return graph.filter([below, picture], [`overlay=${place}:eof_action=${atEnd}:${enableDuring(window)}`])
}

/**
 * Rounds up, so no frame comes before its window: at 30 fps a start of 1.01 s gives 30.3, hence
 * frame 31.
 */
const firstFrame = ({ from }: FrameWindow, fps: number) => Math.ceil(from * fps)

/**
 * Adds a clip to one part of the film. A clip with no frame in this part returns `below` untouched
 * and opens no input.
 */
export function addPicture(
  graph: FilterGraph,
  below: Label,
  source: PictureSource,
  part: FrameRange,
  stage: Stage,
): Label {
  const { file, clip, shape } = source
  const { fps, height } = stage.profile
  const window = frameWindow(clip.timelineStart, clip.timelineDuration, stage.duration, fps)
  if (!window || !isSeen(window, part, fps)) return below
  const first = firstFrame(window, fps)
  // Frames of the film that both the clip and this part cover. With a window from 2 to 6 s at 30
  // fps and a part from 135 to 270, `first` is 60 and these are 135 and 180. The footage is then
  // read from 75 to 120, counted from the clip's start, and `setpts=N+135` puts it back at its
  // place in the film.
  const [from, to] = [Math.max(first, part.from), Math.min(Math.ceil(window.to * fps), part.to)]
  const { scale: percent, x, y, opacity, rotation } = normalizeCompositeVideoTransform(clip.videoTransform)
  const width = Math.max(2, Math.round((stage.contentWidth * percent) / 100))
  const footage = { file, start: Math.max(0, clip.sourceStart || 0), speed: speedOf(clip.speed) }
  const read = readFrames(graph, footage, { from: from - first, to: to - first }, fps)
  const layer = {
    filters: [
      ...read.filters,
      `setpts=N+${from}`,
      ...toFilm(`${width}:${shape ? evenDim(width / shape) : -2}`, source),
      ...adjustFilters(clip.videoAdjust),
      ...seeThrough(opacity / 100, rotation),
    ],
    centreX: stage.leftOffset + stage.contentWidth * (0.5 + x / 100),
    centreY: height * (0.5 + y / 100),
  }
  // Footage that ends before its clip uncovers the picture below instead of freezing.
  return lay(graph, below, read.input, layer, window, 'pass')
}

/** A moving sticker begins with its clip and goes on in the next part of the film where it was in this one. */
function readSticker(
  graph: FilterGraph,
  { file, loopSeconds }: StickerSource,
  window: FrameWindow,
  part: FrameRange,
  fps: number,
): { input: Label; times: string[] } {
  // Without a loop length the file is read once, and `repeat` in the overlay holds its last
  // picture.
  if (!loopSeconds) return { input: `${graph.input(mediaInput(file))}:v`, times: [] }
  const first = firstFrame(window, fps)
  // With a loop of 2 s, a clip from frame 30 and a part from frame 135 at 30 fps, 3.5 s have
  // passed, 1.5 s of them in the current round. So the loop is laid from 3 s on, and at 4.5 s
  // shows what is 1.5 s into it.
  const from = Math.max(first, part.from)
  // Just before the frame, where rounding can't make it late.
  const begins = from / fps - (((from - first) / fps) % loopSeconds) - TIME_NOISE
  // The input repeats without end; it is the trim that ends this stream.
  return {
    input: `${graph.input(['-stream_loop', '-1', ...mediaInput(file)])}:v`,
    // A picture that comes when the clip is over would hide the sticker a little before.
    times: ['settb=AVTB', `setpts=PTS+${begins.toFixed(6)}/TB`, `trim=end=${window.to.toFixed(6)}`],
  }
}

export function addSticker(
  graph: FilterGraph,
  below: Label,
  source: StickerSource,
  part: FrameRange,
  stage: Stage,
): Label {
  const { clip } = source
  const { fps, height } = stage.profile
  const window = frameWindow(clip.timelineStart, clip.timelineDuration, stage.duration, fps)
  if (!window || !isSeen(window, part, fps)) return below
  const { widthPercent = 30, opacity = 1, positionX = 50, positionY = 50, rotation = 0 } = clip.style ?? {}
  const width = Math.max(2, Math.round((stage.contentWidth * clamp(widthPercent, 1, 200)) / 100))
  const { input, times } = readSticker(graph, source, window, part, fps)
  const turned = seeThrough(clamp(opacity, 0, 1), clamp(rotation, -360, 360))
  // Positions count from the left and top edges, 50 being the middle, whereas those of
  // `addPicture` are offsets from the middle. Opacity goes to 1 here, to 100 there.
  const layer = {
    filters: [...times, scale(`${width}:-1`), 'format=rgba', ...turned],
    centreX: stage.leftOffset + (stage.contentWidth * clamp(positionX, 0, 100)) / 100,
    centreY: (height * clamp(positionY, 0, 100)) / 100,
  }
  return lay(graph, below, input, layer, window, 'repeat')
}

/**
 * One stream of pictures serves all occurrences of an emoji.
 */
export function addEmoji(graph: FilterGraph, below: Label, layer: EmojiLayer): Label {
  const { list, width, height, rotation, opacity, occurrences, changes } = layer
  const input = graph.input(['-threads', '1', '-f', 'concat', '-i', list])
  // Only the term of the current picture isn't zero, so picture N gets the time `changes[N]`.
  // Changes at 0 and 1.5 s give picture 1 the time 1.5 s.
  const starts = changes.map((seconds, picture) => `${seconds.toFixed(6)}*eq(N,${picture})`)
  const size = [width, height].map((length) => Math.max(1, Math.round(length))).join(':')
  const picture = graph.filter(`${input}:v`, [
    'settb=AVTB',
    `setpts='(${starts.join('+')})/TB'`,
    scale(size),
    'format=rgba',
    ...seeThrough(opacity, rotation),
  ])
  // A sum in which each centre counts during its own window. Windows of one layer must not
  // overlap, or their centres would be added up.
  const along = (axis: 'x' | 'y') =>
    occurrences.map(({ centre, window }) => `${Math.round(centre[axis])}*${during(window)}`).join('+')
  const windows = occurrences.map(({ window }) => during(window)).join('+')
  const place = `x='${along('x')}-w/2':y='${along('y')}-h/2'`
  return graph.filter([below, picture], [`overlay=${place}:eof_action=repeat:enable='${windows}'`])
}
