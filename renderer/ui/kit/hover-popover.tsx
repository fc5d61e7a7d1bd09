import { HoverCard } from 'radix-ui'
import { type KeyboardEvent, type ReactElement, type ReactNode, useRef, useState } from 'react'
import { classNames } from './class-names'
import { useOverlayContainer } from './page-overlay'
import { portalLook } from './surface-look'

export interface HoverPopoverProps {
  /** One element that can have the focus; the pop-over opens while pointer or keyboard rests on it. */
  trigger: ReactElement
  /** A function gets a way to close the pop-over. */
  children: ReactNode | ((close: () => void) => ReactNode)
  /** Accessible name of what opens. */
  label?: string
  side?: 'top' | 'right' | 'bottom' | 'left'
  align?: 'start' | 'center' | 'end'
  sideOffset?: number
  /** Milliseconds between the pointer's coming or going and the pop-over's. */
  openDelay?: number
  closeDelay?: number
  /** The trigger has no use of its own: Enter leads into the pop-over, as the down key always does. */
  entersOnPress?: boolean
  /** Given by a caller that also opens it in another way, for example by click. */
  open?: boolean
  onOpenChange?: (open: boolean) => void
  className?: string
  'data-testid'?: string
}

const CONTROLS = ':is(button, input, textarea, a[href], [role="slider"]):not(:disabled)'

/** Leaves the focus where it is, so what it holds can stand beside a text field in use. */
export function HoverPopover({
  trigger,
  children,
  label,
  side = 'bottom',
  align = 'center',
  sideOffset = 6,
  openDelay = 80,
  closeDelay = 160,
  entersOnPress = false,
  open,
  onOpenChange,
  className,
  ...rest
}: HoverPopoverProps) {
  const [origin, setOrigin] = useState<HTMLElement | null>(null)
  const content = useRef<HTMLDivElement>(null)
  const [ownOpen, setOwnOpen] = useState(false)
  const isInside = (target: EventTarget | null) => target instanceof Node && content.current?.contains(target) === true
  const change = (next: boolean) => {
    if (!next && open === undefined && isInside(document.activeElement)) origin?.focus({ preventScroll: true })
    setOwnOpen(next)
    onOpenChange?.(next)
  }

  const enter = (event: KeyboardEvent) => {
    const isPress = entersOnPress && (event.key === 'Enter' || event.key === ' ')
    const first = content.current?.querySelector<HTMLElement>(CONTROLS)
    if (!first || !(event.key === 'ArrowDown' || isPress)) return
    event.preventDefault()
    first.focus()
  }
  // The browser's own order of Tab would lead out at once, since the pop-over lies at the end of the page.
  const goThrough = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || !isInside(document.activeElement)) return
    event.preventDefault()
    const controls = [...(content.current?.querySelectorAll<HTMLElement>(CONTROLS) ?? [])]
    const at = controls.indexOf(document.activeElement as HTMLElement)
    controls.at((at + (event.shiftKey ? -1 : 1)) % controls.length)?.focus()
  }
  return (
    <HoverCard.Root openDelay={openDelay} closeDelay={closeDelay} open={open ?? ownOpen} onOpenChange={change}>
      <HoverCard.Trigger
        asChild
        ref={setOrigin}
        onKeyDown={enter}
        // Going in closes nothing, and coming back opens nothing.
        onBlur={(event) => isInside(event.relatedTarget) && event.preventDefault()}
        onFocus={(event) => isInside(event.relatedTarget) && event.preventDefault()}
      >
        {trigger}
      </HoverCard.Trigger>
      <HoverCard.Portal container={useOverlayContainer()}>
        <HoverCard.Content
          {...rest}
          ref={content}
          role={label ? 'group' : undefined}
          aria-label={label}
          className={classNames('pop', portalLook(origin), className)}
          side={side}
          align={align}
          sideOffset={sideOffset}
          collisionPadding={8}
          onKeyDown={goThrough}
          // A press on a trigger that only opens must not close.
          onPointerDownOutside={(event) => {
            if (entersOnPress && origin?.contains(event.target as Node)) event.preventDefault()
          }}
        >
          {typeof children === 'function' ? children(() => change(false)) : children}
        </HoverCard.Content>
      </HoverCard.Portal>
    </HoverCard.Root>
  )
}
