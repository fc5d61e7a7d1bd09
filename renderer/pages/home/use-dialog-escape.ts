import { useCallback, useEffect, useRef } from 'react'
import { useEscape } from '../../ui/kit/use-escape'
import { useLatest } from '../../ui/use-latest'

const openDialogs = () => document.querySelectorAll('[aria-modal="true"]').length

/** Escape closes a dialog as long as no other one lies above it. */
export function useDialogEscape(onClose: () => void): void {
  const close = useLatest(onClose)
  const level = useRef(0)
  useEffect(() => {
    level.current = openDialogs()
  }, [])
  // Always the same function: it hears the key before the dialogs above, which may be gone once they have heard it.
  useEscape(
    useCallback(() => {
      if (openDialogs() <= level.current) close.current()
    }, [close]),
  )
}
