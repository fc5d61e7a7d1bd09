import { clamp } from '../../common/numbers'

export { inPool } from '../../common/in-pool'

/** How many files are uploaded at once. */
export function uploadConcurrency(): number {
  const wanted = Number(process.env.QUORIX_UPLOAD_CONCURRENCY || Number.NaN)
  return clamp(Number.isNaN(wanted) ? 4 : Math.trunc(wanted), 2, 6)
}

/**
 * As `inPool`, for works of two halves: while an item is finished, its successor is begun. `begin` answers what
 * finishes the item, and must not fail.
 */
export async function inPipeline<T, R>(
  items: readonly T[],
  size: number,
  begin: (item: T, index: number) => Promise<() => Promise<R>>,
): Promise<R[]> {
  const results: R[] = new Array(items.length)
  const waiting = items.entries()
  const beginNext = () => {
    const { value } = waiting.next()
    return value && { index: value[0], begun: begin(value[1], value[0]) }
  }
  const worker = async () => {
    for (let current = beginNext(); current; ) {
      const finish = await current.begun
      const next = beginNext()
      results[current.index] = await finish()
      current = next
    }
  }
  await Promise.all(Array.from({ length: Math.min(size, items.length) }, worker))
  return results
}
