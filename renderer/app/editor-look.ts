// Measures of the timeline editor that its layout calculates with; its colours are variables of the dark surface.
export const EDITOR_DESIGN_WIDTH = 1600
export const EDITOR_WORKSPACE_PADDING = 8
export const EDITOR_CARD_GAP = 8
export const EDITOR_CARD_TOP_INSET = 4
export const MIX_CARD_HEADER_HEIGHT = 44
/** In design pixels, off the line on which the editor splits by default. */
export const EDITOR_SPLIT_OFFSET = 85
