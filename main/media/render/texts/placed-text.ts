// A text where it stands in the film. Lengths are pixels of the film.
import type { EmojiPicture } from '../../../../common/records/variant'
import type { TextBackgroundBand } from '../../../../common/text/effects'
import type { Paint } from '../../../../common/text/paint'
import type { FilmFont } from './film-font'

export interface PaintedRun {
  text: string
  paint: Paint
  font: FilmFont
  /** Stands for the whole run, whose letters are not drawn. */
  emoji?: EmojiPicture
}
export interface PlacedLine {
  runs: PaintedRun[]
  baseline: number
}
export interface PlacedText {
  /** Film pixels for each design pixel, in which paints are given. */
  scale: number
  letterSpacing: number
  opacity: number
  /** Clockwise, about the middle of the box. */
  rotation: number
  centre: { x: number; y: number }
  align: 'left' | 'center' | 'right'
  /** Where lines start, have their middle or end, as they are aligned. */
  anchorX: number
  lines: PlacedLine[]
  bands: (TextBackgroundBand & { left: number; top: number; width: number; height: number })[]
}
