/*
 * Turns a design tree into React elements, one view for each node. LayoutNodeView tests a node in
 * a fixed order and hands it to the first view that fits, with a frame as the last resort. Frames
 * call LayoutNodeView again for their own children and then for injected ones, passing on the
 * overrides and themselves as parent. The scale travels through DesignScaleContext, which a frame
 * sets anew for each of its own children so that a navigation rail can keep its items at design
 * size.
 */
import { type CSSProperties, type ReactNode, useContext } from 'react'
import { type DesignScale, DesignScaleContext } from '../design-scale'
import { applyNavStretch, nodeBoxStyle, scaleBox, scaledBoxStyle } from './box-style'
import { controlKindOf } from './control-kind'
import { DESIGN_SVG_ICONS } from './design-svg-icons'
import { isShape, LayoutIconView, LayoutShapeView, LayoutVectorView } from './layout-drawn-views'
import { LayoutInputView } from './layout-input-view'
import type { LayoutNode } from './layout-node'
import { LayoutTextView } from './layout-text-view'
import { type LayoutOverrides, overrideOf, pressable } from './overrides'

export interface LayoutNodeViewProps extends LayoutOverrides {
  node: LayoutNode | undefined
  /** Set by the renderer itself. */
  parent?: LayoutNode
  /** For the element of `node` alone, never handed down. */
  className?: string
  /**
   * Reaches the element only when `node` is drawn as a frame.
   */
  style?: CSSProperties
}

/** Browser tabs that the designs show around the page. */
const MOCK_TAB_BARS = ['tab-bar(browser)', '浏览器标签栏']

/**
 * The length check matters because `every` is true for an empty list. One child that is not a
 * text, such as an icon, makes the box an ordinary frame.
 */
const isTextInput = ({ name, children }: LayoutNode) =>
  controlKindOf(name) === 'input' && !!children?.length && children.every(({ type }) => type === 'TEXT')

/** Draws a design tree at the page's scale; the override maps hang the page's behaviour on single nodes. */
export function LayoutNodeView({ node, parent, className, style, ...overrides }: LayoutNodeViewProps) {
  if (!node || MOCK_TAB_BARS.includes(node.name ?? '')) return null
  // Slots are looked up before the type, so a page can replace a node of whatever kind, except the
  // tab bars dropped above.
  const slot = overrideOf(overrides.slotOverrides, node)
  if (slot) return <Slot node={node} overrides={overrides} render={slot.render} />
  if (node.type === 'TEXT') return <LayoutTextView {...{ node, parent, className, overrides }} />
  if (node.type === 'VECTOR') return <LayoutVectorView node={node} />
  // This comes before shapes and frames: a node with a known svgKey is drawn as its icon, and its
  // children are skipped.
  const Icon = DESIGN_SVG_ICONS[node.svgKey ?? '']
  if (Icon) return <LayoutIconView {...{ node, parent, overrides, Icon }} />
  if (isShape(node)) return <LayoutShapeView {...{ node, overrides }} />
  if (isTextInput(node)) return <LayoutInputView {...{ node, overrides }} />
  return <LayoutFrameView {...{ node, parent, className, style, overrides }} />
}

interface SlotProps {
  node: LayoutNode
  overrides: LayoutOverrides
  render: (node: LayoutNode, style: CSSProperties) => ReactNode
}

/**
 * A component of its own, because a hook may not run after the early returns of LayoutNodeView.
 */
function Slot({ node, overrides, render }: SlotProps) {
  const scale = useContext(DesignScaleContext)
  const box = { ...scaleBox(nodeBoxStyle(node), scale), ...overrideOf(overrides.styleOverrides, node) }
  // `render` is called as a plain function, so hooks inside it would belong to this Slot.
  return render(node, applyNavStretch(box, scale))
}

interface FrameProps extends Pick<LayoutNodeViewProps, 'parent' | 'className' | 'style'> {
  node: LayoutNode
  overrides: LayoutOverrides
}

function frameStyle(node: LayoutNode, parent: LayoutNode | undefined, scale: DesignScale): CSSProperties {
  // The rail grows only in height; its width stays at design size whatever sx is.
  if (node.name === 'nav-rail')
    return {
      ...applyNavStretch(scaleBox(nodeBoxStyle(node), { sx: 1, sy: scale.sy }), scale),
      overflow: 'hidden',
    }
  const box = scaledBoxStyle(node, scale)
  if (!node.navSibling || typeof node.x !== 'number') return box
  // The rail is not widened, so its neighbour starts at the unscaled x and takes what remains:
  // with a parent of 400, sx 2 and x 60, that is 800 - 60 = 740. Scaling x would leave a gap of
  // 60.
  return { ...box, left: node.x, width: (parent?.width ?? 0) * scale.sx - node.x }
}

function LayoutFrameView({ node, parent, className, style, overrides }: FrameProps) {
  const scale = useContext(DesignScaleContext)
  const interactive = overrideOf(overrides.interactive, node)
  const injected = overrideOf(overrides.childInjections, node) ?? []
  const children = Array.isArray(node.children) ? node.children : []
  // Later styles win: design box, caller's style, style override, then interactive style. Injected
  // nodes get no scale of their own and use the one this frame was drawn with.
  return (
    <div
      {...pressable(interactive?.onClick)}
      className={className}
      data-tresk-id={node.id}
      data-tresk-name={node.name}
      data-tresk-type={node.type}
      data-control={controlKindOf(node.name)}
      data-nav-sibling={node.navSibling ? 'true' : undefined}
      data-instant-tip={node.tip}
      style={{
        ...frameStyle(node, parent, scale),
        ...style,
        ...overrideOf(overrides.styleOverrides, node),
        ...interactive?.style,
      }}
    >
      {children.map((child, index) => (
        <DesignScaleContext key={child.id ?? index} value={childScale(node, index, scale)}>
          <LayoutNodeView {...overrides} node={child} parent={node} />
        </DesignScaleContext>
      ))}
      {injected.map((child, index) => (
        <LayoutNodeView {...overrides} key={child.id ?? `inj-${index}`} node={child} parent={node} />
      ))}
    </div>
  )
}

/** A navigation rail keeps its items at design size; only its spacer stretches. */
function childScale(node: LayoutNode, index: number, scale: DesignScale): DesignScale {
  const { children = [], height = 0 } = node
  // A rail of 800 at sy 1.2 has 160 to give away. Items are told whether they are the spacer or
  // come after it in list order, not by their y.
  if (node.name === 'nav-rail')
    return {
      sx: 1,
      sy: 1,
      navStretch: height * scale.sy - height,
      navIsSpace: children[index]?.navSpace === true,
      navAfterSpace: children.slice(0, index).some((earlier) => earlier.navSpace),
      navShifted: false,
    }
  // The parent has already moved by the stretch, so its children are marked as shifted; otherwise
  // each level below would move again.
  const wasShifted = scale.navAfterSpace && !scale.navIsSpace && !scale.navShifted
  return wasShifted ? { ...scale, navShifted: true } : scale
}
