// The syntax of ASS scripts: numbers, times, colours and texts. A document's words pass through here and nowhere else.

import { twoDigits } from '../../../../common/numbers'
import { colourToDraw } from '../colours'

export interface FilmColor {
  /** "RRGGBB" */
  hex: string
  /** From 0 to 1. */
  alpha: number
}

const HEX = /^#(?:([\da-f]{3,4})|([\da-f]{6})([\da-f]{2})?)$/i

/** "#" with 3, 4, 6 or 8 digits; anything else gives the fallback. */
export function parseColor(value: unknown, fallback: string): FilmColor {
  const [, short, long, alpha] = HEX.exec(typeof value === 'string' ? value.trim() : '') ?? []
  if (short) return parseColor(`#${short.replace(/./g, '$&$&')}`, fallback)
  return { hex: long ?? fallback, alpha: alpha ? Number.parseInt(alpha, 16) / 255 : 1 }
}

export type ColorPlace = 'fill' | 'outline' | 'shadow'
const PLACES: Record<ColorPlace, number> = { fill: 1, outline: 3, shadow: 4 }

export const hide = (place: ColorPlace): string => `\\${PLACES[place]}a&HFF&`

/** The script counts transparency, not opacity. */
export function paintTags(place: ColorPlace, { hex, alpha }: FilmColor, opacity = 1): string {
  const drawn = colourToDraw(hex)
  const [red, green, blue] = [0, 2, 4].map((at) => drawn.slice(at, at + 2))
  const transparency = Math.round(255 * (1 - Math.min(1, Math.max(0, alpha * opacity))))
  const digits = transparency.toString(16).padStart(2, '0')
  return `\\${PLACES[place]}c&H${blue}${green}${red}&\\${PLACES[place]}a&H${digits}&`
}

export const px = (value: number): string => String(Number(value.toFixed(3)))

export function clock(seconds: number): string {
  const hundredths = Math.max(0, Math.round(seconds * 100))
  const parts = [hundredths / 360000, (hundredths / 6000) % 60, (hundredths / 100) % 60, hundredths % 100]
  const [hours, minutes, whole, rest] = parts.map((part) => twoDigits(Math.floor(part)))
  return `${hours}:${minutes}:${whole}.${rest}`
}

/** Braces open tags, and some letters behind a backslash are commands: a joiner without width keeps those apart. */
export const escapeText = (text: string): string =>
  text
    .replace(/\p{Cc}|[\u2028\u2029]/gu, ' ')
    .replaceAll('\\', '\\\u2060')
    .replace(/[{}]/g, '\\$&')
    .replaceAll(' ', '\\h')

export interface Point {
  x: number
  y: number
}

export function turn({ x, y }: Point, degrees: number, about: Point = { x: 0, y: 0 }): Point {
  const angle = (degrees * Math.PI) / 180
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const [dx, dy] = [x - about.x, y - about.y]
  return { x: about.x + dx * cos - dy * sin, y: about.y + dx * sin + dy * cos }
}

/** Drawings have whole coordinates, here eighths of a pixel. */
export const DRAWING_SCALE = 4
const at = ({ x, y }: Point) => `${Math.round(x * 8)} ${Math.round(y * 8)}`

export const polygon = ([first, ...rest]: readonly Point[]): string =>
  first ? `m ${at(first)} l ${rest.map(at).join(' ')}` : ''

/** How far a Bézier curve's handles reach towards the corner to follow a circle. */
const CIRCLE = 0.5523

export interface RoundedBox {
  left: number
  top: number
  width: number
  height: number
  radiusTop: number
  radiusBottom: number
}

export function roundedBox({ left, top, width, height, radiusTop, radiusBottom }: RoundedBox): string {
  const corners = [
    { x: left, y: top, radius: radiusTop, from: [0, 1], to: [1, 0] },
    { x: left + width, y: top, radius: radiusTop, from: [-1, 0], to: [0, 1] },
    { x: left + width, y: top + height, radius: radiusBottom, from: [0, -1], to: [-1, 0] },
    { x: left, y: top + height, radius: radiusBottom, from: [1, 0], to: [0, -1] },
  ] as const
  return corners
    .map(({ x, y, radius, from, to }, index) => {
      const towards = ([dx, dy]: readonly [number, number], reach: number) =>
        at({ x: x + dx * radius * reach, y: y + dy * radius * reach })
      const curve = [towards(from, 1 - CIRCLE), towards(to, 1 - CIRCLE), towards(to, 1)].join(' ')
      return `${index ? 'l' : 'm'} ${towards(from, 1)} b ${curve}`
    })
    .join(' ')
}
