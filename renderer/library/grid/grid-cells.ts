import type { BandRect } from '../selection/band-geometry'

export interface GridCells {
  count: number
  columns: number
  /** Of the first column. */
  left: number
  columnWidth: number
  columnGap: number
  rows: readonly { start: number; end: number }[]
}

/** The cells that a rectangle touches, in reading order. */
export function cellsInRect(
  rect: BandRect,
  { count, columns, left, columnWidth, columnGap, rows }: GridCells,
): number[] {
  const touched: number[] = []
  for (const [row, { start, end }] of rows.entries()) {
    if (end <= rect.top || start >= rect.top + rect.height) continue
    for (let column = 0; column < columns && row * columns + column < count; column++) {
      const cellLeft = left + column * (columnWidth + columnGap)
      if (cellLeft + columnWidth > rect.left && cellLeft < rect.left + rect.width) touched.push(row * columns + column)
    }
  }
  return touched
}
