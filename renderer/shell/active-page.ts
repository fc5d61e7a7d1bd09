import { useCallback, useSyncExternalStore } from 'react'
import { MIX_EDIT_TAB_PREFIX } from './page-model'

// Pages that stay mounted while hidden, and key handlers outside any component, ask here whether they are on screen.
let activeKey: string | null = null
const listeners = new Set<() => void>()

const isEditorKey = (key: string | null) => key === 'mix-edit' || (key?.startsWith(MIX_EDIT_TAB_PREFIX) ?? false)

/** Written by the application shell alone. */
export function setActivePage(key: string | null): void {
  if (key === activeKey) return
  activeKey = key
  for (const listener of [...listeners]) listener()
}

export function subscribeActivePage(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The bare "mix-edit" stands for any timeline editor. */
export function isActivePage(key: string): boolean {
  return key === activeKey || (key === 'mix-edit' && isEditorKey(activeKey))
}

export function isMixEditActive(key?: string): boolean {
  return key === undefined ? isEditorKey(activeKey) : key === activeKey
}

/** Exactly this page; the bare "mix-edit" stands for itself only. */
export function useIsActivePage(key: string): boolean {
  return useSyncExternalStore(
    subscribeActivePage,
    useCallback(() => key === activeKey, [key]),
  )
}
