import { useLayoutEffect, useRef } from 'react'

/** The value of the last render, for callbacks that run later and must not restart when it changes. */
export function useLatest<Value>(value: Value) {
  const latest = useRef(value)
  useLayoutEffect(() => {
    latest.current = value
  })
  return latest
}
