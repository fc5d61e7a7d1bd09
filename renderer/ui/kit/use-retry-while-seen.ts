import { createContext, type RefObject, useContext, useEffect } from 'react'
import { useLatest } from '../use-latest'

const RETRY_MS = 10_000

/** Whether the service answers at all. Asked before each try, since a try costs more. */
export const ServiceCheck = createContext<() => Promise<boolean>>(async () => true)

/** Nobody asked for a quiet one: until it succeeds, what is on screen stays, and nothing is told. */
export type Retry = (quietly: boolean) => void

/** Whoever sees what failed need not press the button: the net is often back before that. */
export function useRetryWhileSeen(box: RefObject<HTMLElement | null>, retry: Retry | undefined): void {
  const isServiceThere = useContext(ServiceCheck)
  const latest = useLatest(retry)
  const canRetry = retry !== undefined
  useEffect(() => {
    if (!canRetry) return
    const isSeen = () => !document.hidden && box.current?.checkVisibility({ visibilityProperty: true })
    const tryAgain = async () => {
      if (isSeen() && (await isServiceThere()) && isSeen()) latest.current?.(true)
    }
    const timer = setInterval(tryAgain, RETRY_MS)
    window.addEventListener('focus', tryAgain)
    return () => {
      clearInterval(timer)
      window.removeEventListener('focus', tryAgain)
    }
  }, [box, canRetry, isServiceThere, latest])
}
