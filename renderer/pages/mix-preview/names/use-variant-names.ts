/*
 * Keeps the variant names of one task in state and writes each renaming through to storage.
 */
import { useCallback, useState } from 'react'
import {
  loadVariantNames,
  mergeVariantNames,
  type RenamedVariant,
  saveVariantNames,
  variantNamesStorageKey,
} from './variant-names'

const load = (key: string) => ({ key, names: loadVariantNames(key) })

export function useVariantNames(taskId: number | undefined) {
  const key = variantNamesStorageKey(taskId)
  const [held, setHeld] = useState(() => load(key))
  // Setting state during rendering makes React render again at once, so the names of the former
  // task are not shown under a new key.
  if (held.key !== key) setHeld(load(key))
  const { names } = held
  const rename = useCallback(
    (renamed: readonly RenamedVariant[]) => {
      const next = mergeVariantNames(names, renamed)
      saveVariantNames(key, next)
      setHeld({ key, names: next })
    },
    [key, names],
  )
  return { names, rename }
}
