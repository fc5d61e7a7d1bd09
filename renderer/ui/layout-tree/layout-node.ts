// One node of a page design, as the design tool exports it. Only the fields that are drawn.

export interface DesignColor {
  /** 0 to 1, as every channel. */
  r?: number
  g?: number
  b?: number
  a?: number
}

export interface LayoutPaint {
  type?: string
  color?: DesignColor
  opacity?: number
  visible?: boolean
  gradientStops?: { color?: DesignColor; position?: number }[]
  gradientTransform?: number[][]
  imageUrl?: string
  /** Of outlines, in pixels. */
  thickness?: number
}

export interface LayoutEffect {
  type?: string
  color?: DesignColor
  opacity?: number
  offset?: { x?: number; y?: number }
  radius?: number
  spread?: number
  visible?: boolean
}

export interface LayoutNode {
  id?: string
  name?: string
  type?: string
  /** Relative to the parent, in design units. */
  x?: number
  y?: number
  width?: number
  height?: number
  children?: LayoutNode[]
  characters?: string
  content?: string
  fills?: LayoutPaint[]
  strokes?: LayoutPaint[]
  effects?: LayoutEffect[]
  cornerRadius?: number
  rectangleCornerRadii?: { topLeft?: number; topRight?: number; bottomRight?: number; bottomLeft?: number }
  opacity?: number
  /** In degrees. */
  rotation?: number
  visible?: boolean
  clipsContent?: boolean
  primaryAxisSizingMode?: string
  counterAxisSizingMode?: string
  paddingLeft?: number
  paddingRight?: number
  paddingTop?: number
  paddingBottom?: number
  fontSize?: number
  lineHeightPx?: number
  lineHeight?: { value?: number; unit?: string }
  letterSpacing?: number
  fontWeight?: number
  fontName?: { family?: string; style?: string }
  textAlignHorizontal?: string
  textAlignVertical?: string
  /** Name of a drawn icon that stands for the whole node. */
  svgKey?: string
  svgScale?: number
  svgColor?: string
  /** The spacer of a navigation rail. */
  navSpace?: boolean
  /** Stands beside a navigation rail and takes the rest of the width. */
  navSibling?: boolean
  navTarget?: string
  /** Of a frame: shown beside it while the pointer rests there. */
  tip?: string
  tableCol?: boolean
  tableHeader?: boolean
  tableRow?: boolean
  dashBorder?: boolean
}
