import { HoverCard } from 'radix-ui'
import { type ReactElement, type ReactNode, useState } from 'react'
import { classNames } from './class-names'
import { useOverlayContainer } from './page-overlay'
import { portalLook } from './surface-look'

export interface HoverPopoverProps {
  /** One element that can have the focus; the pop-over opens while pointer or keyboard rests on it. */
  trigger: ReactElement
  children: ReactNode
  /** Accessible name of what opens. */
  label?: string
  side?: 'top' | 'right' | 'bottom' | 'left'
  align?: 'start' | 'center' | 'end'
  sideOffset?: number
  /** Milliseconds between the pointer's coming or going and the pop-over's. */
  openDelay?: number
  closeDelay?: number
  /** Given by a caller that also opens it in another way, for example by click. */
  open?: boolean
  onOpenChange?: (open: boolean) => void
  className?: string
  'data-testid'?: string
}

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
  open,
  onOpenChange,
  className,
  ...rest
}: HoverPopoverProps) {
  const [origin, setOrigin] = useState<HTMLElement | null>(null)
  return (
    <HoverCard.Root openDelay={openDelay} closeDelay={closeDelay} open={open} onOpenChange={onOpenChange}>
      <HoverCard.Trigger asChild ref={(element) => setOrigin(element)}>
        {trigger}
      </HoverCard.Trigger>
      <HoverCard.Portal container={useOverlayContainer()}>
        <HoverCard.Content
          {...rest}
          role={label ? 'group' : undefined}
          aria-label={label}
          className={classNames('pop', portalLook(origin), className)}
          side={side}
          align={align}
          sideOffset={sideOffset}
          collisionPadding={8}
        >
          {children}
        </HoverCard.Content>
      </HoverCard.Portal>
    </HoverCard.Root>
  )
}
