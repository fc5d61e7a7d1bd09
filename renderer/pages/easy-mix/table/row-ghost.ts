/** A double of the row that follows the pointer. The table's variables come along, so it looks the same outside. */
export function createRowDragGhost(row: HTMLElement): HTMLElement {
  const { left, top, width, height } = row.getBoundingClientRect()
  const table = row.closest<HTMLElement>('.easy-mix-table')
  const ghost = document.createElement('div')
  ghost.className = `${table?.className ?? ''} easy-mix-row-ghost`
  ghost.inert = true
  if (table) ghost.style.cssText = table.style.cssText
  Object.assign(ghost.style, { width: `${Math.round(width)}px`, height: `${Math.round(height)}px` })
  const copy = row.cloneNode(true) as HTMLElement
  copy.classList.remove('easy-mix-shot-row--dragging', 'easy-mix-shot-row--drop-target')
  copy.removeAttribute('data-shot-id')
  ghost.append(copy)
  placeDragGhost(ghost, left, top)
  return ghost
}

export const placeDragGhost = (ghost: HTMLElement, left: number, top: number): void => {
  ghost.style.transform = `translate3d(${Math.round(left)}px, ${Math.round(top)}px, 0)`
}
