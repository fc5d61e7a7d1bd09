// Thumbnails of a stretch of a video, with a playhead that can be dragged along them.
import { type PointerEvent, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { clamp } from '../../../common/numbers'
import {
  parseSpriteIndex,
  type SpriteFrame,
  type StoredSpriteIndex,
  spriteFrameAt,
  spriteSheetGeometry,
  spriteSheetUrls,
} from '../../model/document/sprites'
import { classNames } from '../../ui/kit/class-names'
import { useLatest } from '../../ui/use-latest'
import './filmstrip.css'

/**
 * The width aimed at, in pixels. The count is rounded up, so cells come out at 40 or narrower;
 * only a strip wider than 80 × 40 = 3200 pixels gets wider ones.
 */
export const FILMSTRIP_CELL_WIDTH = 40
export const FILMSTRIP_MAX_CELLS = 80
export const FILMSTRIP_HEIGHT = 56

export interface SpriteFilmstripCellProps {
  sheetUrl: string
  spriteIndex: StoredSpriteIndex
  frame: SpriteFrame
  slotWidth: number
}

/** Moves the whole sheet under a small window: the browser then keeps one picture for all cells. */
export function SpriteFilmstripCell({ sheetUrl, spriteIndex, frame, slotWidth }: SpriteFilmstripCellProps) {
  const sheet = spriteSheetGeometry(spriteIndex, frame, slotWidth, FILMSTRIP_HEIGHT)
  return (
    <span className="filmstrip__cell" style={{ width: slotWidth }}>
      <img
        src={sheetUrl}
        alt=""
        draggable={false}
        style={{
          width: sheet.sheetWidth,
          height: sheet.sheetHeight,
          transform: `translate3d(${sheet.offsetX}px, ${sheet.offsetY}px, 0)`,
        }}
      />
    </span>
  )
}

/** Whole pixels that fill the strip exactly; the first cells take what is left over. */
export function filmstripCells(width: number): number[] {
  // Asked this way round, the test also turns away NaN, which would pass `width <= 0`.
  if (!(width > 0)) return []
  const count = clamp(Math.ceil(width / FILMSTRIP_CELL_WIDTH), 1, FILMSTRIP_MAX_CELLS)
  // For 205 pixels there are ceil(205 / 40) = 6 cells of at least 34. They make 204, so one pixel
  // is left and the first cell gets 35. A fraction of a pixel in the width is dropped.
  const least = Math.floor(width / count)
  return Array.from({ length: count }, (_, cell) => (cell < Math.floor(width) - least * count ? least + 1 : least))
}

export interface SpriteFilmstripTrackProps {
  rangeStartMs?: number
  rangeEndMs: number
  currentTimeMs: number
  spriteUrl?: string
  indexJson?: string
  /**
   * Gets a time within the video, not one counted from the start of the stretch.
   */
  onSeekMs?: (timeMs: number) => void
  onSeekBegin?: () => void
  onSeekEnd?: () => void
}

export function SpriteFilmstripTrack({
  rangeStartMs = 0,
  rangeEndMs,
  currentTimeMs,
  spriteUrl,
  indexJson,
  ...seeking
}: SpriteFilmstripTrackProps) {
  const track = useRef<HTMLDivElement>(null)
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    if (!track.current) return
    const observer = new ResizeObserver(([entry]) => setWidth(entry?.contentRect.width ?? 0))
    // The observer reports only later, and without a width there are no cells. Set in a layout
    // effect, this width is drawn before the browser paints.
    setWidth(track.current.clientWidth)
    observer.observe(track.current)
    return () => observer.disconnect()
  }, [])

  const start = Math.max(0, rangeStartMs)
  // At least 1 ms, since the playhead's place is divided by it; an end before the start counts as
  // start + 1.
  const length = Math.max(start + 1, rangeEndMs) - start
  const scrub = useScrubbing(start, length, seeking)
  return (
    <div
      ref={track}
      className={classNames('filmstrip', !spriteUrl && 'filmstrip--empty')}
      data-testid="sprite-filmstrip-track"
      onPointerDown={scrub}
    >
      <FilmstripCells {...{ start, length, width, spriteUrl, indexJson }} />
      <i className="filmstrip__playhead" style={{ left: `${clamp((currentTimeMs - start) / length, 0, 1) * 100}%` }} />
    </div>
  )
}

interface CellsProps {
  start: number
  length: number
  width: number
  spriteUrl?: string
  indexJson?: string
}

function FilmstripCells({ start, length, width, spriteUrl, indexJson }: CellsProps) {
  // The parent draws again with every new time. The time is not among these values, so the cells
  // are kept while the playhead moves.
  const cells = useMemo(() => {
    const index = parseSpriteIndex(indexJson)
    const sheets = spriteSheetUrls(spriteUrl, index)
    const widths = filmstripCells(width)
    return widths.map((slotWidth, cell) => {
      // The middle of the cell's share. With 5 cells from 1000 to 5000 ms, the first one asks for
      // (1000 + 0.1 × 4000) / 1000 = 1.4 seconds.
      const seconds = (start + ((cell + 0.5) / widths.length) * length) / 1000
      const frame = index && sheets[0] ? spriteFrameAt(seconds, index) : undefined
      // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
      if (!index || !frame) return <span key={cell} className="filmstrip__cell" style={{ width: slotWidth }} />
      const sheetUrl = sheets[frame.sheet] ?? sheets[0] ?? ''
      // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
      return <SpriteFilmstripCell key={cell} {...{ sheetUrl, frame, slotWidth }} spriteIndex={index} />
    })
  }, [start, length, width, spriteUrl, indexJson])
  return cells
}

type SeekCallbacks = Pick<SpriteFilmstripTrackProps, 'onSeekMs' | 'onSeekBegin' | 'onSeekEnd'>

/** From a press on the strip on, the pointer seeks wherever it goes. */
function useScrubbing(start: number, length: number, callbacks: SeekCallbacks) {
  // The listeners of a drag outlive many draws. Through this ref they use the newest range and
  // callbacks, not those from the time of the press.
  const latest = useLatest({ start, length, ...callbacks })
  const release = useRef<(() => void) | undefined>(undefined)
  // Taken away in the middle of a drag, the strip drops its window listeners but does not call
  // `onSeekEnd`.
  useLayoutEffect(() => () => release.current?.(), [])

  return (press: PointerEvent<HTMLElement>) => {
    if (press.button !== 0) return
    press.preventDefault()
    press.stopPropagation()
    const strip = press.currentTarget
    const seekTo = ({ clientX }: { clientX: number }) => {
      const { left, width } = strip.getBoundingClientRect()
      if (width > 0)
        latest.current.onSeekMs?.(latest.current.start + clamp((clientX - left) / width, 0, 1) * latest.current.length)
    }
    const end = () => {
      release.current?.()
      latest.current.onSeekEnd?.()
    }
    // A second press during a drag takes over: the listeners of the first go, so only one set is
    // ever active.
    release.current?.()
    const listeners = new AbortController()
    release.current = () => listeners.abort()
    // On the window, so that the drag goes on beyond the strip's edges; the clamp in `seekTo` then
    // holds it at the first or last time.
    window.addEventListener('pointermove', seekTo, listeners)
    window.addEventListener('pointerup', end, listeners)
    window.addEventListener('pointercancel', end, listeners)
    // Before the first seek, so that the owner can stop playback first. The press itself seeks
    // too, without any movement.
    latest.current.onSeekBegin?.()
    seekTo(press)
  }
}
