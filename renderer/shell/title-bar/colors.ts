import { clamp } from '../../../common/numbers'

/** Channels 0 to 255, alpha 0 to 1. */
export interface Color {
  r: number
  g: number
  b: number
  a: number
}

const HEX = /^#(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i
const FUNCTION = /^rgba?\((.*)\)$/i

function parseHex(text: string): Color {
  const digits = text.length === 4 ? text.slice(1).replace(/./g, '$&$&') : text.slice(1)
  const [r = 0, g = 0, b = 0, a = 255] = (digits.match(/../g) ?? []).map((pair) => Number.parseInt(pair, 16))
  return { r, g, b, a: a / 255 }
}

export function parseCssColor(value: string): Color | undefined {
  const text = value.trim()
  if (HEX.test(text)) return parseHex(text)
  const numbers = FUNCTION.exec(text)?.[1]
    ?.split(/[\s,/]+/)
    .filter(Boolean)
    .map(Number)
  const [r, g, b, a = 1] = numbers ?? []
  if (r === undefined || g === undefined || b === undefined || ![r, g, b].every(Number.isFinite)) return undefined
  return { r, g, b, a: Number.isFinite(a) ? clamp(a, 0, 1) : 1 }
}

const toHex = (channels: Iterable<number>) =>
  `#${Array.from(channels, (channel) => clamp(Math.round(channel), 0, 255).toString(16).padStart(2, '0')).join('')}`

/** `top` painted over `base`. A base that can't be read stays as it is. */
export function compositeColor(base: string, top: string): string {
  const [below, above] = [parseCssColor(base), parseCssColor(top)]
  if (!below || !above) return base
  const mix = (channel: 'r' | 'g' | 'b') => above[channel] * above.a + below[channel] * (1 - above.a)
  return toHex([mix('r'), mix('g'), mix('b')])
}

export const isVisibleColor = (color: string): boolean =>
  compositeColor('#000000', color) !== '#000000' || compositeColor('#ffffff', color) !== '#ffffff'

/** Dark symbols on light colours, light ones on dark. */
export function overlaySymbolColor(color: string): string {
  const parsed = parseCssColor(color)
  if (!parsed) return '#1f2937'
  const luminance = (0.299 * parsed.r + 0.587 * parsed.g + 0.114 * parsed.b) / 255
  return luminance > 0.55 ? '#1f2937' : '#e6e7ea'
}
