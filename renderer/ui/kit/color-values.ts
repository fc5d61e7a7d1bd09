export type Rgb = [red: number, green: number, blue: number]
/** Hue 0 to 360, saturation and value 0 to 100. */
export type Hsv = [hue: number, saturation: number, value: number]

export function hexToRgb(text: string): Rgb {
  const digits = text.replace('#', '')
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  const number = /^[\da-f]+$/i.test(full) ? Number.parseInt(full, 16) : 0
  return [(number >> 16) & 255, (number >> 8) & 255, number & 255]
}

export function rgbToHsv(red: number, green: number, blue: number): Hsv {
  const [r, g, b] = [red / 255, green / 255, blue / 255]
  const most = Math.max(r, g, b)
  const range = most - Math.min(r, g, b)
  const sixth = () => {
    if (range === 0) return 0
    if (most === r) return ((g - b) / range) % 6
    return most === g ? (b - r) / range + 2 : (r - g) / range + 4
  }
  const hue = sixth() * 60
  return [hue < 0 ? hue + 360 : hue, most === 0 ? 0 : (range / most) * 100, most * 100]
}

export function hsvToRgb(hue: number, saturation: number, value: number): Rgb {
  const chroma = (value / 100) * (saturation / 100)
  const second = chroma * (1 - Math.abs(((hue / 60) % 2) - 1))
  const base = value / 100 - chroma
  const sextants: Rgb[] = [
    [chroma, second, 0],
    [second, chroma, 0],
    [0, chroma, second],
    [0, second, chroma],
    [second, 0, chroma],
    [chroma, 0, second],
  ]
  const [r, g, b] = sextants[Math.min(5, Math.max(0, Math.floor(hue / 60)))] ?? [0, 0, 0]
  return [(r + base) * 255, (g + base) * 255, (b + base) * 255]
}

export const rgbToHex = (...channels: Rgb): string =>
  `#${channels.map((channel) => channelByte(channel).toString(16).padStart(2, '0')).join('')}`

export const hsvToHex = (...color: Hsv): string => rgbToHex(...hsvToRgb(...color))

/** Whole and within 0 to 255; 0 for what is no number. */
export const channelByte = (channel: number): number => Math.min(255, Math.max(0, Math.round(channel) || 0))
