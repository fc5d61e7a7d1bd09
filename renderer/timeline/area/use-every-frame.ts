import { useEffect, useEffectEvent } from 'react'

/** Calls back before every picture, for as long as it is on. */
export function useEveryFrame(isOn: boolean, callback: () => void): void {
  const call = useEffectEvent(callback)
  useEffect(() => {
    if (!isOn) return
    let frame = requestAnimationFrame(function again() {
      call()
      frame = requestAnimationFrame(again)
    })
    return () => cancelAnimationFrame(frame)
  }, [isOn])
}
