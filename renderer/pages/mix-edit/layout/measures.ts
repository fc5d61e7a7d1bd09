// Measures of the editor's page. Design units belong to its frame of 1600 x 1000; pixels are never scaled.
export const EDITOR_DESIGN_WIDTH = 1600
export const EDITOR_DESIGN_HEIGHT = 1000
/** In pixels, as all that follow without another word. */
export const EDITOR_WORKSPACE_PADDING = 8
export const EDITOR_CARD_GAP = 8
export const EDITOR_CARD_TOP_INSET = 4
export const MIX_CARD_HEADER_HEIGHT = 44

export const MIN_SIDE_WIDTH = 320
export const MAX_SIDE_WIDTH = 1080
export const MIN_MIDDLE_WIDTH = 398

/** A rectangle of the page, in pixels. */
export interface Rect {
  left: number
  top: number
  width: number
  height: number
}
