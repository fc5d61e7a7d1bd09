// Writes placed texts as an ASS script, which FFmpeg's subtitle renderer draws onto the film.

import { textShadowBlurSigma } from '../../../../common/text/effects'
import { SIMULATED_BOLD_OFFSET_PX } from '../../../../common/text/measures'
import type { Underline } from '../../../../common/text/paint'
import type { FrameWindow } from '../filter-graph'
import type { PaintedRun, PlacedLine, PlacedText } from './placed-text'
import {
  clock,
  DRAWING_SCALE,
  escapeText,
  hide,
  paintTags,
  parseColor,
  polygon,
  px,
  roundedBox,
  turn,
} from './script-syntax'

export interface TimedText {
  text: PlacedText
  window: FrameWindow
}

const STYLE_FIELDS =
  'Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, OutlineColour, BackColour, Bold, Italic, Underline, StrikeOut, ScaleX, ScaleY, Spacing, Angle, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV, Encoding'
/** The bar style draws a box along the letters instead of the letters' outline. */
const BORDER_STYLE = { Text: 1, Bar: 3 }
type StyleName = keyof typeof BORDER_STYLE

/** `font` is one that is used anyway; the renderer would look for any other on the whole system. */
const styleLine = (name: StyleName, font: string) =>
  `Style: ${name},${font},64,&H0,&H0,&H0,&H0,0,0,0,0,100,100,0,0,${BORDER_STYLE[name]},0,0,7,0,0,0,1`

const ALIGNMENT = { left: 7, center: 8, right: 9 }
/** Higher than any letter: so a line's baseline lies this far below its upper edge, whatever its fonts. */
const STRUT = 1000
const SLANT = -0.25
/** The renderer's unit of blur, in standard deviations. */
const BLUR_UNIT = Math.sqrt(Math.log(256)) / 2
/** As good as invisible; letters that are wholly so would cast no shadow. */
const FAINT = 0.004
const WHITE = 'ffffff'
const BLACK = '000000'

const turnTags = ({ rotation, centre }: PlacedText) =>
  rotation ? `\\org(${px(centre.x)},${px(centre.y)})\\frz${px(-rotation)}` : ''

/** All runs of a line; what does not belong to a layer is laid out in it but hidden, so that the rest keeps its place. */
function lineScript(text: PlacedText, line: PlacedLine, layerTags: (run: PaintedRun) => string, lineTags = ''): string {
  const place = `\\an${ALIGNMENT[text.align]}\\pos(${px(text.anchorX)},${px(line.baseline - STRUT)})`
  const runs = line.runs.map((run) => {
    const { paint, font, emoji } = run
    const fontSize = paint.fontSize * text.scale
    // An emoji leaves a gap: a blank that is spaced until the next letter stands where it should.
    const widened = emoji ? (emoji.advance - font.widthOf(' ')) * fontSize : 0
    const size = `\\fn${font.name}\\fs${px(fontSize)}\\fsp${px(text.letterSpacing + widened)}`
    const slant = `\\fax${paint.italic && !font.italic ? SLANT : 0}`
    return `{${size}${slant}${layerTags(run)}}${escapeText(emoji ? ' ' : run.text)}`
  })
  return `{${place}${turnTags(text)}${lineTags}\\p1}m 0 0 l 0 ${STRUT}{\\p0}${runs.join('')}`
}

const INVISIBLE = hide('fill') + hide('outline') + hide('shadow')

function shadowTags({ scale, opacity, rotation }: PlacedText, { paint }: PaintedRun): string {
  const { shadow, strokeWidth } = paint
  if (!shadow) return INVISIBLE
  const offset = turn({ x: shadow.offsetX * scale, y: shadow.offsetY * scale }, rotation)
  const color = parseColor(shadow.color, BLACK)
  const blur = textShadowBlurSigma(shadow.blurRadius * scale) * BLUR_UNIT
  return [
    paintTags('fill', color, FAINT),
    hide('outline'),
    paintTags('shadow', color, shadow.opacity * opacity),
    // Without any offset there would be no shadow.
    `\\xshad${px(offset.x || 0.01)}\\yshad${px(offset.y || 0.01)}\\blur${px(blur)}\\bord${px((strokeWidth * scale) / 2)}`,
  ].join('')
}

