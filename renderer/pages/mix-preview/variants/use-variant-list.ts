import { useCallback, useMemo, useState } from 'react'
import { useStateOf } from '../use-state-of'
import type { RankedVariants } from './duplicate-rates'

/** By how many variants the list grows. */
export const VARIANT_PAGE_SIZE = 50

/** Whole percents, both included. */
export interface PercentRange {
  min: number
  max: number
}

const ANY_RATE: PercentRange = { min: 0, max: 100 }
const NONE: ReadonlySet<string> = new Set()

/** Which variants are listed, how many of them are shown, and which are ticked. */
export function useVariantList({ variants, rates }: RankedVariants, count: number) {
  const [range, setRange] = useState(ANY_RATE)
  const listed = useMemo(
    () =>
      variants.filter(({ id }) => {
        const overall = rates.get(id)?.overall
        return overall === undefined || (overall >= range.min && overall <= range.max)
      }),
    [variants, rates, range],
  )
  const [pages, changePages] = useStateOf(listed, 1)
  const shown = useMemo(() => listed.slice(0, pages * VARIANT_PAGE_SIZE), [listed, pages])
  const showMore = useCallback(() => changePages((now) => now + 1), [changePages])

  // Ids stand for places in the list: another batch of the same size keeps its ticks.
  const [ticked, changeTicked] = useStateOf(count, NONE)
  const chosen = useMemo(() => listed.filter(({ id }) => ticked.has(id)), [listed, ticked])
  const toggle = useCallback(
    (id: string) =>
      changeTicked((now) => {
        const next = new Set(now)
        if (!next.delete(id)) next.add(id)
        return next
      }),
    [changeTicked],
  )
  const toggleAll = () => {
    const ids = new Set(listed.map(({ id }) => id))
    const isAll = chosen.length === listed.length
    changeTicked((now) => new Set(isAll ? [...now].filter((id) => !ids.has(id)) : [...now, ...ids]))
  }
  return {
    range,
    setRange,
    listed,
    shown,
    hasMore: shown.length < listed.length,
    showMore,
    ticked,
    chosen,
    toggle,
    toggleAll,
  }
}
