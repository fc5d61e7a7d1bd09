/** Writes text, icons and lines. The brighter cyan of the gradients is too light for text on white. */
export const BRAND_PRIMARY_COLOR = '#006f78'

export interface BrandPalette {
  primary: string
  sidebarActive: string
  primaryHover: string
  primaryLight: string
  primaryMuted: string
  primarySoft: string
  borderBrandSubtle: string
  tint: string
}

type Channels = [red: number, green: number, blue: number]

/**
 * Expects a # and six hex digits; the short form with three would be read as a different colour.
 * #006f78 gives 0, 111 and 120.
 */
function channelsOf(color: string): Channels {
  const bits = Number.parseInt(color.slice(1), 16)
  return [bits >> 16, (bits >> 8) & 255, bits & 255]
}

/**
 * Each channel needs two digits, so 0 is written as 00; without the padding the colour would come
 * out too short.
 */
const toHex = (channels: number[]) =>
  `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`

export function deriveBrandPalette(color = BRAND_PRIMARY_COLOR): BrandPalette {
  const channels = channelsOf(color)
  // Share 0 keeps the colour and 1 gives white. With 0.88, channel 111 becomes 111 + 144 * 0.88 =
  // 237.72, which is rounded to 238, or ee.
  const towardWhite = (share: number) => toHex(channels.map((channel) => channel + (255 - channel) * share))
  const transparent = (alpha: number) => `rgba(${channels.join(', ')}, ${alpha})`
  return {
    primary: color,
    sidebarActive: color,
    primaryHover: toHex(channels.map((channel) => channel * 0.92)),
    primaryLight: towardWhite(0.88),
    primaryMuted: transparent(0.14),
    primarySoft: towardWhite(0.82),
    borderBrandSubtle: transparent(0.16),
    tint: towardWhite(0.94),
  }
}
