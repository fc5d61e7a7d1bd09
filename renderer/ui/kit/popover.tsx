/*
 * Wraps the Radix pop-over so that its content lands in the overlay of the surrounding page and
 * takes its look from the place of its trigger. The portal moves the content out of the trigger's
 * surroundings, so the look has to be worked out from the trigger element.
 */
import { Popover as Radix } from 'radix-ui'
import { type ReactElement, type ReactNode, useState } from 'react'
import { classNames } from './class-names'
import { useOverlayContainer } from './page-overlay'
import { portalLook } from './surface-look'

export interface PopoverProps {
  /** One button; it opens and closes the pop-over. */
  trigger: ReactElement
  /** Accessible name of what opens. */
  label: string
  children: ReactNode
  side?: 'top' | 'right' | 'bottom' | 'left'
  align?: 'start' | 'center' | 'end'
  /**
   * Left out, Radix keeps the state itself; once given, the caller must follow onOpenChange or
   * nothing opens or closes.
   */
  open?: boolean
  onOpenChange?: (open: boolean) => void
  className?: string
  /** Stacking level, where the usual one of menus does not fit. */
  zIndex?: number
  'data-testid'?: string
}

export function Popover({
  trigger,
  label,
  children,
  side = 'bottom',
  align = 'start',
  open,
  onOpenChange,
  className,
  zIndex,
  ...rest
}: PopoverProps) {
  // State instead of a ref: setting it draws again, so a pop-over that is open from the start also
  // gets its look.
  const [origin, setOrigin] = useState<HTMLElement | null>(null)
  return (
    <Radix.Root open={open} onOpenChange={onOpenChange}>
      <Radix.Trigger asChild ref={setOrigin}>
        {trigger}
      </Radix.Trigger>
      <Radix.Portal container={useOverlayContainer()}>
        <Radix.Content
          {...rest}
          className={classNames('pop', portalLook(origin), className)}
          style={{ zIndex }}
          aria-label={label}
          side={side}
          align={align}
          sideOffset={6}
          collisionPadding={8}
        >
          {children}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  )
}
