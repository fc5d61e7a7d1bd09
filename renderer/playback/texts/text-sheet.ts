// Where a text lies in the design frame, where it breaks and how its pieces look: the same as in the film.
import type { CSSProperties } from 'react'
import { type SubtitleRun, sliceSubtitleKeywordLines, splitSubtitleKeywordRuns } from '../../../common/keyword-runs'
import { hasKeywords } from '../../../common/letter-paint'
import { clamp, finiteOr } from '../../../common/numbers'
import type { VariantTextClip } from '../../../common/records/variant'
import { layoutEasyMixSubtitle, resolveTrustedSubtitleLines } from '../../../common/text-layout'
import {
  DESIGN_HEIGHT,
  DESIGN_WIDTH,
  longestSubtitleLineWidth,
  renderedStrokeWidthPx,
  SIMULATED_BOLD_OFFSET_PX,
} from '../../../common/text-metrics'
import {
  resolveTextBackgroundBands,
  type TextBackgroundBand,
  type TextBox,
  textShadowCss,
} from '../../../common/text-paint'
import { keywordHighlightStyle, keywordPaintFamily } from '../../model/text/keyword-highlight'
import { keywordStyleCss } from '../../model/text/keyword-paint'
import { textBoxSize } from '../../model/text/text-box'
import {
  type AnyTextStyle,
  resolveMeasureStyle,
  TEXT_WRAP_STYLE,
  textCss,
  textScaleOf,
} from '../../model/text/text-css'

const BOLD_WEIGHT = 600

/** Makes letters thicker by a fixed width, where the browser's own bold is switched off. */
export function textStrokeShadow(on: boolean): string | undefined {
  const width = `${SIMULATED_BOLD_OFFSET_PX}px`
  if (!on) return undefined
  return `${width} 0 0 currentColor, -${width} 0 0 currentColor, 0 ${width} 0 currentColor, 0 -${width} 0 currentColor`
}

/** What a film can show: nobody can place a text or a sticker beyond its edges. */
export const clampPosition = (percent: unknown, fallback: number): number => clamp(finiteOr(percent, fallback), 0, 100)

export interface TextSheet {
  /** In design pixels. */
  width: number
  height: number
  /** Of the middle, in percent of the frame. */
  x: number
  y: number
  /** Of each line; one that the browser breaks by itself is a single one. */
  lines: SubtitleRun[][]
  bands: TextBackgroundBand[]
  letters: CSSProperties
  keyword?: CSSProperties
}

function textLook(style: AnyTextStyle, fontSize: number, breaksItself: boolean): CSSProperties {
  const strokeWidth = style.stroke === false ? 0 : renderedStrokeWidthPx(style.strokeWidth)
  const boldShadow = textStrokeShadow(finiteOr(style.fontWeight, 400) >= BOLD_WEIGHT)
  return {
    ...TEXT_WRAP_STYLE,
    ...(breaksItself ? { maxWidth: '100%' } : { whiteSpace: 'pre' }),
    ...textCss({ ...resolveMeasureStyle(style), fontSize }),
    color: style.color ?? '#fff',
    textDecoration: style.textDecoration ?? 'none',
    textAlign: style.textAlign ?? 'center',
    opacity: finiteOr(style.opacity, 1),
    textShadow: textShadowCss(style, { strokeEnabled: strokeWidth > 0, boldShadow }),
    ...(strokeWidth > 0 && {
      WebkitTextStroke: `${strokeWidth}px ${style.strokeColor ?? '#000'}`,
      paintOrder: 'stroke fill',
    }),
  }
}

function keywordLook(clip: VariantTextClip, ratio: number, lineSpacing: number): CSSProperties | undefined {
  if (!hasKeywords(clip)) return undefined
  const { keywordPaint: paint, style } = clip
  const strokeEnabled = style.stroke !== false && renderedStrokeWidthPx(style.strokeWidth) > 0
  const css = keywordStyleCss({ ...paint, fontSize: paint.fontSize * ratio }, keywordPaintFamily(paint), lineSpacing)
  // The text's own thickness would be taken over with its shadow.
  const shadow = css.textShadow ?? textShadowCss(style, { strokeEnabled })
  const textShadow = [shadow, textStrokeShadow(paint.bold)].filter(Boolean).join(', ') || 'none'
  return { ...css, textShadow, ...(!(paint.strokeWidthPx > 0) && { WebkitTextStroke: '0' }) }
}

function runsOf(clip: VariantTextClip, text: string, lines: readonly string[] | undefined): SubtitleRun[][] {
  const keywords = hasKeywords(clip) ? clip.keywords : undefined
  if (!lines) return [splitSubtitleKeywordRuns(text, keywords ?? [])]
  const highlighted = keywords ? sliceSubtitleKeywordLines(clip.text, keywords, lines) : []
  if (highlighted.length === lines.length) return highlighted
  return lines.map((line) => [{ text: line, keyword: false }])
}

export function textSheet(clip: VariantTextClip): TextSheet {
  const { text } = clip
  const style: AnyTextStyle = clip.style
  const ratio = textScaleOf(style)
  const measure = resolveMeasureStyle(style)
  const { lineSpacing, letterSpacing } = measure
  const easy = style.easyMixSubtitle
    ? layoutEasyMixSubtitle({
        ...{ text, lineSpacing, letterSpacing, fontSize: measure.fontSize },
        strokeWidthPx: style.stroke === false ? 0 : renderedStrokeWidthPx(style.strokeWidth),
      })
    : undefined
  const measured = clip.box?.widthPercent > 0 ? clip.box : undefined
  const estimate = (): TextBox => {
    const size = textBoxSize(text, style, keywordHighlightStyle(clip.keywords, clip.keywordPaint, ratio, lineSpacing))
    return { widthPercent: size.width, heightPercent: size.height }
  }
  const box =
    measured ?? (easy ? { widthPercent: easy.boxWidthPercent, heightPercent: easy.boxHeightPercent } : estimate())
  const lines =
    resolveTrustedSubtitleLines(clip.lines, Boolean(measured), text) ??
    (easy && !measured ? easy.text.split('\n') : undefined)
  const fontSize = easy?.fontSize ?? measure.fontSize
  const widthOf = (line: string) =>
    Math.max(0, longestSubtitleLineWidth(line, fontSize, letterSpacing) - Math.max(0, letterSpacing))
  const bands = resolveTextBackgroundBands(style, box, {
    widthsPx: clip.lineWidths ?? (lines ?? text.split(/\r?\n/)).map(widthOf),
    lineAdvancePx: fontSize * 1.2 + lineSpacing,
    align: style.textAlign ?? 'center',
    verticalAlign: style.verticalAlign ?? 'middle',
  })
  return {
    width: (box.widthPercent * DESIGN_WIDTH) / 100,
    height: (box.heightPercent * DESIGN_HEIGHT) / 100,
    x: clampPosition(style.positionX, 50),
    y: clampPosition(style.positionY, 82),
    lines: runsOf(clip, text, lines),
    bands: bands ?? [],
    letters: textLook(style, fontSize, !lines),
    keyword: keywordLook(clip, ratio, lineSpacing),
  }
}
