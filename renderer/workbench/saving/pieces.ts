// The browser takes ten times as long to write one record of some megabytes as to write the same in smaller ones.

/** Of a timeline, some 250 KB. */
const ITEMS_IN_PIECE = 200

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null

/** The very same value when nothing in it changes. */
function withFields(value: object, change: (field: unknown) => unknown): unknown {
  const fields = value as Record<string, unknown>
  let changed = fields
  for (const name in fields) {
    const field = change(fields[name])
    if (field === fields[name]) continue
    if (changed === fields) changed = (Array.isArray(value) ? [...value] : { ...value }) as Record<string, unknown>
    changed[name] = field
  }
  return changed
}

/** A JSON document with only the lengths of its innermost lists of records, and all that they hold, one after another. */
export function takeApart(document: unknown): { outline: unknown; pieces: unknown[][] } {
  const items: unknown[] = []
  const empty = (value: unknown): unknown => {
    if (!isObject(value)) return value
    const emptied = withFields(value, empty)
    if (emptied !== value || !Array.isArray(value) || !isObject(value[0])) return emptied
    for (const item of value) items.push(item)
    // Marks the place of a list and tells its length: a JSON document has no such number of its own.
    return BigInt(value.length)
  }
  const outline = empty(document)
  const pieces: unknown[][] = []
  while (items.length) pieces.push(items.splice(0, ITEMS_IN_PIECE))
  return { outline, pieces }
}

export function putTogether(outline: unknown, pieces: readonly unknown[][]): unknown {
  const items = pieces.flat()
  const fill = (value: unknown): unknown => {
    if (typeof value === 'bigint') return items.splice(0, Number(value))
    return isObject(value) ? withFields(value, fill) : value
  }
  return fill(outline)
}
