// Films have the colours of HD video throughout. What a file's numbers mean is decided as the page's browser decides it,
// or the film would look other than its preview.
import { clamp } from '../../../common/numbers'
import type { MediaProbe } from '../probe'

export type Colours = 'bt601' | 'bt709' | 'bt2020'
const HD_LINES = 720

/** Browsers believe what a file says of its colours only when it says all of it; otherwise its height tells. */
export function coloursOf({ colorSpace, colorPrimaries, colorTransfer, height }: MediaProbe): Colours {
  const isSaid = (tag: string) => tag !== '' && !/^(?:unknown|reserved)/.test(tag)
  if (![colorSpace, colorPrimaries, colorTransfer].every(isSaid)) return height < HD_LINES ? 'bt601' : 'bt709'
  if (colorSpace.startsWith('bt2020')) return 'bt2020'
  return colorSpace === 'bt709' ? 'bt709' : 'bt601'
}

/** Begins a graph. Without it FFmpeg gives what comes back from RGB, such as stickers, the colours of old television. */
export const GRAPH_COLOURS = 'sws_flags=bicubic:out_color_matrix=bt709;'

/** Says that a picture has the film's colours, for the filters behind it and for players. */
export const FILM_COLOURS = 'setparams=colorspace=bt709:color_primaries=bt709:color_trc=bt709'

/** Around a filter that draws texts: it mixes their colours as old television did, or as the picture says it has them. */
export const drawingTexts = (filter: string): string[] => ['setparams=colorspace=smpte170m', filter, FILM_COLOURS]

/** For a text: what to ask for, so that this colour is seen in the film. */
export function colourToDraw(hex: string): string {
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))
  const light = 0.2126 * red + 0.7152 * green + 0.0722 * blue
  const drawnRed = light + (0.701 * (red - light)) / 0.7874
  const drawnBlue = light + (0.886 * (blue - light)) / 0.9278
  const drawnGreen = (light - 0.299 * drawnRed - 0.114 * drawnBlue) / 0.587
  return [drawnRed, drawnGreen, drawnBlue]
    .map((value) =>
      Math.round(clamp(value, 0, 255))
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')
}

const SAME_COLOURS = 'flags=bicubic'
export const scale = (size: string): string => `scale=${size}:${SAME_COLOURS}`

/** Both are named also where they are equal: FFmpeg 7 otherwise takes a file that says nothing for old television. */
export const scaleToFilm = (size: string, colours: Colours): string =>
  `${scale(size)}:in_color_matrix=${colours}:out_color_matrix=bt709`

/** Still pictures have the other colours. */
export const scaleToStill = (size: string): string =>
  `scale=${size}:flags=lanczos:in_color_matrix=bt709:out_color_matrix=bt601`
