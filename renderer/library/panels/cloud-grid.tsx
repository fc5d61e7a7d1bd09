import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useMemo, useRef } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import type { useFolderFileDrop } from '../../task-center/use-folder-file-drop'
import { classNames } from '../../ui/kit/class-names'
import { VirtualGrid, type VirtualGridHandle } from '../grid/virtual-grid'
import { RubberBand } from '../selection/rubber-band'
import { useItemSelection } from '../selection/use-item-selection'
import { useRubberBandSelection } from '../selection/use-rubber-band-selection'
import { useSelectAllKey } from '../selection/use-select-all-key'

export interface LeadingCard {
  key: string
  card: ReactNode
}

/** Of a grid that stands outside the editor. */
export interface CloudGridLook {
  className: string
  minColumnWidth: number
  columnGap: number
  rowGap: number
  /** Of a card's texts, below its picture. */
  textHeight: number
}

export interface CloudGridProps {
  items: readonly CloudItem[]
  /** Stand before the items: what is still on its way. */
  leading: readonly LeadingCard[]
  /** Says everything when there is no card at all. */
  empty: ReactNode
  selection: ReturnType<typeof useCloudGridSelection>
  renderItem: (item: CloudItem) => ReactNode
  /** Pictures of the cards: 3 / 4 for films, 1 for sounds. */
  ratio: number
  /** Selects by band. */
  active: boolean
  folderId: number
  fileDrop?: ReturnType<typeof useFolderFileDrop>
  onBlankMenu: (event: MouseEvent) => void
  onDelete?: () => void
  testId: string
  look?: CloudGridLook
  /** Takes the focus over from a card that goes away. Not beside a timeline, which hears the same keys. */
  keepsFocus?: boolean
  /** The page is about these cards, so Ctrl+A anywhere on it means them. */
  ownsPage?: boolean
  /** Below the cards. */
  children?: ReactNode
}

const EDITOR_LOOK: CloudGridLook = {
  className: 'library-panel__grid',
  minColumnWidth: 84,
  columnGap: 10,
  rowGap: 10,
  textHeight: 20,
}

/** Selection of a grid, made beside it, since menus and drags read it too. */
export function useCloudGridSelection(items: readonly CloudItem[], cellsBefore: number, beside?: readonly number[]) {
  const grid = useRef<VirtualGridHandle>(null)
  const listed = useMemo(() => items.map(({ id }) => id), [items])
  const selection = useItemSelection({ listed, beside, grid, cellsBefore })
  /** What the drag of a card takes along: the whole selection, when the card belongs to it. */
  const draggedWith = (item: CloudItem): readonly CloudItem[] =>
    selection.selected.has(item.id) ? items.filter(({ id }) => selection.selected.has(id)) : [item]
  return { ...selection, grid, listed, cellsBefore, draggedWith }
}

/** The content of one cloud folder, with everything that selects in it. */
export function CloudGrid(props: CloudGridProps) {
  const { items, leading, empty, selection, renderItem, ratio, active, folderId, fileDrop, onBlankMenu } = props
  const { className, textHeight, ...measures } = props.look ?? EDITOR_LOOK
  const container = useRef<HTMLDivElement>(null)
  const { grid, listed, cellsBefore } = selection
  const { rect } = useRubberBandSelection<number>({
    containerRef: container,
    itemSelector: '[data-cloud-item]',
    getItemId: (card) => Number(card.dataset.cloudItemId),
    enabled: active,
    rebindKey: folderId,
    onSelection: selection.onBand,
    onClear: selection.clear,
    idsInRect: (band) =>
      (grid.current?.indexesInRect(band) ?? []).flatMap((index) => listed[index - cellsBefore] ?? []),
  })
  useSelectAllKey(container, selection.selectAll, props.ownsPage ?? false)
  const hadFocus = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: a card can only go away with other items
  useEffect(() => {
    if (props.keepsFocus && hadFocus.current && document.activeElement === document.body)
      container.current?.focus({ preventScroll: true })
  }, [items])
  const onKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    if (event.target instanceof HTMLInputElement || selection.onGridKey(event)) return
    if ((event.key !== 'Delete' && event.key !== 'Backspace') || !selection.selected.size || !props.onDelete) return
    // The timeline hears the same key.
    event.preventDefault()
    props.onDelete()
  }
  const cells = [...leading, ...items]
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the cards in it are the controls; the grid takes the keys that mean all of them
    <div
      {...fileDrop?.dropHandlers}
      ref={container}
      className={classNames(
        className,
        'scroll',
        ratio === 1 && `${className}--square`,
        fileDrop?.dropFolderId === folderId && 'is-file-drop-active',
      )}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: as above
      tabIndex={0}
      data-testid={props.testId}
      onKeyDown={onKeyDown}
      onFocus={() => {
        hadFocus.current = true
      }}
      onBlur={(event) => {
        // A dialog about the card gives the focus back to it.
        hadFocus.current = !event.relatedTarget || event.relatedTarget.closest('[aria-modal="true"]') !== null
      }}
      onContextMenu={(event) => {
        if (event.target instanceof Element && event.target.closest('[data-cloud-item], button')) return
        event.preventDefault()
        onBlankMenu(event)
      }}
    >
      <RubberBand rect={rect} />
      {cells.length === 0 && empty}
      <VirtualGrid
        ref={grid}
        items={cells}
        keyOf={(cell) => ('card' in cell ? cell.key : cell.id)}
        renderItem={(cell) => ('card' in cell ? cell.card : renderItem(cell))}
        {...measures}
        cardHeight={(width) => width / ratio + textHeight}
      />
      {props.children}
    </div>
  )
}
