// A text of a film as the page draws it.
import type { CSSProperties } from 'react'
import type { VariantTextClip } from '../../../common/records/variant'
import { textShadowCss } from '../../../common/text/effects'
import { layoutTextClip, type TextLayout } from '../../../common/text/layout'
import { DESIGN_HEIGHT, DESIGN_WIDTH, SIMULATED_BOLD_OFFSET_PX } from '../../../common/text/measures'
import type { Paint } from '../../../common/text/paint'
import { keywordHighlightStyle, keywordStyleCss } from '../../model/text/keyword-highlight'
import { resolveMeasureStyle, TEXT_WRAP_STYLE, textCss } from '../../model/text/text-css'

/** Makes letters thicker by a fixed width, where the browser's own bold is switched off. */
export function textStrokeShadow(on: boolean): string | undefined {
  const width = `${SIMULATED_BOLD_OFFSET_PX}px`
  if (!on) return undefined
  // Four copies without blur, moved right, left, down and up by the same width. With currentColor
  // they follow the colour of whichever letters they thicken.
  return `${width} 0 0 currentColor, -${width} 0 0 currentColor, 0 ${width} 0 currentColor, 0 -${width} 0 currentColor`
}

export interface TextSheet extends Pick<TextLayout, 'style' | 'lines' | 'bands'> {
  /** In design pixels. */
  width: number
  height: number
  letters: CSSProperties
  /**
   * Left out unless the layout has a paint for keywords and the clip has a highlight style.
   */
  keyword?: CSSProperties
}

/**
 * Shared by the whole text and its keywords. The explicit 'none' matters for keywords, as
 * text-shadow is inherited from the letters around them. A stroke is centred on the outline of a
 * letter, so painting the fill last covers its inner half: of 4px, 2px remain visible outside.
 */
const inkCss = ({ color, bold, shadow, strokeWidth, strokeColor }: Paint): CSSProperties => ({
  color,
  textShadow: textShadowCss(shadow, textStrokeShadow(bold)) ?? 'none',
  WebkitTextStroke: `${strokeWidth}px ${strokeColor}`,
  paintOrder: 'stroke fill',
})

export function textSheet(clip: VariantTextClip): TextSheet {
  const { style, paint, keyword, box, lines, bands } = layoutTextClip(clip)
  const highlight = keywordHighlightStyle(clip)
  // The order of the spreads decides who wins: pre replaces any white-space of the wrap style,
  // since the layout has already broken the lines, and the ink comes after the general text
  // styles. A box of 50 percent is half the design width.
  return {
    style,
    lines,
    bands,
    width: (box.widthPercent * DESIGN_WIDTH) / 100,
    height: (box.heightPercent * DESIGN_HEIGHT) / 100,
    letters: {
      ...TEXT_WRAP_STYLE,
      whiteSpace: 'pre',
      ...textCss(resolveMeasureStyle(style)),
      ...inkCss(paint),
      textDecoration: style.textDecoration,
      textAlign: style.textAlign,
      opacity: style.opacity,
    },
    ...(keyword &&
      highlight && {
        keyword: {
          ...keywordStyleCss(highlight),
          ...inkCss(keyword),
          // That of the whole text goes on under its keywords.
          textDecoration: clip.keywordPaint?.underline ? 'underline' : 'none',
        },
      }),
  }
}
