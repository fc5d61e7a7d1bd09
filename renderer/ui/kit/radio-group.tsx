/*
 * Ties native radio inputs into one group. The group hands its name, value, disabled state and
 * callback down by context, and the items read them from there, so they may sit at any depth
 * inside it. The chosen value belongs to the caller: a click only reports, and the mark moves when
 * a new value comes down.
 */
import { type ComponentProps, createContext, type ReactNode, useContext, useId } from 'react'
import { classNames } from './class-names'

export type RadioValue = string | number

interface RadioGroupState {
  name: string
  value: RadioValue | undefined
  disabled: boolean
  /**
   * The context cannot know the group's value type. A callback for any type fits a parameter of
   * never, which is why the item has to cast when calling it; nothing checks that its value
   * belongs to the group.
   */
  onChange?: (value: never) => void
}

const RadioGroupContext = createContext<RadioGroupState | null>(null)

export interface RadioGroupProps<Value extends RadioValue> extends ComponentProps<'div'> {
  name?: string
  /**
   * Undefined leaves all items unmarked. Values are compared strictly, so 1 does not match '1'.
   */
  value: Value | undefined
  disabled?: boolean
  onValueChange?: (value: Value) => void
  orientation?: 'vertical' | 'horizontal'
}

export function RadioGroup<Value extends RadioValue>({
  name,
  value,
  disabled = false,
  onValueChange,
  className,
  orientation = 'vertical',
  children,
  ...rest
}: RadioGroupProps<Value>) {
  // The browser groups radios by name, so two unnamed groups must not share one.
  const ownName = useId()
  return (
    <div
      {...rest}
      role="radiogroup"
      className={classNames('ui-radio-group', orientation === 'horizontal' && 'is-horizontal', className)}
    >
      <RadioGroupContext value={{ name: name ?? ownName, value, disabled, onChange: onValueChange }}>
        {children}
      </RadioGroupContext>
    </div>
  )
}

export interface RadioGroupItemProps {
  value: RadioValue
  id?: string
  label: ReactNode
  /** With a description the item becomes a card. */
  description?: ReactNode
  className?: string
  'data-testid'?: string
}

export function RadioGroupItem({ value, id, label, description, className, ...rest }: RadioGroupItemProps) {
  const group = useContext(RadioGroupContext)
  const ownId = useId()
  if (!group) throw new Error('RadioGroupItem 必须在 RadioGroup 内使用')
  // Null counts as no description, while an empty string still makes a card.
  const isCard = description !== undefined && description !== null
  return (
    <label
      className={classNames(isCard ? 'ui-radio-item' : 'opt', group.disabled && 'is-disabled', className)}
      htmlFor={id ?? ownId}
    >
      <input
        type="radio"
        className="radio"
        id={id ?? ownId}
        name={group.name}
        value={value}
        checked={group.value === value}
        disabled={group.disabled}
        data-testid={rest['data-testid']}
        onChange={() => group.onChange?.(value as never)}
      />
      {isCard ? <span className="ui-radio-item__label">{label}</span> : label}
      {isCard && <small>{description}</small>}
    </label>
  )
}
