import { type ReactNode, useRef, useState } from 'react'
import { HoverPopover } from '../../../ui/kit/hover-popover'
import { focusFirstEntry, MenuEntries } from '../menu/menu-entries'

const CLOSE_DELAY_MS = 120
/** A click so soon after the pointer came is meant to open the menu that has just opened by itself. */
const SAME_GESTURE_MS = 300

export interface NavFlyoutMenuProps {
  title: string
  icon: ReactNode
  /** Above the entries. */
  header?: ReactNode
  children: ReactNode
}

/** A menu that comes with the pointer. Opened by keyboard it takes the focus, and stays open as long as it has it. */
export function NavFlyoutMenu({ title, icon, header, children }: NavFlyoutMenuProps) {
  const [open, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  const menu = useRef<HTMLDivElement>(null)
  const hoveredAt = useRef(0)
  const hasFocus = () => menu.current?.contains(document.activeElement) ?? false

  const close = () => {
    if (hasFocus()) button.current?.focus()
    setOpen(false)
  }
  const toggle = (byKeyboard: boolean) => {
    setOpen(!open || performance.now() - hoveredAt.current < SAME_GESTURE_MS)
    if (byKeyboard && !open) requestAnimationFrame(() => focusFirstEntry(menu.current))
  }
  const trigger = (
    <button
      ref={button}
      type="button"
      className="ib"
      title={title}
      aria-label={title}
      aria-haspopup="menu"
      aria-expanded={open}
      // Focus alone opens nothing, or a click would open the menu and close it at once.
      onFocus={(event) => event.preventDefault()}
      onPointerEnter={() => {
        hoveredAt.current = performance.now()
      }}
      onClick={({ detail }) => toggle(detail === 0)}
    >
      {icon}
    </button>
  )
  return (
    <HoverPopover
      trigger={trigger}
      side="top"
      align="start"
      openDelay={0}
      closeDelay={CLOSE_DELAY_MS}
      open={open}
      onOpenChange={(next) => (next || !hasFocus()) && setOpen(next)}
    >
      {header}
      <MenuEntries ref={menu} label={title} onClose={close}>
        {children}
      </MenuEntries>
    </HoverPopover>
  )
}
