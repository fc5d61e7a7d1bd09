import { useEffect, useRef, useState } from 'react'

const MOST_RETRIES = 4
const RETRY_STEP_MS = 800

/** A finished film may take a moment to reach its storage: an address that fails is asked again, each time as a new one. */
export function useRetriedUrl(src: string, enabled: boolean) {
  const [stamp, setStamp] = useState(0)
  const [hasFailed, setFailed] = useState(false)
  const retries = useRef(0)
  const timer = useRef(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another film begins anew
  useEffect(() => {
    setStamp(0)
    setFailed(false)
    retries.current = 0
    return () => clearTimeout(timer.current)
  }, [src])

  const retry = () => {
    setFailed(false)
    setStamp(Date.now())
  }
  const onError = () => {
    if (!enabled || retries.current >= MOST_RETRIES) return setFailed(true)
    retries.current += 1
    clearTimeout(timer.current)
    timer.current = window.setTimeout(retry, RETRY_STEP_MS * retries.current)
  }
  const onCanPlay = () => {
    retries.current = 0
    setFailed(false)
  }
  const url = stamp ? `${src}${src.includes('?') ? '&' : '?'}_retry=${stamp}` : src
  return { url, hasFailed, retry, handlers: { onError, onCanPlay } }
}
