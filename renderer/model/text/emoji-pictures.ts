// Films have no fonts in colour: emoji go to them as the pictures that this page draws.
import type { EmojiPicture, TextShadowLayer, VariantTextClip } from '../../../common/records/variant'
import { splitSubtitleGraphemes, splitSubtitleKeywordRuns } from '../../../common/text/keywords'
import { SIMULATED_BOLD_OFFSET_PX } from '../../../common/text/measures'
import { type Paint, textPaints } from '../../../common/text/paint'
import { findFont } from '../../ui/theme/font-catalog'
import { Measures } from './measures'
import { FILM_LANGUAGE } from './text-css'

/** Films of the usual size have two pixels for each of the design frame. */
const PIXELS = 2
const MAYBE_EMOJI = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\u20e3/u

interface Brush {
  canvas: HTMLCanvasElement
  context: CanvasRenderingContext2D
}

function prepareBrush(width: number, height: number, { fontFamily, fontSize, italic, color }: Paint): Brush {
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(width * PIXELS)
  canvas.height = Math.ceil(height * PIXELS)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The page can not draw pictures')
  // Before the font, which is looked up for it.
  Object.assign(context, { lang: FILM_LANGUAGE })
  context.scale(PIXELS, PIXELS)
  context.font = `${italic ? 'italic ' : ''}${fontSize}px ${findFont(fontFamily).cssFamily}`
  context.fillStyle = color
  return { canvas, context }
}

/** Letters take on any colour, emoji of a colour font keep theirs. */
function hasOwnColors(text: string, paint: Paint): boolean {
  const [black, white] = ['#000000', '#ffffff'].map((color) => {
    const size = 2 * paint.fontSize
    const { canvas, context } = prepareBrush(size, size, { ...paint, color })
    context.fillText(text, 0, 1.5 * paint.fontSize)
    return canvas.toDataURL()
  })
  return black === white
}

/** Shadows are drawn by letters far outside the picture, whose own lengths are counted in its pixels. */
function castShadow({ canvas, context }: Brush, text: string, x: number, y: number, shadow: TextShadowLayer): void {
  context.save()
  context.shadowColor = shadow.cssColor
  context.shadowBlur = shadow.blurRadius * PIXELS
  context.shadowOffsetX = shadow.offsetX * PIXELS + 2 * canvas.width
  context.shadowOffsetY = shadow.offsetY * PIXELS
  context.fillText(text, x - (2 * canvas.width) / PIXELS, y)
  context.restore()
}

const boldEdges = (color: string): TextShadowLayer[] =>
  [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ].map(([x = 0, y = 0]) => ({
    color,
    cssColor: color,
    opacity: 1,
    blurRadius: 0,
    offsetX: x * SIMULATED_BOLD_OFFSET_PX,
    offsetY: y * SIMULATED_BOLD_OFFSET_PX,
  }))

type Drawing = Omit<EmojiPicture, 'keyword'>

/** Nothing for what the page draws as a letter. */
function draw(text: string, paint: Paint): Drawing | undefined {
  if (!hasOwnColors(text, paint)) return
  const shadows = [...(paint.shadow ? [paint.shadow] : []), ...(paint.bold ? boldEdges(paint.color) : [])]
  const reach = ({ offsetX, offsetY, blurRadius }: TextShadowLayer) =>
    blurRadius * 1.5 + Math.max(Math.abs(offsetX), Math.abs(offsetY))
  const margin = Math.ceil(paint.fontSize * 0.3 + Math.max(0, ...shadows.map(reach)))
  const advance = prepareBrush(1, 1, paint).context.measureText(text).width
  const [width, height] = [Math.ceil(advance) + 2 * margin, Math.ceil(1.5 * paint.fontSize) + 2 * margin]
  const brush = prepareBrush(width, height, paint)
  const baseline = margin + Math.ceil(1.1 * paint.fontSize)
  for (const shadow of shadows) castShadow(brush, text, margin, baseline, shadow)
  brush.context.fillText(text, margin, baseline)
  const parts = (length: number) => length / paint.fontSize
  return {
    text,
    url: brush.canvas.toDataURL('image/png'),
    advance: parts(advance),
    left: -parts(margin),
    top: -parts(baseline),
    width: parts(width),
    height: parts(height),
  }
}

const drawings = new Measures<{ drawing?: Drawing }>()

function drawOnce(text: string, paint: Paint): Drawing | undefined {
  const key = JSON.stringify([text, paint])
  return (drawings.get(key) ?? drawings.keep(key, { drawing: draw(text, paint) })).drawing
}

/** The text with a picture of each emoji that the page draws in colour. */
export function withEmojiPictures(clip: VariantTextClip): VariantTextClip {
  if (typeof document === 'undefined' || !MAYBE_EMOJI.test(clip.text)) return clip
  const { paint, keyword: highlighted = paint } = textPaints(clip)
  const emoji = splitSubtitleKeywordRuns(clip.text, clip.keywords ?? []).flatMap(({ text, keyword }) =>
    [...new Set(splitSubtitleGraphemes(text))].flatMap((grapheme) => {
      const drawing = MAYBE_EMOJI.test(grapheme) && drawOnce(grapheme, keyword ? highlighted : paint)
      return drawing ? [{ ...drawing, keyword }] : []
    }),
  )
  return emoji.length ? { ...clip, emoji } : clip
}
