// The look of a text: what holds where a style says nothing, and how far each value may go.
import { clamp, finiteOr } from '../numbers'
import type { TextStyle } from '../records/mix-project'

/** From this weight on a text counts as bold. */
export const BOLD_FONT_WEIGHT = 600

/** Stored with every new text. */
export const NEW_TEXT_STYLE: Readonly<TextStyle> = {
  fontFamily: 'Microsoft YaHei',
  fontSize: 32,
  color: '#ffffff',
  fontWeight: 400,
  textAlign: 'center',
  verticalAlign: 'middle',
  letterSpacing: 3,
  lineSpacing: 4,
  positionX: 50,
  positionY: 82,
  boxAuto: true,
  scale: 100,
  rotation: 0,
  opacity: 1,
  stroke: true,
  strokeColor: '#000000',
  strokeWidth: 0.5,
  background: false,
  backgroundMode: 'contain',
  backgroundColor: '#000000',
  backgroundOpacity: 1,
  backgroundRadius: 0,
  backgroundWidth: 0,
  backgroundHeight: 0,
  hidden: false,
}

const SELDOM_SET = {
  fontStyle: 'normal',
  textDecoration: 'none',
  shadow: false,
  shadowColor: '#000000',
  shadowOpacity: 0.8,
  shadowBlur: 33,
  shadowDistance: 8,
  shadowAngle: -45,
} as const satisfies Partial<TextStyle>

/** Only a box and marks of its own may be missing. */
export type FullTextStyle = TextStyle & Required<Pick<TextStyle, keyof typeof SELDOM_SET>>
export const DEFAULT_TEXT_STYLE: Readonly<FullTextStyle> = { ...NEW_TEXT_STYLE, ...SELDOM_SET }

type Range = readonly [min: number, max: number]

/** What documents hold, and as far as anybody sets it, what the panels offer. */
export const TEXT_RANGES = {
  fontSize: [12, 100],
  fontWeight: [1, 1000],
  scale: [5, 2000],
  letterSpacing: [-20, 50],
  lineSpacing: [0, 100],
  positionX: [0, 100],
  positionY: [0, 100],
  rotation: [-360, 360],
  opacity: [0, 1],
  strokeWidth: [0, 5],
  backgroundOpacity: [0, 1],
  backgroundRadius: [0, 100],
  backgroundWidth: [0, 1],
  backgroundHeight: [0, 1],
  shadowOpacity: [0, 1],
  shadowBlur: [0, 100],
  shadowDistance: [0, 50],
  shadowAngle: [-180, 180],
} as const satisfies { [Field in keyof TextStyle]?: Range }

/** Of a box, as a factor of the size that its text takes by itself. */
export const BOX_SCALE_RANGE: Range = [0.02, 4]

/** A video that carries a text makes it smaller or larger than anybody can set it. */
const DRAWN_RANGES: Record<keyof typeof TEXT_RANGES, Range> = {
  ...TEXT_RANGES,
  fontSize: [TEXT_RANGES.fontSize[0], Infinity],
  lineSpacing: [0, Infinity],
  scale: [0, Infinity],
}
const DEFAULTS = Object.entries(DEFAULT_TEXT_STYLE)
const RANGES = Object.entries(DRAWN_RANGES) as [keyof typeof TEXT_RANGES, Range][]

/** What a text is drawn with. Stored styles may lack any field. */
export function resolveTextStyle(style: Partial<TextStyle> = {}): FullTextStyle {
  const full: Record<string, unknown> = { ...DEFAULT_TEXT_STYLE, ...style }
  for (const [field, value] of DEFAULTS) full[field] ??= value
  for (const [field, [min, max]] of RANGES)
    full[field] = clamp(finiteOr(full[field], DEFAULT_TEXT_STYLE[field]), min, max)
  return full as unknown as FullTextStyle
}

/** In pixels of the design frame. */
export interface TextLengths {
  fontSize: number
  letterSpacing: number
  lineSpacing: number
}

export function textLengths(style: Partial<TextStyle>): TextLengths {
  const { scale, easyMixSubtitle, ...full } = resolveTextStyle(style)
  const ratio = scale / 100
  const fontSize = full.fontSize * ratio
  return {
    // Subtitles of an easy mix can be read at any scale.
    fontSize: easyMixSubtitle ? Math.max(TEXT_RANGES.fontSize[0], fontSize) : fontSize,
    letterSpacing: full.letterSpacing * ratio,
    lineSpacing: full.lineSpacing * ratio,
  }
}
