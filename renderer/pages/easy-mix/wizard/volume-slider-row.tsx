import { useEffect, useRef, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { RangeSlider } from '../../../ui/kit/range-slider'
import { useLatest } from '../../../ui/use-latest'

interface VolumeSliderRowProps {
  label: string
  value: number
  onChange: (value: number) => void
  'data-testid'?: string
}

/** Tells its value only when the user lets go: players follow it. */
export function VolumeSliderRow({ label, value, onChange, ...rest }: VolumeSliderRowProps) {
  const [shown, setShown] = useState(value)
  const release = useRef<AbortController>(undefined)
  useEffect(() => {
    if (!release.current) setShown(value)
  }, [value])
  useEffect(() => () => release.current?.abort(), [])
  const latest = useLatest({ shown, value, onChange })
  const commit = () => {
    release.current?.abort()
    release.current = undefined
    const { shown, value, onChange } = latest.current
    if (shown !== value) onChange(shown)
  }
  const hold = () => {
    release.current?.abort()
    release.current = new AbortController()
    // The slider reports its last value only after this event.
    const end = () => requestAnimationFrame(commit)
    window.addEventListener('pointerup', end, release.current)
    window.addEventListener('pointercancel', end, release.current)
  }
  return (
    <div className="easy-mix-finish__row" data-testid={rest['data-testid']}>
      <span>{label}</span>
      <RangeSlider
        value={shown}
        aria-label={label}
        onValueChange={(next) => setShown(clamp(Math.round(next), 0, 100))}
        onPointerDown={hold}
        onKeyUp={commit}
        onBlur={commit}
      />
      <output className="num">{shown}</output>
    </div>
  )
}
