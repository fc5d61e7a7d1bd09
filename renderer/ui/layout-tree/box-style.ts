/*
 * Turns a node of a page design into inline CSS and fits it to a stretched page. `nodeBoxStyle`
 * merges the partial styles for place, padding, paint, border and corners, each of which returns
 * an empty object when it has nothing to say, so no undefined keys override other styles.
 * `scaledBoxStyle` then multiplies places and sizes, and adds the extra height of the navigation
 * rail last.
 */
import type { CSSProperties } from 'react'
import type { DesignScale } from '../design-scale'
import type { LayoutNode } from './layout-node'
import { effectsToBoxShadow, fillPaint, strokeColorOf } from './paint'

/**
 * A node is placed absolutely only when both `x` and `y` are known; with just one of them it stays
 * in the flow. A size whose sizing mode is AUTO is left out, so that CSS works it out from the
 * content.
 */
export function nodePositionStyle(node: LayoutNode): CSSProperties {
  const placed = node.x !== undefined && node.y !== undefined
  return {
    ...(placed ? { position: 'absolute', left: node.x, top: node.y } : { position: 'relative' }),
    ...(node.width !== undefined && node.primaryAxisSizingMode !== 'AUTO' && { width: node.width }),
    ...(node.height !== undefined && node.counterAxisSizingMode !== 'AUTO' && { height: node.height }),
  }
}

/**
 * With no side set, no padding is written at all. Once one side is set the others become 0: a
 * `paddingLeft` of 8 alone gives 0, 0, 0 and 8.
 */
export function nodePaddingStyle({ paddingTop, paddingRight, paddingBottom, paddingLeft }: LayoutNode): CSSProperties {
  const sides = { paddingTop, paddingRight, paddingBottom, paddingLeft }
  if (Object.values(sides).every((side) => side === undefined)) return {}
  return Object.fromEntries(Object.entries(sides).map(([side, value]) => [side, value ?? 0]))
}

function backgroundStyle(node: LayoutNode): CSSProperties {
  const paint = fillPaint(node.fills)
  if (!paint) return {}
  // Colours and gradients fit the shorthand; a picture needs separate properties so that it fills
  // the box, centred and unrepeated.
  if (!paint.startsWith('url(')) return { background: paint }
  return {
    backgroundImage: paint,
    backgroundSize: 'cover',
    backgroundPosition: 'center',
    backgroundRepeat: 'no-repeat',
  }
}

/** The first flag that is set decides, even when it then draws nothing. */
function borderStyle(node: LayoutNode): CSSProperties {
  if (node.type === 'VECTOR') return {}
  const color = strokeColorOf(node.strokes)
  // Stands before the colour check because a header row gets its line even without a stroke, in
  // the grey given here.
  if (node.tableHeader && !node.tableCol) return { borderBottom: `1px solid ${color ?? 'rgba(231,231,231,1)'}` }
  if (!color) return {}
  // The order matters: a node marked as both column and row gets only the dashed right edge.
  if (node.tableCol) return { borderRight: `1px dashed ${color}` }
  if (node.tableRow) return { borderBottom: `1px solid ${color}` }
  if (node.dashBorder) return { border: `1px dashed ${color}` }
  return { border: `${node.strokes?.[0]?.thickness ?? 1}px solid ${color}` }
}

function cornerStyle({ type, cornerRadius, rectangleCornerRadii: corners }: LayoutNode): CSSProperties {
  // A positive common radius wins over separate corners; 0 falls through to them. An ellipse is
  // rounded only when neither is given.
  if (cornerRadius && cornerRadius > 0) return { borderRadius: cornerRadius }
  if (corners) {
    const { topLeft = 0, topRight = 0, bottomRight = 0, bottomLeft = 0 } = corners
    return { borderRadius: `${topLeft}px ${topRight}px ${bottomRight}px ${bottomLeft}px` }
  }
  return type === 'ELLIPSE' ? { borderRadius: '9999px' } : {}
}

/**
 * Opacity is written only below 1, so 0 is kept. A node with `visible` false still takes up its
 * space, as it is hidden by `visibility` and not removed from the layout.
 */
export function nodeBoxStyle(node: LayoutNode): CSSProperties {
  const boxShadow = effectsToBoxShadow(node.effects)
  return {
    ...nodePositionStyle(node),
    ...nodePaddingStyle(node),
    ...backgroundStyle(node),
    ...borderStyle(node),
    ...(boxShadow && { boxShadow }),
    ...cornerStyle(node),
    ...(node.opacity !== undefined && node.opacity < 1 && { opacity: node.opacity }),
    ...(node.rotation && { transform: `rotate(${node.rotation}deg)` }),
    ...(node.visible === false && { visibility: 'hidden' }),
    ...(node.clipsContent && { overflow: 'hidden' }),
  }
}

/**
 * Only numbers are scaled; a string such as "50%" or a missing value comes back unchanged.
 */
const times = (value: CSSProperties['left'], factor: number) => (typeof value === 'number' ? value * factor : value)

/** Places and sizes only: texts, paddings, borders, radii and shadows keep their size on a stretched page. */
export function scaleBox(style: CSSProperties, { sx, sy }: Pick<DesignScale, 'sx' | 'sy'>): CSSProperties {
  // Works on a copy, so the style passed in stays as it was, and properties that were not set are
  // not added.
  const scaled = { ...style }
  if (style.left !== undefined) scaled.left = times(style.left, sx)
  if (style.width !== undefined) scaled.width = times(style.width, sx)
  if (style.top !== undefined) scaled.top = times(style.top, sy)
  if (style.height !== undefined) scaled.height = times(style.height, sy)
  return scaled
}

/** The spacer of a navigation rail takes up the rail's extra height; what comes after it moves down with it. */
export function applyNavStretch(style: CSSProperties, scale: DesignScale): CSSProperties {
  const { navStretch, navIsSpace, navAfterSpace, navShifted } = scale
  if (!navStretch) return style
  // A negative stretch can shrink the spacer, but not below 0: a height of 40 with -60 gives 0.
  if (navIsSpace)
    return typeof style.height === 'number' ? { ...style, height: Math.max(0, style.height + navStretch) } : style
  // A node with `navShifted` set is not moved here, nor is one without a numeric `top`.
  return navAfterSpace && !navShifted && typeof style.top === 'number'
    ? { ...style, top: style.top + navStretch }
    : style
}

/**
 * The stretch comes after scaling because it is not to be multiplied itself: a `top` of 100 with
 * `sy` 1.5 and a stretch of 30 ends at 180, whereas the reverse order would give 195.
 */
export const scaledBoxStyle = (node: LayoutNode, scale: DesignScale): CSSProperties =>
  applyNavStretch(scaleBox(nodeBoxStyle(node), scale), scale)
