// What it takes to show a file's picture as players show it: the right colours, and pixels as wide as they are high.
import { hdrToSdrFilters, isHdrColorTags } from '../hdr'
import type { MediaProbe } from '../probe'
import { type Colours, coloursOf, FILM_COLOURS, scale, scaleToFilm } from './colours'

export interface PictureLook {
  colours: Colours
  /** Scales an HDR picture and brings it to SDR; absent for others. */
  toneMapping?: (scaling: string) => string
  /** Width by height, as shown; absent where the pixels are square. */
  shape?: number
}

export const lookOf = (file: MediaProbe): PictureLook => ({
  colours: coloursOf(file),
  toneMapping: isHdrColorTags(file) ? (scaling) => hdrToSdrFilters(file, scaling) : undefined,
  shape: file.hasSquarePixels ? undefined : file.width / file.height,
})

/** Brings a picture to a size in pixels of the film, and to the film's colours. */
export const toFilm = (size: string, { colours, toneMapping }: PictureLook): string[] => [
  toneMapping ? toneMapping(scale(size)) : scaleToFilm(size, colours),
  'setsar=1',
  FILM_COLOURS,
]

/** The largest size within a frame. */
export function fitInto(width: number, height: number, { shape }: PictureLook): string {
  const [frameWidth, frameHeight] = [Math.round(width), Math.round(height)]
  if (!shape) return `${frameWidth}:${frameHeight}:force_original_aspect_ratio=decrease`
  const fitted = Math.min(frameWidth, frameHeight * shape)
  return `${Math.round(fitted)}:${Math.round(fitted / shape)}`
}
