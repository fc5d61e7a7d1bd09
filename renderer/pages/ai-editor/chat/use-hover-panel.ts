import { type RefObject, useCallback, useEffect, useRef, useState } from 'react'
import { useEscape } from '../../../ui/kit/use-escape'

const CLOSE_DELAY_MS = 220

/** A panel that stays open while the pointer rests on it or on what opened it, and on the way between the two. */
export function useHoverPanel(panel: RefObject<HTMLElement | null>) {
  const [isOpen, setOpen] = useState(false)
  const closing = useRef<number>(undefined)
  const hold = useCallback(() => window.clearTimeout(closing.current), [])
  const open = useCallback(() => {
    hold()
    setOpen(true)
  }, [hold])
  const closeSoon = useCallback(() => {
    hold()
    closing.current = window.setTimeout(() => setOpen(false), CLOSE_DELAY_MS)
  }, [hold])
  useEffect(() => hold, [hold])
  useEscape(() => setOpen(false), isOpen)
  useEffect(() => {
    if (!isOpen) return
    const press = ({ target }: MouseEvent) => {
      if (!(target instanceof Node && panel.current?.contains(target))) setOpen(false)
    }
    document.addEventListener('mousedown', press)
    return () => document.removeEventListener('mousedown', press)
  }, [isOpen, panel])
  return { isOpen, open, hold, closeSoon }
}
