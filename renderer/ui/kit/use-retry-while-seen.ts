import { createContext, type RefObject, useContext, useEffect } from 'react'
import { useLatest } from '../use-latest'

const RETRY_MS = 10_000

/** Whether the service answers at all. Asked before each try, since every try shows that it loads, and what fails. */
export const ServiceCheck = createContext<() => Promise<boolean>>(async () => true)

/** Whoever sees what failed need not press the button: the net is often back before that. */
export function useRetryWhileSeen(box: RefObject<HTMLElement | null>, retry: (() => void) | undefined): void {
  const isServiceThere = useContext(ServiceCheck)
  const latest = useLatest(retry)
  const canRetry = retry !== undefined
  useEffect(() => {
    if (!canRetry) return
    const isSeen = () => !document.hidden && box.current?.checkVisibility({ visibilityProperty: true })
    const tryAgain = async () => {
      if (isSeen() && (await isServiceThere()) && isSeen()) latest.current?.()
    }
    const timer = setInterval(tryAgain, RETRY_MS)
    window.addEventListener('focus', tryAgain)
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', tryAgain)
    }
  }, [box, canRetry, isServiceThere, latest])
}
