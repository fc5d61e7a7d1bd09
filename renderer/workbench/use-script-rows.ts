import { useMemo, useState } from 'react'

const FEWEST_ROWS_BEFORE_ADDING = 3

export function useScriptRows(initialRows: readonly string[]) {
  const [scriptRows, setScriptRows] = useState(initialRows)
  const changes = useMemo(
    () => ({
      resetScriptRows: () => setScriptRows([]),
      updateScriptRow: (index: number, text: string) =>
        setScriptRows((rows) => (index in rows ? rows.with(index, text) : rows)),
      addScriptRow: () =>
        setScriptRows((rows) => {
          const missing = Math.max(0, FEWEST_ROWS_BEFORE_ADDING - rows.length)
          return [...rows, ...Array<string>(missing + 1).fill('')]
        }),
    }),
    [],
  )
  return { scriptRows, setScriptRows, changes }
}
