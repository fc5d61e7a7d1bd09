import { clamp } from '../../../../common/numbers'
import type { MixPrepLayout } from '../document/mix-prep-layout'

const INDEX_COLUMN_WIDTH = 150
const ENTER_COLUMN_WIDTH = 182
const LEAST_WIDTH = 160
const STILL_HEIGHT = 180
/** Of a cell, on both sides of its thumbnail, with its border. */
const PADDING = 29
const LEAST_SOURCE_WIDTH = 248
/** Number and padding of a script line. */
const LINE_EXTRA = 52
const FIRST_SCRIPT_WIDTH = 480
/** Room to write in, and for the buttons above. Only the user makes the column narrower. */
const LEAST_SCRIPT_WIDTH = 300
/** Three thumbnails. Long texts leave them this room; only the user takes it away. */
const MATERIALS_WIDTH = 336

export interface TableState {
  layout: MixPrepLayout
  /** 0 until it is measured. */
  tableWidth: number
  /** Width over height of the source video; 0 while unknown. */
  aspectRatio: number
  comparing: boolean
  /** There is no source video: its column is left out. */
  noSource: boolean
  /** Source clips are being chosen for saving. */
  clipSaving: boolean
  /** Widest script line in pixels. */
  widestLine: number
  /** As the user dragged it. */
  scriptWidth?: number
}

export interface ColumnWidths {
  source: number
  script: number
  materials: number
  /** Of material thumbnails. */
  thumb: number
  sourceThumb: number
  /** Where the splitter between script and materials stands. */
  splitter: number
}

/** Of a still and of material thumbnails, by the source video's width over its height. */
export const thumbWidth = (aspectRatio: number): number => clamp(Math.round(STILL_HEIGHT * aspectRatio), 88, 200)

/** The source column of the wizard, with room for a shot's buttons. */
export const wizardSourceWidth = (aspectRatio: number): number =>
  Math.max(thumbWidth(aspectRatio) + PADDING, LEAST_SOURCE_WIDTH)

export const scriptWidthLimit = (tableWidth: number, sourceBase: number): number =>
  tableWidth ? Math.max(LEAST_WIDTH, tableWidth - sourceBase - LEAST_WIDTH) : FIRST_SCRIPT_WIDTH

export function columnWidths(state: TableState): ColumnWidths {
  const { layout, tableWidth, comparing, clipSaving, noSource } = state
  const isWizard = layout === 'wizard'
  const aspect = state.aspectRatio > 0 ? state.aspectRatio : 16 / 9
  const thumb = thumbWidth(aspect)
  const base = isWizard ? wizardSourceWidth(aspect) : thumb + PADDING
  const beside = INDEX_COLUMN_WIDTH + ENTER_COLUMN_WIDTH

  let source = base
  if (tableWidth && !isWizard) source = Math.max(base, Math.round(0.22 * tableWidth))
  else if (tableWidth && comparing) source = Math.floor(tableWidth / 2)

  const widest = tableWidth ? Math.floor(0.7 * tableWidth) : FIRST_SCRIPT_WIDTH
  const auto = Math.min(widest, Math.max(LEAST_SCRIPT_WIDTH, state.widestLine + LINE_EXTRA))
  let script = 0
  if (comparing) script = 0
  else if (isWizard) {
    const besideMaterials = tableWidth ? Math.min(auto, tableWidth - base - MATERIALS_WIDTH) : auto
    const wished = Math.max(LEAST_WIDTH, Math.round(state.scriptWidth ?? besideMaterials))
    script = Math.min(scriptWidthLimit(tableWidth, base), wished)
  } else if (!tableWidth) script = FIRST_SCRIPT_WIDTH
  else script = Math.max(LEAST_WIDTH, tableWidth - (noSource ? 0 : source) - beside)

  let materials = 0
  if (isWizard && !tableWidth) materials = 200
  else if (isWizard && comparing) materials = Math.max(0, tableWidth - source)
  else if (isWizard) materials = Math.max(LEAST_WIDTH, Math.floor(tableWidth - base - script))

  if (clipSaving && tableWidth) source = Math.max(source, tableWidth - (isWizard ? materials : beside))
  const isLarge = clipSaving || !isWizard
  const sourceThumb = isLarge ? Math.max(88, Math.min(Math.round(source - PADDING), Math.round(260 * aspect))) : thumb
  return { source, script, materials, thumb, sourceThumb, splitter: base + script }
}
