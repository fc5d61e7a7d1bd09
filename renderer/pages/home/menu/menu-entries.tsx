import { createContext, type KeyboardEvent, type ReactNode, type Ref, useContext } from 'react'
import { classNames } from '../../../ui/kit/class-names'

const CloseContext = createContext<() => void>(() => {})

export interface MenuEntriesProps {
  label: string
  onClose: () => void
  ref?: Ref<HTMLDivElement>
  children: ReactNode
}

const entriesOf = (menu: HTMLElement | null) => [...(menu?.querySelectorAll<HTMLElement>('[role=menuitem]') ?? [])]

export const focusFirstEntry = (menu: HTMLElement | null) => entriesOf(menu)[0]?.focus()

/** The entries of a menu that comes with the pointer and leaves the focus alone; the keyboard can walk through them. */
export function MenuEntries({ label, onClose, ref, children }: MenuEntriesProps) {
  const move = (event: KeyboardEvent<HTMLElement>) => {
    if (event.key === 'Escape') event.preventDefault()
    if (event.key === 'Escape' || event.key === 'Tab') onClose()
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    if (!step) return
    event.preventDefault()
    const entries = entriesOf(event.currentTarget)
    const index = entries.indexOf(document.activeElement as HTMLElement)
    entries.at((index + step) % entries.length)?.focus()
  }
  return (
    <div ref={ref} className="menu" role="menu" aria-label={label} tabIndex={-1} onKeyDown={move}>
      <CloseContext value={onClose}>{children}</CloseContext>
    </div>
  )
}

export interface MenuEntryProps {
  icon: ReactNode
  danger?: boolean
  /** Called when the menu has closed. */
  onSelect: () => void
  children: ReactNode
}

export function MenuEntry({ icon, danger = false, onSelect, children }: MenuEntryProps) {
  const close = useContext(CloseContext)
  return (
    <button
      type="button"
      role="menuitem"
      className={classNames(danger && 'is-danger')}
      onClick={() => {
        close()
        onSelect()
      }}
    >
      {icon}
      {children}
    </button>
  )
}
