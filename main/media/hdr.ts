import type { ColorTags } from './probe'

const HDR_TRANSFER_FUNCS = ['arib-std-b67', 'smpte2084']
const HDR_PRIMARIES = ['bt2020', 'bt2020nc', 'bt2020c', 'smpte432']
const HDR_MATRIX = ['bt2020nc', 'bt2020c']
const HIGH_BIT_DEPTH_PIX_FMT = /10le|12le|p010|p210|p410|yuv4\d\dp10/i

/** Diffuse white lies at 203 nits; what is brighter, such as lamps and reflections, is pressed into the little room above. */
const HDR_TO_SDR_FILTER_CHAIN =
  'zscale=t=linear:npl=203,format=gbrpf32le,zscale=p=bt709,tonemap=tonemap=mobius:param=0.5:desat=0,zscale=t=bt709:m=bt709:r=tv,format=yuv420p'
/** A picture with wide colours alone is as bright as it should be. */
const WIDE_TO_SDR_FILTER_CHAIN = 'zscale=p=bt709:m=bt709:r=tv,format=yuv420p'

/** Without these the source's tags stay on the converted picture, and players brighten it once more. */
export const HDR_TO_SDR_COLOR_ARGS = [
  '-color_primaries',
  'bt709',
  '-color_trc',
  'bt709',
  '-colorspace',
  'bt709',
  '-color_range',
  'tv',
]

type Colors = Pick<ColorTags, 'colorTransfer' | 'colorPrimaries' | 'colorSpace'>

const normalizeTag = (value = '') => value.trim().toLowerCase()

export function isHdrColorTags({
  dolbyVision,
  colorTransfer,
  colorPrimaries,
  colorSpace,
}: Colors & { dolbyVision?: boolean }): boolean {
  return (
    dolbyVision === true ||
    HDR_TRANSFER_FUNCS.includes(normalizeTag(colorTransfer)) ||
    HDR_PRIMARIES.includes(normalizeTag(colorPrimaries)) ||
    HDR_MATRIX.includes(normalizeTag(colorSpace))
  )
}

export const isHighBitDepthPixelFormat = (pixFmt: string): boolean => HIGH_BIT_DEPTH_PIX_FMT.test(pixFmt)

/**
 * The filters that bring an HDR picture, or one with wide colours, to SDR. They need to know where they start, so tags
 * that a file lacks are filled in. So does `scaling`, which comes before the costly ones: FFmpeg 7 may change the way
 * in which colours are written there.
 */
export function hdrToSdrFilters(tags: Colors, scaling?: string): string {
  const known = (value: string) => {
    const tag = normalizeTag(value)
    return /^(?:unknown|reserved)/.test(tag) ? '' : tag
  }
  const transfer = known(tags.colorTransfer)
  const matrix = known(tags.colorSpace)
  const isHdr = HDR_TRANSFER_FUNCS.includes(transfer)
  const wide = HDR_MATRIX.includes(matrix) || isHdr
  const primaries = known(tags.colorPrimaries) || (wide ? 'bt2020' : 'bt709')
  const missing = [
    !known(tags.colorPrimaries) && `color_primaries=${primaries}`,
    !matrix && `colorspace=${primaries.startsWith('bt2020') ? 'bt2020nc' : 'bt709'}`,
    // Players show all SDR transfers alike.
    !isHdr && 'color_trc=bt709',
  ].filter(Boolean)
  const chain = isHdr ? HDR_TO_SDR_FILTER_CHAIN : WIDE_TO_SDR_FILTER_CHAIN
  return [missing.length && `setparams=${missing.join(':')}`, scaling, chain].filter(Boolean).join(',')
}