const letterTags = ({ scale, opacity }: PlacedText, { paint }: PaintedRun): string =>
  [
    paintTags('fill', parseColor(paint.color, WHITE), opacity),
    paintTags('outline', parseColor(paint.strokeColor, BLACK), opacity),
    `\\bord${px((paint.strokeWidth * scale) / 2)}`,
  ].join('')

/** Browsers are told not to thicken letters by themselves; pages do it by a fixed width, over the stroke. */
function boldTags({ scale, opacity }: PlacedText, { paint }: PaintedRun): string {
  if (!paint.bold) return INVISIBLE
  const color = parseColor(paint.color, WHITE)
  const width = `\\bord${px(SIMULATED_BOLD_OFFSET_PX * scale)}`
  return `${paintTags('fill', color, opacity)}${paintTags('outline', color, opacity)}${width}`
}

/** A bar along the letters, of which a strip below the baseline is let through. */
function underlineScript(text: PlacedText, line: PlacedLine, underline: Underline): string {
  const thickness = Math.max(1, underline.fontSize / 10)
  const top = line.baseline + Math.max(1, Math.ceil(thickness / 2)) * text.scale
  const bottom = top + thickness * text.scale
  const far = 10000
  const strip = [
    { x: -far, y: top },
    { x: far, y: top },
    { x: far, y: bottom },
    { x: -far, y: bottom },
  ].map((point) => turn(point, text.rotation, text.centre))
  const bar = `${hide('fill')}${hide('shadow')}${paintTags('outline', parseColor(underline.color, WHITE), text.opacity)}\\bord0.01\\fax0`
  const layerTags = ({ paint }: PaintedRun) => (paint.underline === underline ? bar : INVISIBLE)
  return lineScript(text, line, layerTags, `\\clip(${DRAWING_SCALE},${polygon(strip)})`)
}

function bandsScript(text: PlacedText): string {
  const [first] = text.bands
  if (!first) return ''
  const shapes = text.bands
    .filter(({ width, height }) => width > 0 && height > 0)
    .map((band) =>
      roundedBox({ ...band, radiusTop: band.radiusTop * text.scale, radiusBottom: band.radiusBottom * text.scale }),
    )
  const color = paintTags('fill', parseColor(first.color, BLACK), first.opacity)
  return `{\\an7\\pos(0,0)${turnTags(text)}${color}\\p${DRAWING_SCALE}}${shapes.join(' ')}{\\p0}`
}

/** From bottom to top. */
function layersOf(text: PlacedText): { style: StyleName; script: string }[] {
  const lines = text.lines.filter(({ runs }) => runs.length)
  const some = (test: (run: PaintedRun) => unknown) => lines.filter(({ runs }) => runs.some(test))
  const layer = (chosen: PlacedLine[], tags: (text: PlacedText, run: PaintedRun) => string) =>
    chosen.map((line) => ({ style: 'Text' as const, script: lineScript(text, line, (run) => tags(text, run)) }))
  const underlines = lines.flatMap((line) => {
    const distinct = new Set(line.runs.flatMap(({ paint }) => paint.underline ?? []))
    return [...distinct].map((underline) => ({ style: 'Bar' as const, script: underlineScript(text, line, underline) }))
  })
  return [
    ...(text.bands.length ? [{ style: 'Text' as const, script: bandsScript(text) }] : []),
    ...layer(
      some(({ paint }) => paint.shadow),
      shadowTags,
    ),
    ...underlines,
    ...layer(lines, letterTags),
    ...layer(
      some(({ paint }) => paint.bold),
      boldTags,
    ),
  ]
}

export function textScript(texts: readonly TimedText[], { width, height }: { width: number; height: number }): string {
  const events = texts.flatMap(({ text, window }) =>
    layersOf(text).map(
      ({ style, script }) => `Dialogue: 0,${clock(window.from)},${clock(window.to)},${style},,0,0,0,,${script}`,
    ),
  )
  const font = texts[0]?.text.lines.find(({ runs }) => runs.length)?.runs[0]?.font.name ?? ''
  return [
    '[Script Info]',
    'ScriptType: v4.00+',
    `PlayResX: ${width}`,
    `PlayResY: ${height}`,
    'WrapStyle: 2',
    'ScaledBorderAndShadow: yes',
    '',
    '[V4+ Styles]',
    `Format: ${STYLE_FIELDS}`,
    styleLine('Text', font),
    styleLine('Bar', font),
    '',
    '[Events]',
    'Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text',
    ...events,
    '',
  ].join('\n')
}
