import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { clamp } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { startPointerDrag } from '../../../ui/kit/pointer-drag'
import { useLatest } from '../../../ui/use-latest'
import './bgm-window-bar.css'
import { useWaveform } from './use-waveform'

export interface BgmWindowBarProps {
  url: string
  /** Of the whole track, in seconds. */
  duration: number
  /** What of it plays under the film. */
  windowSec: number
  start: number
  onStartChange: (start: number) => void
  onDragStart?: () => void
  onDragEnd?: () => void
}

const KEY_STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1, PageDown: -5, PageUp: 5 }

/** The stretch of the music that is heard, to be dragged along the whole of it. */
export function BgmWindowBar({ url, duration, start, onStartChange, ...props }: BgmWindowBarProps) {
  const { t } = useI18n()
  const bar = useRef<HTMLDivElement>(null)
  const callbacks = useLatest({ onStartChange, onDragEnd: props.onDragEnd })
  const waveform = useWaveform(url)
  const windowSec = clamp(props.windowSec, 0, duration)
  const latest = Math.max(0, duration - windowSec)
  const share = (seconds: number) => (duration > 0 ? Math.min(100, (seconds / duration) * 100) : 0)

  const press = (event: PointerEvent<HTMLElement>) => {
    event.currentTarget.focus()
    props.onDragStart?.()
    startPointerDrag(event, {
      onMove: (across) => {
        const width = bar.current?.clientWidth ?? 0
        if (width && duration) callbacks.current.onStartChange(clamp(start + (across / width) * duration, 0, latest))
      },
      onEnd: () => callbacks.current.onDragEnd?.(),
    })
  }
  const step = (event: KeyboardEvent) => {
    const seconds = KEY_STEPS[event.key]
    if (!seconds) return
    event.preventDefault()
    onStartChange(clamp(start + seconds, 0, latest))
  }
  return (
    <div ref={bar} className="bgm-window">
      <svg viewBox="0 0 96 100" preserveAspectRatio="none" aria-hidden="true">
        <path d={waveform} />
      </svg>
      <div
        className="bgm-window__part"
        role="slider"
        tabIndex={0}
        aria-label={t('aiFilm.sound.bgmWindow')}
        aria-valuemin={0}
        aria-valuemax={Math.round(latest)}
        aria-valuenow={Math.round(start)}
        style={{ left: `${share(Math.min(start, latest))}%`, width: `${duration > 0 ? share(windowSec) : 100}%` }}
        onPointerDown={press}
        onKeyDown={step}
      />
    </div>
  )
}
