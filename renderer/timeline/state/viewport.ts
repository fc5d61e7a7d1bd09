// The scrolled and zoomed part of the timeline: from the pointer to its time, where the view goes, and what is drawn.
import { flushSync } from 'react-dom'
import { clamp } from '../../../common/numbers'
import type { MixTrack } from '../../../common/records/mix-project'
import { pixelsToTicks, secondsToTicks, ticksToPixels } from '../../model/document/time'
import {
  contentEndTicks,
  MAX_PIXELS_PER_SECOND,
  MIN_PIXELS_PER_SECOND,
  TIMELINE_LEFT_INSET,
  TRACK_HEADER_WIDTH,
} from '../../model/document/timeline-layout'
import type { Place } from '../gestures/gesture'
import type { EditorState } from './editor-state'
import type { Playhead } from './playhead'

export const RULER_HEIGHT = 24
const LEFT = TRACK_HEADER_WIDTH + TIMELINE_LEFT_INSET
/** A drag this near to an edge scrolls, faster the nearer it comes. */
const EDGE_PX = 40
const EDGE_STEP_PX = 18
/** What stays free beside a time that is brought into view. */
const REVEAL_MARGIN_PX = 60
/** What lies around the visible part is drawn when the user rests for a moment. */
const MARGIN_DELAY_MS = 80

/** In pixels of the content. */
export interface DrawnPart {
  left: number
  right: number
  top: number
  bottom: number
}
export const FIRST_PART: DrawnPart = { left: 0, right: 1600, top: 0, bottom: 600 }

export interface Viewed {
  state: EditorState
  /** What is drawn of the timeline. */
  part: DrawnPart
}

/** The editor, as far as its view goes. */
interface ViewOwner {
  readonly view: Viewed
  readonly playhead: Playhead
  show: (change: Partial<Viewed>) => void
}

/** The visible part and a quarter around it, in steps of a quarter, so that most scrolling draws nothing anew. */
function withMargin({ left, right, top, bottom }: DrawnPart): DrawnPart {
  const [width, height] = [(right - left) / 4, (bottom - top) / 4]
  const [column, line] = [Math.floor(left / width) - 1, Math.floor(top / height) - 1]
  return {
    left: Math.max(0, column * width),
    right: (column + 7) * width,
    top: line * height,
    bottom: (line + 7) * height,
  }
}

/** Scrolled to a part of a pixel, the browser stays at a whole one. */
const ROUNDING_PX = 2

const covers = (outer: DrawnPart, inner: DrawnPart): boolean =>
  outer.left <= inner.left + ROUNDING_PX &&
  outer.right >= inner.right - ROUNDING_PX &&
  outer.top <= inner.top + ROUNDING_PX &&
  outer.bottom >= inner.bottom - ROUNDING_PX

const edgeStep = (position: number, from: number, to: number): number =>
  (clamp((position - to + EDGE_PX) / EDGE_PX, 0, 1) - clamp((from + EDGE_PX - position) / EDGE_PX, 0, 1)) * EDGE_STEP_PX

export class Viewport {
  /** Scrolls both ways; nothing before the first drawing. */
  area: HTMLElement | null = null
  /** What the pointer rests on; nothing while it is elsewhere on the page. */
  pointed?: { tick: number; track: MixTrack }
  readonly #editor: ViewOwner
  #margin?: ReturnType<typeof setTimeout>

  constructor(editor: ViewOwner) {
    this.#editor = editor
  }

