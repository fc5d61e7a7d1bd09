import { useEffect } from 'react'

const RETRY_MS = 5000

/** Tries again by itself for as long as that is needed; what is on screen stays meanwhile. */
export function useQuietRetry(needed: boolean, load: (quietly: boolean) => Promise<void>): void {
  useEffect(() => {
    if (!needed) return
    let timer: number | undefined
    let ended = false
    const wait = () => {
      if (!ended) timer = window.setTimeout(() => void load(true).then(wait), RETRY_MS)
    }
    wait()
    return () => {
      ended = true
      window.clearTimeout(timer)
    }
  }, [needed, load])
}
