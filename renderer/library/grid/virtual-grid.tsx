import { useVirtualizer } from '@tanstack/react-virtual'
import { type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { scrollerOf } from '../../ui/kit/scroller-of'
import type { BandRect } from '../selection/band-geometry'
import { cellsInRect } from './grid-cells'
import './virtual-grid.css'

export interface VirtualGridHandle {
  columns: () => number
  scrollToIndex: (index: number, align?: 'auto' | 'center') => void
  /** The entries that a rectangle in the scroller's content touches, drawn or not. */
  indexesInRect: (rect: BandRect) => number[]
}

export interface VirtualGridProps<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string | number
  renderItem: (item: Item, index: number) => ReactNode
  /** More width makes more columns, not wider cards. */
  minColumnWidth: number
  columnGap: number
  rowGap: number
  /** About how high a card of this width is; what is drawn is measured. */
  cardHeight: (width: number) => number
  ref?: Ref<VirtualGridHandle>
}

/** A grid of cards that draws only the rows near the visible part. It must stand in an element of class "scroll". */
export function VirtualGrid<Item>({
  items,
  keyOf,
  renderItem,
  minColumnWidth,
  columnGap,
  rowGap,
  cardHeight,
  ref,
}: VirtualGridProps<Item>) {
  const grid = useRef<HTMLDivElement>(null)
  const [{ width, top }, setBox] = useState({ width: 0, top: 0 })
  const columns = Math.max(1, Math.floor((width + columnGap) / (minColumnWidth + columnGap)))
  const columnWidth = (width - columnGap * (columns - 1)) / columns

  useLayoutEffect(() => {
    const [element, scroller] = [grid.current, scrollerOf(grid.current)]
    if (!element || !scroller) return
    const measure = () => {
      const box = element.getBoundingClientRect()
      // Without a size the page is not laid out, which is no reason to draw anew.
      if (!box.width) return
      const above = Math.round(box.top - scroller.getBoundingClientRect().top + scroller.scrollTop)
      setBox((now) => (now.width === box.width && now.top === above ? now : { width: box.width, top: above }))
    }
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    observer.observe(scroller)
    return () => observer.disconnect()
  }, [])

  const rows = useVirtualizer({
    count: width ? Math.ceil(items.length / columns) : 0,
    getScrollElement: () => scrollerOf(grid.current),
    estimateSize: () => cardHeight(columnWidth),
    gap: rowGap,
    overscan: 2,
    scrollMargin: top,
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another width gives every row another height
  useLayoutEffect(() => {
    rows.measure()
    // Only a row whose size changes is measured again by itself; the others would keep the estimate and overlap.
    for (const row of grid.current?.children ?? []) rows.measureElement(row as HTMLDivElement)
  }, [columnWidth, rows])

  useImperativeHandle(
    ref,
    () => ({
      columns: () => columns,
      scrollToIndex: (index, align = 'auto') => rows.scrollToIndex(Math.floor(index / columns), { align }),
      indexesInRect: (rect) => {
        const left =
          (grid.current?.getBoundingClientRect().left ?? 0) -
          (scrollerOf(grid.current)?.getBoundingClientRect().left ?? 0)
        return cellsInRect(rect, {
          count: items.length,
          columns,
          left,
          columnWidth,
          columnGap,
          rows: rows.measurementsCache,
        })
      },
    }),
    [columns, columnWidth, columnGap, items.length, rows],
  )

  return (
    <div ref={grid} className="virtual-grid" style={{ height: rows.getTotalSize() }}>
      {rows.getVirtualItems().map(({ index: row, start, key }) => (
        <div
          key={key}
          ref={rows.measureElement}
          data-index={row}
          className="virtual-grid__row"
          style={{
            transform: `translateY(${start - top}px)`,
            gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
            columnGap,
          }}
        >
          {items.slice(row * columns, (row + 1) * columns).map((item, column) => (
            <Cell key={keyOf(item)}>{renderItem(item, row * columns + column)}</Cell>
          ))}
        </div>
      ))}
    </div>
  )
}

const Cell = ({ children }: { children: ReactNode }) => children
