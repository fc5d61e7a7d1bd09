import type { LayoutNode } from '../../../ui/layout-tree/layout-node'

export type Box = readonly [x: number, y: number, width: number, height: number]

/** A frame at a place of its own; everything in design units. */
export const frame = (
  name: string,
  [x, y, width, height]: Box,
  children: LayoutNode[] = [],
  more: LayoutNode = {},
): LayoutNode => ({ type: 'FRAME', name, x, y, width, height, children, ...more })

/** A frame that stands where the styles of the one around it put it. */
export const part = (name: string, children: LayoutNode[], more: LayoutNode = {}): LayoutNode => ({
  type: 'FRAME',
  name,
  children,
  ...more,
})

export const text = (name: string, characters: string, more: LayoutNode = {}): LayoutNode => ({
  type: 'TEXT',
  name,
  characters,
  ...more,
})

/** One of the design's icons, by its name there. */
export const icon = (svgKey: string, size: number): LayoutNode => ({
  name: 'icon',
  svgKey,
  svgScale: 1,
  width: size,
  height: size,
})
