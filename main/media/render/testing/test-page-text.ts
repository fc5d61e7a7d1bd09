// For tests: a text as the pages' players draw it, as HTML for the installed browser.
import { splitSubtitleKeywordRuns } from '../../../../common/keyword-runs'
import { clamp, finiteOr } from '../../../../common/numbers'
import type { TextStyle } from '../../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../../common/records/variant'
import { renderedStrokeWidthPx } from '../../../../common/text-metrics'
import { resolveTextBackgroundBands, textShadowCss } from '../../../../common/text-paint'

/**
 * Drops only undefined, so a 0 stays while an optional rule vanishes and leaves the inherited
 * value in force.
 */
const css = (rules: Record<string, string | number | undefined>): string =>
  Object.entries(rules)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}:${value}`)
    .join(';')

/**
 * A text stroke is centred on the outline, so the fill is painted over its inner half. Width 0
 * gives no rules, and a keyword then inherits the stroke of the letters around it.
 */
const stroke = (width: number, color: string) =>
  width > 0 ? { '-webkit-text-stroke': `${width}px ${color}`, 'paint-order': 'stroke fill' } : {}

function content({ text, keywords, keywordPaint }: VariantTextClip, ratio: number, lineSpacing: number): string {
  // Without both the keywords and their paint, nothing is wrapped and the letters' own style
  // covers the whole text.
  if (!keywords || !keywordPaint) return text
  const style = css(keywordCss(keywordPaint, ratio, lineSpacing))
  return splitSubtitleKeywordRuns(text, keywords)
    .map((run) => (run.keyword ? `<span style="${style}">${run.text}</span>` : run.text))
    .join('')
}

/**
 * Only the font size is multiplied by the ratio here, because the line spacing arrives already
 * scaled. A line height in em is inherited as a fixed length, so a keyword with a size of its own
 * must state it again.
 */
const keywordCss = (paint: KeywordPaint, ratio: number, lineSpacing: number) => ({
  color: paint.color,
  'font-weight': paint.bold ? 600 : 400,
  'font-style': paint.italic ? 'italic' : 'normal',
  'text-decoration': paint.underline ? 'underline' : 'none',
  'font-family': paint.fontFamily,
  'font-size': paint.fontSize ? `${paint.fontSize * ratio}px` : undefined,
  'line-height': paint.fontSize ? `calc(1.2em + ${lineSpacing}px)` : undefined,
  'text-shadow': paint.shadow
    ? `${paint.shadow.cssColor} ${paint.shadow.offsetX}px ${paint.shadow.offsetY}px ${paint.shadow.blurRadius}px`
    : undefined,
  ...stroke(paint.strokeWidthPx, paint.strokeColor),
})

/**
 * One table serves both axes, as flex-start and flex-end follow whichever axis they are used on.
 */
const FLEX = {
  left: 'flex-start',
  top: 'flex-start',
  center: 'center',
  middle: 'center',
  right: 'flex-end',
  bottom: 'flex-end',
}
/**
 * Four copies in the text's own colour, each 0.4px off, thicken the letters, since synthetic
 * weights are switched off below.
 */
const BOLD = '0.4px 0 0 currentColor, -0.4px 0 0 currentColor, 0 0.4px 0 currentColor, 0 -0.4px 0 currentColor'

/** In a stage of 540x960 pixels. */
export function pageText(clip: VariantTextClip): string {
  const style: Partial<TextStyle> = clip.style
  const ratio = (style.scale ?? 100) / 100
  // The minimum applies before the scale: size 8 at scale 50 gives 12 * 0.5 = 6px. A size of 0
  // counts as missing and becomes 32.
  const fontSize = Math.max(12, style.fontSize || 32) * ratio
  const lineSpacing = Math.max(0, style.lineSpacing ?? 4) * ratio
  const strokeWidth = style.stroke === false ? 0 : renderedStrokeWidthPx(style.strokeWidth)
  const { textAlign = 'center', verticalAlign = 'middle' } = style
  // One percent of 540 pixels is 5.4 and of 960 is 9.6, so a box of 80 by 10 percent measures 432
  // by 96.
  const width = clip.box.widthPercent * 5.4
  const height = clip.box.heightPercent * 9.6
  // The position names the box's centre, hence the shift by half its size; the box also turns
  // about that point.
  const box = css({
    position: 'absolute',
    left: `${finiteOr(style.positionX, 50)}%`,
    top: `${finiteOr(style.positionY, 82)}%`,
    width: `${width}px`,
    height: `${height}px`,
    transform: `translate(-50%, -50%) rotate(${style.rotation ?? 0}deg)`,
    display: 'flex',
    'align-items': FLEX[verticalAlign],
    'justify-content': FLEX[textAlign],
  })
  // Being positioned, the letters paint after the plates that precede them; otherwise the absolute
  // plates would cover them.
  const letters = css({
    position: 'relative',
    'box-sizing': 'border-box',
    'max-width': '100%',
    padding: '6px 12px',
    color: style.color ?? '#fff',
    'font-family': style.fontFamily,
    'font-size': `${fontSize}px`,
    'font-weight': style.fontWeight ?? 400,
    'font-style': style.fontStyle ?? 'normal',
    'font-synthesis-weight': 'none',
    'text-decoration': style.textDecoration ?? 'none',
    'text-align': textAlign,
    'line-height': `calc(1.2em + ${lineSpacing}px)`,
    'letter-spacing': `${clamp(style.letterSpacing ?? 3, -20, 50) * ratio}px`,
    'white-space': 'pre-wrap',
    'overflow-wrap': 'anywhere',
    opacity: style.opacity ?? 1,
    'text-shadow': textShadowCss(style, {
      strokeEnabled: strokeWidth > 0,
      boldShadow: (style.fontWeight ?? 400) >= 600 ? BOLD : undefined,
    }),
    ...stroke(strokeWidth, style.strokeColor ?? '#000'),
  })
  // The advance must equal the letters' line height, or the bands drift from their lines: size 32
  // with spacing 4 gives 38.4 + 4 = 42.4px.
  const bands = resolveTextBackgroundBands(style, clip.box, {
    widthsPx: clip.lineWidths ?? [],
    lineAdvancePx: fontSize * 1.2 + lineSpacing,
    align: textAlign,
    verticalAlign,
  })
  const plates = (bands ?? []).map((band) => {
    // Bands are measured in fractions of the box, so 0.25 becomes 25%, which the browser resolves
    // against the positioned box around them.
    const percent = Object.fromEntries(
      (['left', 'top', 'width', 'height'] as const).map((side) => [side, `${band[side] * 100}%`]),
    )
    const [top, bottom] = [`${band.radiusTop}px`, `${band.radiusBottom}px`]
    const look = { background: band.color, opacity: band.opacity, 'border-radius': `${top} ${top} ${bottom} ${bottom}` }
    return `<i style="${css({ position: 'absolute', ...percent, ...look })}"></i>`
  })
  return `<div style="${box}">${plates.join('')}<div style="${letters}">${content(clip, ratio, lineSpacing)}</div></div>`
}
