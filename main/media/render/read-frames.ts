// Reads a video picture by picture in the film's own rate, from any of its frames on.
import { mediaInput } from '../media-input'
import type { FilterGraph, Label } from './filter-graph'

/** Every open file keeps a decoder, and each of its threads some frames; more threads than these bring no speed. */
const DECODER_THREADS = '3'

export interface Footage {
  file: string
  /** Where in the file the first frame lies, in seconds. */
  start: number
  speed: number
}
/** In frames of the film, counted from where the footage starts; the last is not part of it. */
export interface FrameRange {
  from: number
  to: number
}

export interface ReadFrames {
  input: Label
  /** What makes frames of the film out of the file's own pictures, to be followed by others. */
  filters: string[]
}

/**
 * A frame shows what a player shows at its time: the picture that came last. So pauses between pictures keep their
 * length, and what is there before the first picture is filled with it. `last` is given for footage whose last picture
 * is held: the latest frame at which the file still has one. Other footage ends with its file.
 */
export function readFrames(
  graph: FilterGraph,
  { file, start, speed }: Footage,
  { from, to }: FrameRange,
  fps: number,
  last?: number,
): ReadFrames {
  // Files count time in steps of their own. Whole seconds are whole steps: every part of a film sees the same pictures.
  const seconds = Math.floor(Math.min(from, last ?? from) / fps)
  const before = from - seconds * fps
  // Told to seek accurately, FFmpeg would drop the picture that is on the screen at this moment.
  const place = ['-noaccurate_seek', '-ss', (start + seconds * speed).toFixed(6)]
  const input = graph.input(['-threads', DECODER_THREADS, ...place, ...mediaInput(file)])
  const rate = `fps=${fps}:start_time=0`
  // Passed on, the last picture is there for at least one frame, however short it is.
  const held = [`${rate}:eof_action=pass`, 'tpad=stop=-1:stop_mode=clone']
  return {
    input: `${input}:v:0`,
    filters: [
      ...(speed === 1 ? [] : ['settb=AVTB', `setpts=PTS/${speed}`]),
      ...(last === undefined ? [rate] : held),
      `trim=start_frame=${before}:end_frame=${before + to - from}`,
    ],
  }
}
