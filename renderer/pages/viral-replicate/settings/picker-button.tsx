/*
 * Draws a button with an icon, a label and the current value, and opens a popover with choices
 * that the caller renders. The open state lives here, so the content gets a function to close it.
 */
import { ChevronDown } from 'lucide-react'
import { type ReactElement, type ReactNode, useState } from 'react'
import { Popover } from '../../../ui/kit/popover'
import './picker-button.css'

interface PickerButtonProps {
  label: string
  value: string
  icon: ReactElement
  /** Accessible name of what opens. */
  menuLabel: string
  align: 'start' | 'end'
  onOpen?: () => void
  /**
   * Content that ignores the argument stays open after a choice, which suits menus with several
   * settings.
   */
  children: (close: () => void) => ReactNode
}

/** A setting with its value; the choices open above it, as wide as the form. */
export function PickerButton({ label, value, icon, menuLabel, align, onOpen, children }: PickerButtonProps) {
  const [open, setOpen] = useState(false)
  // The popover reports opening and closing here, and onOpen is called for opening alone. The
  // close function given to the content sets the state directly.
  const change = (opens: boolean) => {
    setOpen(opens)
    if (opens) onOpen?.()
  }
  return (
    <div className="ai-film-picker-wrap">
      <Popover
        open={open}
        onOpenChange={change}
        label={menuLabel}
        side="top"
        align={align}
        className="ai-film-picker"
        trigger={
          <button type="button" className="ai-film-picker-button">
            {icon}
            <small>{label}</small>
            <b className="cut num" title={value}>
              {value}
            </b>
            <ChevronDown className="i i-14" />
          </button>
        }
      >
        {children(() => setOpen(false))}
      </Popover>
    </div>
  )
}
