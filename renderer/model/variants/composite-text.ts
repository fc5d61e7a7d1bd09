// Texts and stickers of the composite group: scaled and turned as a whole with the video below them, as the editor shows them.
import type { StickerStyle, TextStyle, VideoTransform } from '../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../common/records/variant'
import { DESIGN_HEIGHT, DESIGN_WIDTH, TEXT_BOX_PADDING_X } from '../../../common/text/measures'
import { type FullTextStyle, resolveTextStyle, TEXT_RANGES } from '../../../common/text/style'
import { normalizeRotationDegrees } from '../../../common/video-look'
import { textBoxSize } from '../text/text-box'
import { layoutText } from './text-layout'

type Placed = Pick<TextStyle & StickerStyle, 'positionX' | 'positionY' | 'rotation' | 'opacity'>

/** The frame is higher than wide: percent of its sides can't be turned, pixels can. */
export function placeOnVideo({ positionX, positionY, rotation, opacity }: Placed, video: VideoTransform): Placed {
  const angle = (video.rotation * Math.PI) / 180
  const across = ((positionX - 50) * DESIGN_WIDTH * video.scale) / 100
  const down = ((positionY - 50) * DESIGN_HEIGHT * video.scale) / 100
  return {
    positionX: 50 + video.x + (across * Math.cos(angle) - down * Math.sin(angle)) / DESIGN_WIDTH,
    positionY: 50 + video.y + (across * Math.sin(angle) + down * Math.cos(angle)) / DESIGN_HEIGHT,
    rotation: normalizeRotationDegrees(rotation + video.rotation),
    opacity: (opacity * video.opacity) / 100,
  }
}

/** The font can't go below its smallest size: what is missing then comes from the text's own scale. */
function splitFactor({ fontSize }: FullTextStyle, factor: number): { font: number; scale: number } {
  const font = Math.max(TEXT_RANGES.fontSize[0], fontSize * factor) / fontSize
  return { font, scale: factor / font }
}

function scaledStyle(style: FullTextStyle, factor: number): TextStyle {
  const { font, scale } = splitFactor(style, factor)
  return {
    ...style,
    fontSize: style.fontSize * font,
    scale: style.scale * scale,
    letterSpacing: style.letterSpacing * font,
    lineSpacing: style.lineSpacing * font,
    strokeWidth: style.strokeWidth * factor,
    backgroundRadius: style.backgroundRadius * factor,
    shadowBlur: style.shadowBlur * factor,
    shadowDistance: style.shadowDistance * factor,
  }
}

const scaledPaint = (paint: KeywordPaint, style: FullTextStyle, factor: number): KeywordPaint => ({
  ...paint,
  fontSize: paint.fontSize * splitFactor(style, factor).font,
  strokeWidthPx: paint.strokeWidthPx * factor,
})

/** Breaks into the same lines as the text does at its own size. */
export function layoutOnVideo(
  text: string,
  given: Partial<TextStyle> | undefined,
  video: VideoTransform,
  paint: KeywordPaint | undefined,
): VariantTextClip {
  const style = resolveTextStyle(given)
  const factor = video.scale / 100
  const own = textBoxSize(text, { ...style, background: false })
  const padding = (200 * TEXT_BOX_PADDING_X) / DESIGN_WIDTH
  const scaled: TextStyle = {
    ...scaledStyle(style, factor),
    ...placeOnVideo(style, video),
    boxAuto: false,
    boxWidth: (own.width - padding) * factor + padding,
    boxHeight: own.height * factor,
    boxScaleX: undefined,
    boxScaleY: undefined,
  }
  return layoutText(text, scaled, paint && scaledPaint(paint, style, factor))
}
