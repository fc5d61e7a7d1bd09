import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useLatest } from '../../../ui/use-latest'

interface HeldSliderOptions {
  value: number
  onChange: (value: number) => void
  onHold?: () => void
  /** After `onChange`, if there was any. */
  onRelease?: (hasChanged: boolean) => void
}

/** A value that is told only when the user lets go of its slider: players follow it. */
export function useHeldSlider(options: HeldSliderOptions) {
  const [held, setHeld] = useState<number>()
  const release = useRef<AbortController>(undefined)
  useEffect(() => () => release.current?.abort(), [])
  const latest = useLatest({ ...options, held })

  const commit = () => {
    release.current?.abort()
    const { held, value, onChange, onRelease } = latest.current
    if (held === undefined) return
    setHeld(undefined)
    if (held !== value) onChange(held)
    onRelease?.(held !== value)
  }
  const hold = () => {
    if (latest.current.held !== undefined) return
    setHeld(options.value)
    options.onHold?.()
  }
  const holdByPointer = () => {
    release.current?.abort()
    release.current = new AbortController()
    // The slider reports its last value only after this event.
    const end = () => requestAnimationFrame(commit)
    window.addEventListener('pointerup', end, release.current)
    window.addEventListener('pointercancel', end, release.current)
    hold()
  }
  const shown = held ?? options.value
  return {
    shown,
    slider: {
      value: shown,
      onValueChange: setHeld,
      onPointerDown: holdByPointer,
      onKeyDown: ({ key }: KeyboardEvent) => /^(Arrow|Home|End|Page)/.test(key) && hold(),
      onKeyUp: commit,
      onBlur: commit,
    },
  }
}
