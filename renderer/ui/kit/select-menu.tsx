/*
 * A select field made of a button and a pop-over list. The caller holds the value; the component
 * holds only whether the list is wanted open. Opening moves the focus into the list, from where
 * keys move it between the enabled options, and pressing one closes the list and reports its
 * value. The focused option is read from the document each time, not kept in state.
 */
import { Check, ChevronDown } from 'lucide-react'
import { Popover } from 'radix-ui'
import { type KeyboardEvent, useRef, useState } from 'react'
import { classNames } from './class-names'
import { useFieldLinks } from './field'
import { useOverlayContainer } from './page-overlay'
import { portalLook } from './surface-look'

export interface SelectOption<Value extends string | number> {
  value: Value
  label: string
  disabled?: boolean
}

export interface SelectMenuProps<Value extends string | number> {
  /**
   * Undefined, or a value that no option has, shows the placeholder.
   */
  value: Value | undefined
  options: readonly SelectOption<Value>[]
  onChange: (value: Value) => void
  className?: string
  disabled?: boolean
  fullWidth?: boolean
  placeholder?: string
  'aria-label'?: string
}

/**
 * Takes the focused index and the last one, and gives the index to go to. Both arrows wrap around.
 * An index of -1, when no option has the focus, leads down to the first and up to the last.
 */
const STEPS: Partial<Record<string, (index: number, last: number) => number>> = {
  ArrowDown: (index, last) => (index === last ? 0 : index + 1),
  ArrowUp: (index, last) => (index <= 0 ? last : index - 1),
  Home: () => 0,
  End: (_index, last) => last,
}

/** Moves through the options that can be chosen: by arrow, or to the next one that starts with the typed letter. */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  // Disabled options are left out before counting, so the indexes are not those of the options
  // property.
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=option]:enabled')]
  const index = options.indexOf(document.activeElement as HTMLElement)
  const step = STEPS[event.key]
  let target = step && options[step(index, options.length - 1)]
  // Named keys such as Tab or Enter have longer names and pass through. Space is left alone
  // because it presses the focused option.
  if (!step && event.key.length === 1 && event.key !== ' ') {
    const starts = (option: HTMLElement) => option.textContent.toLowerCase().startsWith(event.key.toLowerCase())
    // With the focus on index 2 of 5, it looks at 3 and 4 first, then from 0 on. Typing the same
    // letter again therefore goes round all its matches.
    target = options.slice(index + 1).find(starts) ?? options.find(starts)
  }
  if (!target) return
  // Reached only when the focus really moves; it keeps arrows, Home and End from scrolling the
  // list as well.
  event.preventDefault()
  target.focus()
}

export function SelectMenu<Value extends string | number>({
  value,
  options,
  onChange,
  className,
  disabled = false,
  fullWidth = false,
  placeholder,
  'aria-label': label,
}: SelectMenuProps<Value>) {
  const [wantsOpen, setOpen] = useState(false)
  // Filled before the list can first be drawn, since the menu starts closed; the list's look is
  // taken from it.
  const trigger = useRef<HTMLButtonElement>(null)
  const current = options.find((option) => option.value === value)
  // A field that becomes disabled while its list is open closes it.
  const open = wantsOpen && !disabled
  const choose = (chosen: Value) => {
    // Closing comes first, and choosing the current option again still reports it.
    setOpen(false)
    onChange(chosen)
  }
  return (
    <Popover.Root open={open} onOpenChange={setOpen}>
      <Popover.Trigger
        {...useFieldLinks()}
        ref={trigger}
        className={classNames('ui-select__trigger', fullWidth && 'w-full', className)}
        data-testid="ui-select"
        aria-haspopup="listbox"
        aria-label={label}
        disabled={disabled}
        onKeyDown={(event) => {
          // Enter and Space need no handling, as they already click the button.
          if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
          event.preventDefault()
          setOpen(true)
        }}
      >
        <span className={classNames('cut', !current && 'is-placeholder')}>{current?.label ?? placeholder}</span>
        <ChevronDown className="i i-14" />
      </Popover.Trigger>
      <Popover.Portal container={useOverlayContainer()}>
        <Popover.Content
          className={classNames('pop menu ui-select__list scroll', portalLook(trigger.current))}
          role="listbox"
          aria-label={label}
          align="start"
          sideOffset={4}
          collisionPadding={8}
          onKeyDown={moveFocus}
          onOpenAutoFocus={(event) => {
            const list = event.currentTarget as HTMLElement
            const start = list.querySelector<HTMLElement>('[aria-selected=true]:enabled, [role=option]:enabled')
            // If no option can be chosen, the library places the focus as usual; otherwise its own
            // move is stopped so that the option keeps it.
            if (!start) return
            event.preventDefault()
            start.focus()
          }}
        >
          {options.map((option) => (
            <button
              key={option.value}
              type="button"
              role="option"
              className={option === current ? 'is-selected' : undefined}
              aria-selected={option === current}
              aria-disabled={option.disabled}
              disabled={option.disabled}
              onClick={() => choose(option.value)}
            >
              <span className="cut">{option.label}</span>
              {option === current && (
                <span className="end">
                  <Check className="i i-14" />
                </span>
              )}
            </button>
          ))}
        </Popover.Content>
      </Popover.Portal>
    </Popover.Root>
  )
}
