export interface ItemSelection<Id> {
  ids: ReadonlySet<Id>
  /** Where a range begins. */
  anchor: Id | null
}

export interface ClickModifiers {
  toggle: boolean
  range: boolean
}

export const NO_SELECTION: ItemSelection<never> = { ids: new Set(), anchor: null }

export const selectOnly = <Id>(id: Id): ItemSelection<Id> => ({ ids: new Set([id]), anchor: id })

/** `listed` holds all items in the order of the grid. */
export function selectByClick<Id>(
  selection: ItemSelection<Id>,
  id: Id,
  listed: readonly Id[],
  { toggle, range }: ClickModifiers,
): ItemSelection<Id> {
  if (toggle) {
    const ids = new Set(selection.ids)
    if (!ids.delete(id)) ids.add(id)
    return { ids, anchor: id }
  }
  const { anchor } = selection
  const start = range && anchor !== null ? listed.indexOf(anchor) : -1
  // A search may have taken the anchor off the screen.
  if (start < 0) return selectOnly(id)
  const [from = 0, to = 0] = [start, listed.indexOf(id)].sort((a, b) => a - b)
  return { ids: new Set(listed.slice(from, to + 1)), anchor }
}

export const selectByBand = <Id>(
  selection: ItemSelection<Id>,
  touched: readonly Id[],
  additive: boolean,
): ItemSelection<Id> => ({
  ids: new Set(additive ? [...selection.ids, ...touched] : touched),
  anchor: touched[0] ?? (additive ? selection.anchor : null),
})

/** The item that an arrow key leads to, in a grid of so many columns. */
export function neighbourOf<Id>(listed: readonly Id[], from: Id | null, key: string, columns: number): Id | undefined {
  const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[key]
  if (step === undefined) return undefined
  const at = from === null ? -1 : listed.indexOf(from)
  if (at < 0) return listed[0]
  return listed[at + step] ?? listed[at]
}
