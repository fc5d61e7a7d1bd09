/*
 * Draws the leaf nodes of a design tree: exported outlines, application icons and plain shapes.
 * Each view sizes its element with scaledBoxStyle and the scale from context, and marks it with
 * the node's id and name. The icon and shape views also become pressable through their interactive
 * override and spread its style last, so that it wins over the design. The vector view takes no
 * overrides, and none of the three draws the node's children.
 */
import { useContext } from 'react'
import { DesignScaleContext } from '../design-scale'
import { DEFAULT_THEME_TOKENS } from '../theme/theme-tokens'
import { scaledBoxStyle } from './box-style'
import { controlKindOf } from './control-kind'
import type { DesignSvgIcon } from './design-svg-icons'
import { DESIGN_VECTOR_ICONS } from './design-vector-icons'
import type { LayoutNode } from './layout-node'
import { type LayoutOverrides, overrideOf, pressable } from './overrides'

const marks = (node: LayoutNode) => ({ 'data-tresk-id': node.id, 'data-tresk-name': node.name })

/** An outline that the design tool exported as a path. */
export function LayoutVectorView({ node }: { node: LayoutNode }) {
  const scale = useContext(DesignScaleContext)
  const Drawing = DESIGN_VECTOR_ICONS[node.id ?? '']
  // A vector without a drawing for its id still leaves an empty box of its size.
  if (!Drawing) return <div {...marks(node)} style={scaledBoxStyle(node, scale)} />
  // The `||` replaces 0 as well as a missing side, so a line of 200 by 0 is drawn 200 by 1 and
  // does not vanish.
  const width = node.width || 1
  const height = node.height || 1
  const transform = node.rotation ? `rotate(${node.rotation}deg)` : undefined
  return (
    <div {...marks(node)} data-tresk-type="VECTOR" style={scaledBoxStyle({ ...node, width, height }, scale)}>
      <Drawing width={width} height={height} style={{ opacity: node.opacity ?? 1, transform }} />
    </div>
  )
}

export interface DrawnNodeProps {
  node: LayoutNode
  parent?: LayoutNode
  overrides: LayoutOverrides
}

/** An icon of the application that stands for the whole node. */
export function LayoutIconView({ node, parent, overrides, Icon }: DrawnNodeProps & { Icon: DesignSvgIcon }) {
  const box = scaledBoxStyle(node, useContext(DesignScaleContext))
  const interactive = overrideOf(overrides.interactive, node)
  const side = Math.min(node.width ?? 18, node.height ?? 18)
  // The shorter side counts, 18 when missing: 20 by 24 gives 20 * 1.7 = 34, while 4 by 4 gives 6.8
  // and is raised to 10. As 34 exceeds the box, the element below needs its visible overflow.
  const size = Math.max(10, side * (node.svgScale ?? 1.7))
  // The parent's override comes before the design's own colour, so an icon in a button follows the
  // button's state.
  const color =
    interactive?.style?.color ??
    overrideOf(overrides.interactive, parent)?.style?.color ??
    node.svgColor ??
    DEFAULT_THEME_TOKENS.text.secondary
  return (
    <div
      {...marks(node)}
      {...pressable(interactive?.onClick)}
      data-tresk-type="SVG-ICON"
      data-home-nav={node.svgKey === 'home' ? 'true' : undefined}
      data-control={controlKindOf(node.name)}
      style={{
        ...box,
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        overflow: 'visible',
        ...interactive?.style,
      }}
    >
      <span style={{ display: 'grid', placeItems: 'center', flexShrink: 0, width: size, height: size }}>
        <Icon size={size} color={color} />
      </span>
    </div>
  )
}

const SHAPES = ['RECTANGLE', 'REGULAR_POLYGON', 'BOOLEAN_OPERATION', 'ELLIPSE']
export const isShape = ({ type = '' }: LayoutNode) => SHAPES.includes(type)

export function LayoutShapeView({ node, overrides }: DrawnNodeProps) {
  const box = scaledBoxStyle(node, useContext(DesignScaleContext))
  const interactive = overrideOf(overrides.interactive, node)
  // CSS shrinks a radius too large for its box, so 9999px turns a square ellipse into a circle at
  // any scale.
  const borderRadius = node.type === 'ELLIPSE' ? '9999px' : node.cornerRadius
  return (
    <div
      {...marks(node)}
      {...pressable(interactive?.onClick)}
      data-tresk-type={node.type}
      style={{ ...box, borderRadius, ...interactive?.style }}
    />
  )
}
