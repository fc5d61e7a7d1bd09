import { type KeyboardEvent, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../../common/numbers'
import { classNames } from '../../ui/kit/class-names'
import { PageOverlayPortal } from '../../ui/kit/page-overlay'
import type { Playable } from './playable'
import { usePlayable } from './use-playable'
import './seek-bar.css'

/** Least time between two seeks while the pointer is dragged. */
export const SEEK_THROTTLE_MS = 150
/** A pointer that stands still for this long is about to click. */
const REST_MS = 30
const STEP_SECONDS = 1
const PAGE_SECONDS = 5

export interface SeekBarProps {
  playable: Playable
  label: string
  disabled?: boolean
  /** One step of the arrow keys; a second with Shift. */
  frameSeconds?: number
  /** Called beside every seek of the playable. */
  onSeek?: (seconds: number) => void
  /** While dragged, the place under the pointer in seconds. */
  onPreview?: (seconds: number | undefined) => void
  className?: string
}

export function SeekBar({ playable, label, disabled = false, className, ...options }: SeekBarProps) {
  const bar = useRef<HTMLDivElement>(null)
  const drag = useSeekDrag(playable, bar, options)
  const { frameSeconds = 1 / 30, onSeek } = options
  const percent = usePlayable(playable, ({ time, duration }) => Math.round(clamp(time / duration || 0, 0, 1) * 100))

  // Moved with every picture, which is no reason to draw the page anew.
  useLayoutEffect(() => {
    const move = () => {
      const { time, duration } = playable
      const share = drag.fraction.current ?? (duration > 0 ? clamp(time / duration, 0, 1) : 0)
      bar.current?.style.setProperty('--seek-progress', `${share * 100}%`)
    }
    move()
    return playable.subscribe(move)
  }, [playable, drag.fraction])

  const step = (event: KeyboardEvent) => {
    const short = event.shiftKey ? STEP_SECONDS : frameSeconds
    const steps: Partial<Record<string, number>> = {
      ArrowLeft: playable.time - short,
      ArrowDown: playable.time - short,
      ArrowRight: playable.time + short,
      ArrowUp: playable.time + short,
      PageDown: playable.time - PAGE_SECONDS,
      PageUp: playable.time + PAGE_SECONDS,
      Home: 0,
      End: playable.duration,
    }
    const wanted = steps[event.key]
    if (wanted === undefined || playable.duration <= 0) return
    event.preventDefault()
    const seconds = clamp(wanted, 0, playable.duration)
    playable.seek(seconds)
    onSeek?.(seconds)
  }
  return (
    <div className={classNames('seek-bar', disabled && 'is-disabled', className)} data-testid="mix-preview-seekbar">
      <div
        ref={bar}
        className="seek-bar__slider"
        role="slider"
        tabIndex={disabled ? -1 : 0}
        aria-label={label}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
        aria-disabled={disabled || undefined}
        onKeyDown={disabled ? undefined : step}
        {...(disabled ? {} : drag.handlers)}
      >
        <i className="seek-bar__fill" data-testid="mix-preview-seek-fill" />
        <i className="seek-bar__thumb" data-testid="mix-preview-seek-thumb" />
      </div>
      {drag.isDragging && (
        <PageOverlayPortal>
          <div className="seek-bar__guard" data-testid="mix-preview-seek-guard" />
        </PageOverlayPortal>
      )}
    </div>
  )
}

type DragOptions = Pick<SeekBarProps, 'onSeek' | 'onPreview'>

function useSeekDrag(playable: Playable, bar: { current: HTMLElement | null }, { onSeek, onPreview }: DragOptions) {
  const [isDragging, setDragging] = useState(false)
  /** Of the place under the dragged pointer. */
  const fraction = useRef<number | undefined>(undefined)
  const lastSeek = useRef(0)
  const rest = useRef(0)

  const stop = () => {
    fraction.current = undefined
    setDragging(false)
    onPreview?.(undefined)
  }
  const end = useRef(stop)
  end.current = stop
  useEffect(() => {
    if (!isDragging) return
    // The bar may miss the end of a drag that leaves the window.
    const leave = () => end.current()
    window.addEventListener('blur', leave)
    return () => window.removeEventListener('blur', leave)
  }, [isDragging])
  useEffect(() => () => clearTimeout(rest.current), [])

  const fractionAt = ({ clientX }: PointerEvent) => {
    const { left = 0, width = 0 } = bar.current?.getBoundingClientRect() ?? {}
    return width > 0 ? clamp((clientX - left) / width, 0, 1) : 0
  }
  const seek = () => {
    if (fraction.current === undefined || playable.duration <= 0) return
    const seconds = fraction.current * playable.duration
    lastSeek.current = performance.now()
    playable.seek(seconds)
    onSeek?.(seconds)
  }
  const follow = (event: PointerEvent) => {
    fraction.current = fractionAt(event)
    bar.current?.style.setProperty('--seek-progress', `${fraction.current * 100}%`)
    onPreview?.(fraction.current * playable.duration)
  }
  const handlers = {
    onPointerDown(event: PointerEvent) {
      if (event.button !== 0 || playable.duration <= 0) return
      clearTimeout(rest.current)
      event.currentTarget.setPointerCapture(event.pointerId)
      setDragging(true)
      follow(event)
      seek()
    },
    onPointerMove(event: PointerEvent) {
      if (fraction.current !== undefined) {
        follow(event)
        if (performance.now() - lastSeek.current >= SEEK_THROTTLE_MS) seek()
        return
      }
      clearTimeout(rest.current)
      const seconds = fractionAt(event) * playable.duration
      rest.current = window.setTimeout(() => playable.expect?.(seconds), REST_MS)
    },
    onPointerUp(event: PointerEvent) {
      if (fraction.current === undefined) return
      const last = fraction.current
      follow(event)
      // A click without a move has its picture already.
      if (fraction.current !== last || performance.now() - lastSeek.current >= SEEK_THROTTLE_MS) seek()
      stop()
    },
    onPointerLeave: () => clearTimeout(rest.current),
    onPointerCancel: stop,
  }
  return { isDragging, fraction, handlers }
}