  get #scale(): number {
    return this.#editor.view.state.pixelsPerSecond
  }

  placeOf(x: number, y: number): Place {
    const { left = 0, top = 0 } = this.area?.getBoundingClientRect() ?? {}
    const tick = pixelsToTicks(x - left - LEFT + (this.area?.scrollLeft ?? 0), this.#scale)
    return { x, y, tick, top: y - top - RULER_HEIGHT + (this.area?.scrollTop ?? 0) }
  }

  /** The other way: where on the screen the beginning of a row's clip is seen. */
  pointOf(tick: number, top: number): { x: number; y: number } {
    const { left = 0, top: areaTop = 0 } = this.area?.getBoundingClientRect() ?? {}
    const x = ticksToPixels(tick, this.#scale) - (this.area?.scrollLeft ?? 0)
    return { x: left + LEFT + Math.max(0, x), y: areaTop + RULER_HEIGHT + top - (this.area?.scrollTop ?? 0) }
  }

  /** After scrolling, and when the window has another size. */
  moved(): void {
    const { area } = this
    // A hidden page has no size worth drawing for.
    if (!area || area.clientWidth === 0) return
    const visible = this.#visible(area.scrollLeft)
    const { part } = this.#editor.view
    if (!covers(part, visible)) this.#editor.show({ part: withMargin(visible) })
    else if (!covers(part, withMargin(visible))) this.#drawMarginSoon()
  }

  #visible(left: number): DrawnPart {
    const { scrollTop = 0, clientWidth = 0, clientHeight = 0 } = this.area ?? {}
    return { left, right: left + clientWidth, top: scrollTop, bottom: scrollTop + clientHeight }
  }

  #drawMarginSoon(): void {
    clearTimeout(this.#margin)
    this.#margin = setTimeout(() => {
      if (this.area) this.#editor.show({ part: withMargin(this.#visible(this.area.scrollLeft)) })
    }, MARGIN_DELAY_MS)
  }

  /** Keeps the time under the pointer in place, else the playhead, else the middle. */
  zoomTo(pixelsPerSecond: number, pointerX?: number): void {
    const { area } = this
    const editor = this.#editor
    const next = clamp(pixelsPerSecond, MIN_PIXELS_PER_SECOND, MAX_PIXELS_PER_SECOND)
    if (next === this.#scale || !area) return
    const width = area.clientWidth - LEFT
    const tick = pointerX === undefined ? editor.playhead.tick : this.placeOf(pointerX, 0).tick
    const pointed = ticksToPixels(tick, this.#scale) - area.scrollLeft
    const held = area.scrollLeft + (pointed >= 0 && pointed <= width ? pointed : width / 2)
    const scrollLeft = Math.max(0, area.scrollLeft + held * (next / this.#scale - 1))
    flushSync(() => {
      editor.show({ state: { ...editor.view.state, pixelsPerSecond: next }, part: this.#visible(scrollLeft) })
    })
    // Only now is the content wide enough for it.
    area.scrollLeft = scrollLeft
    this.#drawMarginSoon()
  }

  /** The whole project within the width of the window. */
  fit(): void {
    const end = Math.max(contentEndTicks({ ...this.#editor.view.state.project, duration: 0 }), secondsToTicks(1))
    const width = (this.area?.clientWidth ?? 0) - LEFT - REVEAL_MARGIN_PX
    if (width <= 0) return
    this.zoomTo(width / (end / secondsToTicks(1)))
    if (this.area) this.area.scrollLeft = 0
  }

  /** Turns the page when a time lies outside of the view. */
  reveal(tick: number): void {
    const { area } = this
    if (area && !this.shows(tick)) area.scrollLeft = Math.max(0, ticksToPixels(tick, this.#scale) - REVEAL_MARGIN_PX)
  }

  /** Of a clip that runs out of the view as much as fits, without losing its start. */
  revealEnd(start: number, end: number): void {
    const { area } = this
    if (!area) return
    const [left = 0, right = 0] = [start, end].map((tick) => ticksToPixels(tick, this.#scale))
    const hidden = right + REVEAL_MARGIN_PX - (area.scrollLeft + area.clientWidth - LEFT)
    if (hidden > 0) area.scrollLeft += clamp(left - area.scrollLeft, 0, hidden)
  }

  /** Some part of a stretch of time, or a single one. */
  shows(start: number, end = start): boolean {
    const [left, right] = [start, end].map((tick) => ticksToPixels(tick, this.#scale) - (this.area?.scrollLeft ?? 0))
    return (right ?? 0) >= 0 && (left ?? 0) <= (this.area?.clientWidth ?? 0) - LEFT
  }

  revealRow(top: number, height: number): void {
    const { area } = this
    if (!area) return
    const bottom = area.scrollTop + area.clientHeight - RULER_HEIGHT
    if (top < area.scrollTop) area.scrollTop = top
    else if (top + height > bottom) area.scrollTop += top + height - bottom
  }

  /** True when the view moved on. */
  scrollAtEdge(x: number, y?: number): boolean {
    const { area } = this
    if (!area) return false
    const { left, right, top, bottom } = area.getBoundingClientRect()
    const before = [area.scrollLeft, area.scrollTop]
    const down = y === undefined ? 0 : edgeStep(y, top + RULER_HEIGHT, bottom)
    area.scrollBy(edgeStep(x, left + TRACK_HEADER_WIDTH, right), down)
    return area.scrollLeft !== before[0] || area.scrollTop !== before[1]
  }
}
