// Dropped materials fly from the pointer to the places that they will take.
import { clamp } from '../../../../common/numbers'
import { translate } from '../../../i18n/translate'
import type { EasyMixLocalVideo } from '../document/records'
import './drop-flight.css'

const DURATION_MS = 460
const EASING = 'cubic-bezier(0.22, 1, 0.36, 1)'
const START_SCALE = 0.86
const STRIP_GAP = 4
const RAIL_GAP = 6
const RAIL_WIDTH = 56
const RAIL_THUMB = { width: 42, height: 72 }

export interface DropFlight {
  /** Material cell of a row, or the material column of the compare panel. */
  cell: HTMLElement
  /** Where the drop happened, in the window. */
  point: { x: number; y: number }
  videos: readonly EasyMixLocalVideo[]
  /** How many the shot has already. */
  held: number
  thumb: { width: number; height: number }
  /** Where the page draws above itself. */
  container: HTMLElement
  onLanded: () => void
}

interface Course {
  area: DOMRect
  size: { width: number; height: number }
  placeOf: (slot: number) => { left: number; top: number }
}

/** Along the strip of a table row. */
function stripCourse({ cell, thumb: size, held, videos }: DropFlight): Course {
  const strip = cell.querySelector<HTMLElement>('.easy-mix-materials__strip')
  const pitch = size.width + STRIP_GAP
  if (strip) strip.scrollLeft = (held + videos.length) * pitch - strip.clientWidth
  const area = (strip ?? cell).getBoundingClientRect()
  const top = (area.height - size.height) / 2
  return { area, size, placeOf: (slot) => ({ left: slot * pitch - (strip?.scrollLeft ?? 0), top }) }
}

/** Down the rail of the compare panel. */
function railCourse({ cell, held, videos }: DropFlight): Course {
  const rail = cell.querySelector<HTMLElement>('.easy-mix-compare__locals-rail')
  const box = cell.querySelector<HTMLElement>('.easy-mix-compare__locals-rail-scroll')
  const known = cell.querySelector('.easy-mix-compare__locals-rail-select')?.getBoundingClientRect()
  const size = known ? { width: known.width, height: known.height } : RAIL_THUMB
  const pitch = size.height + RAIL_GAP
  if (box) box.scrollTop = (held + videos.length) * pitch - box.clientHeight
  const { right, top, height } = cell.getBoundingClientRect()
  const area = (box ?? rail)?.getBoundingClientRect() ?? new DOMRect(right - RAIL_WIDTH, top, RAIL_WIDTH, height)
  const left = box ? RAIL_GAP : (area.width - size.width) / 2
  return { area, size, placeOf: (slot) => ({ left, top: RAIL_GAP + slot * pitch - (box?.scrollTop ?? 0) }) }
}

function makeGhost({ coverUrl, name }: EasyMixLocalVideo, { width, height }: Course['size']): HTMLElement {
  const ghost = document.createElement('span')
  ghost.className = 'easy-mix-flight__ghost'
  Object.assign(ghost.style, { width: `${width}px`, height: `${height}px` })
  if (coverUrl) ghost.style.backgroundImage = `url(${JSON.stringify(coverUrl)})`
  else ghost.textContent = name || translate('easyMix.col.video')
  return ghost
}

const staggerMs = (count: number): number => (count > 1 ? Math.min(24, Math.max(10, Math.floor(360 / (count - 1)))) : 0)

/** Answers what ends the flight at once. Either way it lands exactly once. */
export function startDropFlight(flight: DropFlight): () => void {
  const { cell, point, videos, held, container, onLanded } = flight
  const isCompare = cell.classList.contains('easy-mix-compare__mix-block')
  const { area, size, placeOf } = isCompare ? railCourse(flight) : stripCourse(flight)
  const layer = document.createElement('div')
  layer.className = 'easy-mix-flight'
  Object.assign(layer.style, {
    left: `${area.left}px`,
    top: `${area.top}px`,
    width: `${area.width}px`,
    height: `${area.height}px`,
  })
  const inside = ({ left, top }: { left: number; top: number }) => {
    const x = clamp(left, 0, Math.max(0, area.width - size.width))
    const y = clamp(top, 0, Math.max(0, area.height - size.height))
    return `translate(${Math.round(x)}px, ${Math.round(y)}px)`
  }
  const start = inside({ left: point.x - area.left - size.width / 2, top: point.y - area.top - size.height / 2 })
  const rests = matchMedia('(prefers-reduced-motion: reduce)').matches
  const stagger = rests ? 0 : staggerMs(videos.length)
  const ghosts = videos.map((video, index) => {
    const ghost = makeGhost(video, size)
    ghost.style.zIndex = String(videos.length - index)
    layer.append(ghost)
    return ghost
  })
  container.append(layer)

  let hasLanded = false
  const land = () => {
    if (hasLanded) return
    hasLanded = true
    onLanded()
    // The thumbnails are drawn below before their doubles go.
    requestAnimationFrame(() => requestAnimationFrame(() => layer.remove()))
  }
  const moves = ghosts.map((ghost, index) => {
    const steps = [`${start} scale(${START_SCALE})`, `${inside(placeOf(held + index))} scale(1)`]
    const timing = { duration: rests ? 0 : DURATION_MS, easing: EASING, delay: index * stagger, fill: 'both' } as const
    return ghost.animate({ transform: steps }, timing).finished
  })
  void Promise.allSettled(moves).then(land)
  return land
}
