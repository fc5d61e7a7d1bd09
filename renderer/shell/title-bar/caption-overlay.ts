// On Windows the system draws the caption buttons over the page, in colours that the page must tell it.
import type { Bridge } from '../../../bridge/objects'
import { TITLE_BAR_HEIGHT } from '../../../common/window-look'
import { compositeColor, overlaySymbolColor } from './colors'

export const TITLE_BAR_OVERLAY_PRESETS = {
  light: { color: '#ffffff', symbolColor: '#1f2937', underMask: '#ffffff' },
  dark: { color: '#303030', symbolColor: '#d1d5db', underMask: '#303030' },
  transparent: { color: '#00000000', symbolColor: '#1f2937', underMask: '#eef1fb' },
  brand: { color: '#00000000', symbolColor: '#ffffff', underMask: '#b09aff' },
}
export type TitleBarPreset = keyof typeof TITLE_BAR_OVERLAY_PRESETS

let preset: TitleBarPreset = 'brand'
let height: number | undefined
let lastSent = ''

const hasOverlay = () => {
  const { api }: Partial<Bridge> = window
  return api?.platform === 'win32' && Boolean(api.setTitleBarOverlay)
}

function send(color: string, symbolColor: string, sentHeight: number | undefined) {
  void window.api.setTitleBarOverlay({ color, symbolColor, ...(sentHeight !== undefined && { height: sentHeight }) })
}

/** A light bar leaves its lowest pixel free: there runs the line under the title bar. */
export function setTitleBarTheme(next: TitleBarPreset, givenHeight?: number): void {
  preset = next
  const wanted = givenHeight ?? (next === 'light' ? TITLE_BAR_HEIGHT - 1 : undefined)
  height = wanted ?? height
  if (!hasOverlay()) return
  const key = `theme:${next}:${wanted ?? 'default'}`
  if (key === lastSent) return
  lastSent = key
  const { color, symbolColor } = TITLE_BAR_OVERLAY_PRESETS[next]
  send(color, symbolColor, wanted)
}

/** After somebody else has set the overlay. */
export function reapplyTitleBarOverlay(): void {
  if (!hasOverlay()) return
  lastSent = ''
  const { color, symbolColor } = TITLE_BAR_OVERLAY_PRESETS[preset]
  send(color, symbolColor, height ?? TITLE_BAR_HEIGHT)
}

/** The buttons as seen through a colour that covers the page; plain without one. */
export function applyMaskedTitleBarOverlay(mask?: string): void {
  if (!hasOverlay()) return
  const { color: plain, symbolColor, underMask } = TITLE_BAR_OVERLAY_PRESETS[preset]
  const color = mask ? compositeColor(underMask, mask) : plain
  const key = `mask:${preset}:${height ?? 'default'}:${color}`
  if (key === lastSent) return
  lastSent = key
  send(color, mask ? overlaySymbolColor(color) : symbolColor, height)
}
