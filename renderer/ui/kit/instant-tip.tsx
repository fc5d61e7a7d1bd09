import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { classNames } from './class-names'
import { portalLook } from './surface-look'

const GAP = 6
const WINDOW_MARGIN = 8
const SIDES = ['top', 'bottom', 'left', 'right'] as const
type Side = (typeof SIDES)[number]
const OPPOSITE: Record<Side, Side> = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' }

export function findInstantTipTarget(target: EventTarget | null): HTMLElement | null {
  return target instanceof Element ? target.closest<HTMLElement>('[data-instant-tip]') : null
}

function preferredSide(target: Element): Side {
  const named = target.closest<HTMLElement>('[data-instant-tip-side]')?.dataset.instantTipSide
  return SIDES.find((side) => side === named) ?? 'bottom'
}

/** Beside the target on the wished side, or on the other one where the window ends; never outside the window. */
function placeTip(target: DOMRect, tip: DOMRect, wished: Side): CSSProperties {
  const room: Record<Side, number> = {
    top: target.top - GAP - tip.height,
    left: target.left - GAP - tip.width,
    bottom: window.innerHeight - target.bottom - GAP - tip.height,
    right: window.innerWidth - target.right - GAP - tip.width,
  }
  const side = room[wished] < WINDOW_MARGIN && room[OPPOSITE[wished]] > room[wished] ? OPPOSITE[wished] : wished
  const beside = side === 'left' || side === 'right'
  const left = beside
    ? side === 'left'
      ? room.left
      : target.right + GAP
    : target.left + (target.width - tip.width) / 2
  const top = beside ? target.top + (target.height - tip.height) / 2 : side === 'top' ? room.top : target.bottom + GAP
  const within = (value: number, size: number, whole: number) =>
    Math.max(WINDOW_MARGIN, Math.min(value, whole - size - WINDOW_MARGIN))
  return {
    left: within(left, tip.width, window.innerWidth),
    top: within(top, tip.height, window.innerHeight),
  }
}

/** Shows the text of `data-instant-tip` as soon as the pointer rests on an element, or the keyboard reaches it. */
export function InstantTipLayer() {
  const [target, setTarget] = useState<HTMLElement | null>(null)

  useEffect(() => {
    const follow = (event: Event) => setTarget(findInstantTipTarget(event.target))
    const hide = () => setTarget(null)
    const followFocus = (event: FocusEvent) => {
      if (event.target instanceof Element && event.target.matches(':focus-visible')) follow(event)
    }
    const stop = new AbortController()
    const { signal } = stop
    document.addEventListener('pointerover', follow, { signal })
    document.addEventListener('focusin', followFocus, { signal })
    document.documentElement.addEventListener('pointerleave', hide, { signal })
    for (const name of ['pointerdown', 'keydown', 'scroll', 'wheel', 'focusout'])
      document.addEventListener(name, hide, { signal, capture: true, passive: true })
    window.addEventListener('blur', hide, { signal })
    return () => stop.abort()
  }, [])

  const text = target?.dataset.instantTip
  return target && text ? createPortal(<Tip key={text} target={target} text={text} />, document.body) : null
}

function Tip({ target, text }: { target: HTMLElement; text: string }) {
  const tip = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState<CSSProperties>()
  useLayoutEffect(() => {
    if (!tip.current) return
    setPlace(placeTip(target.getBoundingClientRect(), tip.current.getBoundingClientRect(), preferredSide(target)))
  }, [target])
  return (
    <div ref={tip} role="tooltip" className={classNames('instant-tip', portalLook(target))} style={place}>
      {text}
    </div>
  )
}
