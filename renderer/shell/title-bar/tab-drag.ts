export const HOME_TAB_KEY = 'home'
export const TAB_DRAG_THRESHOLD_PX = 4
export const TAB_EDGE_SCROLL_ZONE_PX = 28
export const TAB_EDGE_SCROLL_STEP_PX = 16

const DRAGGING_BODY_CLASS = 'is-page-tab-dragging'

/** A copy of the tab that follows the pointer. It must never be found in the tab's place. */
function makeGhost(tab: HTMLElement): HTMLElement {
  const ghost = tab.cloneNode(true) as HTMLElement
  for (const copy of [ghost, ...ghost.querySelectorAll('*')])
    for (const name of ['data-tab-key', 'data-testid']) copy.removeAttribute(name)
  const { width, height } = tab.getBoundingClientRect()
  ghost.classList.add('page-tab--ghost')
  Object.assign(ghost.style, { width: `${width}px`, height: `${height}px` })
  ghost.inert = true
  // Inside the surface it keeps the light or dark look.
  const surface = tab.closest('.app-surface') ?? document.body
  surface.append(ghost)
  return ghost
}

/** How many of the other tabs lie left of the pointer. */
function dropIndex(strip: HTMLElement, key: string, x: number): number {
  const others = [...strip.querySelectorAll<HTMLElement>('[data-tab-key]')].filter(
    ({ dataset }) => dataset.tabKey !== key,
  )
  const next = others.findIndex((tab) => {
    const { left, width } = tab.getBoundingClientRect()
    return left + width / 2 >= x
  })
  return next < 0 ? others.length : next
}

function scrollAtEdge(strip: HTMLElement, x: number) {
  const { left, right } = strip.getBoundingClientRect()
  if (x <= left + TAB_EDGE_SCROLL_ZONE_PX) strip.scrollLeft -= TAB_EDGE_SCROLL_STEP_PX
  else if (x >= right - TAB_EDGE_SCROLL_ZONE_PX) strip.scrollLeft += TAB_EDGE_SCROLL_STEP_PX
}

/** The click that ends a drag selects nothing. It comes at once or, from another element, not at all. */
function swallowNextClick() {
  const swallow = (event: Event) => event.stopPropagation()
  window.addEventListener('click', swallow, { capture: true, once: true })
  setTimeout(() => window.removeEventListener('click', swallow, true))
}

export interface TabDrag {
  key: string
  tab: HTMLElement
  strip: HTMLElement
  /** The press may still become a click; the drag starts with the first real move. */
  onStart: () => void
  onReorder: (key: string, index: number) => void
  onEnd: () => void
}

/** Follows one press until it ends, and answers what ends it early. */
export function followTabDrag(press: PointerEvent, { key, tab, strip, onStart, onReorder, onEnd }: TabDrag) {
  const { left, top } = tab.getBoundingClientRect()
  const listeners = new AbortController()
  let ghost: HTMLElement | undefined
  let reported: number | undefined

  const start = () => {
    document.body.classList.add(DRAGGING_BODY_CLASS)
    onStart()
    return makeGhost(tab)
  }
  const move = (event: PointerEvent) => {
    const [dx, dy] = [event.clientX - press.clientX, event.clientY - press.clientY]
    if (!ghost && Math.hypot(dx, dy) < TAB_DRAG_THRESHOLD_PX) return
    ghost ??= start()
    event.preventDefault()
    ghost.style.translate = `${Math.round(left + dx)}px ${Math.round(top + dy)}px`
    scrollAtEdge(strip, event.clientX)
    const index = dropIndex(strip, key, event.clientX)
    if (index === reported) return
    reported = index
    onReorder(key, index)
  }
  const end = () => {
    if (listeners.signal.aborted) return
    listeners.abort()
    if (!ghost) return
    ghost.remove()
    document.body.classList.remove(DRAGGING_BODY_CLASS)
    swallowNextClick()
    onEnd()
  }
  const ofThisPointer = (then: (event: PointerEvent) => void) => (event: PointerEvent) => {
    if (event.pointerId === press.pointerId) then(event)
  }
  const { signal } = listeners
  window.addEventListener('pointermove', ofThisPointer(move), { signal })
  window.addEventListener('pointerup', ofThisPointer(end), { signal })
  window.addEventListener('pointercancel', ofThisPointer(end), { signal })
  window.addEventListener('blur', end, { signal })
  window.addEventListener('keydown', (event) => event.key === 'Escape' && end(), { signal })
  return end
}
