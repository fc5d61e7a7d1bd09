/*
 * Gives every table row its ids and makes the rows that the design lacks. The screen,
 * cloneTableRow and ScriptRow all take ids from rowIds, so a copied row and its editable cells
 * find each other by index alone.
 */
import type { LayoutNode } from '../../../ui/layout-tree/layout-node'
import {
  DESIGN_ROW_IDS,
  LABEL_CELL,
  LABEL_CELL_IDS,
  LINE_CELL,
  LINE_CELL_IDS,
  ROW_DIVIDER_STROKE,
  SCENE_CELL,
  SCENE_CELL_IDS,
} from '../design/script-content'

const FIRST_ROW_TOP = 2
const ROW_HEIGHT = 220
const ROW_GAP = 1

export interface RowIds {
  row: string
  label: string
  line: string
  scene: string
}

/** The design brings the first three rows; the others are copies. */
export const rowIds = (index: number): RowIds => ({
  row: DESIGN_ROW_IDS[index] ?? `row-clone-${index}`,
  label: LABEL_CELL_IDS[index] ?? `row-${index}-label`,
  line: LINE_CELL_IDS[index] ?? `row-${index}-text`,
  scene: SCENE_CELL_IDS[index] ?? `row-${index}-scene`,
})

/**
 * Walks the whole subtree, since ids must not occur twice. Editable cells get their id by name,
 * other ids a suffix such as "-r3", and nodes without an id stay without one.
 */
function copyNode(node: LayoutNode, index: number): LayoutNode {
  const { label, line, scene } = rowIds(index)
  const cellId = { [LABEL_CELL]: label, [LINE_CELL]: line, [SCENE_CELL]: scene }[node.name ?? '']
  return {
    ...node,
    id: cellId ?? (node.id && `${node.id}-r${index}`),
    children: node.children?.map((child) => copyNode(child, index)),
  }
}

/**
 * Index 3 lands at 2 + 3 * 221 = 665, just below the third row's end at 663. The row's own id has
 * to come after the spread, or the suffixed template id would win.
 */
export const cloneTableRow = (template: LayoutNode, index: number): LayoutNode => ({
  ...copyNode(template, index),
  id: rowIds(index).row,
  y: FIRST_ROW_TOP + index * (ROW_HEIGHT + ROW_GAP),
  tableRow: true,
  strokes: [ROW_DIVIDER_STROKE],
})
