import type { LayoutNode } from './layout-node'

/** The node itself, or the first one below it with this id. */
export function findLayoutNode(node: LayoutNode | undefined, id: string): LayoutNode | undefined {
  if (!node || node.id === id) return node
  for (const child of node.children ?? []) {
    const found = findLayoutNode(child, id)
    if (found) return found
  }
  return undefined
}
