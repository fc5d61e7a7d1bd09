import { useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { widestScriptLine } from './line-widths'

/**
 * Pixels of the widest line as it was read. Typing does not count: a column that moved below the pointer would take the
 * click that leaves the line.
 */
export function useWidestLine(shots: readonly TaskShot[], loads: number): number {
  const [known, setKnown] = useState(() => ({ loads, widest: widestScriptLine(shots) }))
  if (known.loads !== loads) setKnown({ loads, widest: widestScriptLine(shots) })
  return known.widest
}
