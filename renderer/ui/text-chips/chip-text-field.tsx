import {
  type KeyboardEvent,
  type MouseEvent,
  type Ref,
  type RefObject,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { classNames } from '../kit/class-names'
import { useLatest } from '../use-latest'
import { colorChips } from './chip-colors'
import './chip-text-field.css'
import { editorPlainText, placeCaretAtOffset, rangeOf, selectionIn, selectText } from './field-text'
import { cutAtChips, type TextChip } from './text-chips'
import { useWholeChips } from './use-whole-chips'

export interface ChipTextFieldHandle {
  focus: () => void
  /** The field's text up to the caret; nothing while there is none in the field. */
  textBeforeCaret: () => string | undefined
  /** As if typed: it can be undone, and is reported. */
  replaceText: (start: number, end: number, text: string) => void
  selectText: (start: number, end: number) => void
  /** Where a character stands in the window. */
  placeOf: (offset: number) => DOMRect
}

export interface ChipTextFieldProps {
  value: string
  onChange: (text: string) => void
  /** The chips of a text, in order. */
  findChips: (text: string) => TextChip[]
  onChipClick?: (chip: TextChip) => void
  /** The pointer has come to a chip, or gone from all of them. */
  onChipHover?: (chip: TextChip | undefined) => void
  /** After every input, once it is reported. */
  onInput?: () => void
  onKeyDown?: (event: KeyboardEvent) => void
  /** The field is left, or the pointer puts the caret somewhere. */
  onCaretTaken?: () => void
  label: string
  placeholder?: string
  disabled?: boolean
  className?: string
  ref?: Ref<ChipTextFieldHandle>
  /** The element that is edited. */
  fieldRef?: RefObject<HTMLDivElement | null>
}

/**
 * A text field of several lines that marks parts of its text. The text itself stays one plain text, which only the
 * browser edits, so input methods, undo and selection work as everywhere; the marks lie behind it.
 */
export function ChipTextField(props: ChipTextFieldProps) {
  const {
    value,
    findChips,
    onChipClick,
    onChipHover,
    onKeyDown,
    onCaretTaken,
    label,
    placeholder,
    disabled = false,
    className,
    ref,
  } = props
  const ownField = useRef<HTMLDivElement>(null)
  const field = props.fieldRef ?? ownField
  const marks = useRef<HTMLDivElement>(null)
  // Also holds what is still being composed, and line breaks at the end, which are not reported.
  const [shown, setShown] = useState(value)
  const chips = useMemo(() => findChips(shown), [findChips, shown])
  const latest = useLatest(props)
  const composing = useRef(false)

  useLayoutEffect(() => {
    const element = field.current
    if (!element || composing.current || editorPlainText(element) === value) return
    element.textContent = value
    setShown(value)
    if (document.activeElement === element) placeCaretAtOffset(element, value.length)
  }, [value, field])
  useLayoutEffect(() => (field.current ? colorChips(field.current, chips) : undefined), [chips, field])
  useWholeChips(
    field,
    useMemo(() => chips.filter(({ isOpen }) => !isOpen), [chips]),
  )

  const takeInput = () => {
    const element = field.current
    if (!element) return
    setShown(element.textContent)
    if (composing.current) return
    latest.current.onChange(editorPlainText(element))
    latest.current.onInput?.()
  }

  useImperativeHandle(ref, () => ({
    focus: () => field.current?.focus(),
    textBeforeCaret() {
      const selection = field.current && selectionIn(field.current)
      return selection && selection.anchor === selection.focus
        ? field.current?.textContent.slice(0, selection.focus)
        : undefined
    },
    replaceText(start, end, text) {
      if (!field.current) return
      field.current.focus()
      selectText(field.current, start, end)
      document.execCommand('insertText', false, text)
    },
    selectText(start, end) {
      if (field.current) selectText(field.current, start, end)
    },
    placeOf: (offset) =>
      (field.current ? rangeOf(field.current, offset, offset + 1) : new Range()).getBoundingClientRect(),
  }))

  const chipAt = ({ clientX, clientY }: MouseEvent): TextChip | undefined => {
    const isUnder = ({ left, right, top, bottom }: DOMRect) =>
      left <= clientX && clientX <= right && top <= clientY && clientY <= bottom
    const index = [...(marks.current?.querySelectorAll('mark') ?? [])].findIndex((mark) =>
      [...mark.getClientRects()].some(isUnder),
    )
    return chips[index]
  }

  const hovered = useRef<number>(undefined)
  const hover = (chip: TextChip | undefined) => {
    if (hovered.current === chip?.start) return
    hovered.current = chip?.start
    onChipHover?.(chip)
  }

  return (
    <div className={classNames('chip-text scroll', disabled && 'is-disabled', className)}>
      <div ref={marks} className="chip-text__marks" aria-hidden="true">
        {cutAtChips(shown, chips).map(({ start, text, chip }) =>
          chip ? (
            <mark key={start} className={classNames(chip.isActive && 'is-active', chip.className)}>
              {text}
            </mark>
          ) : (
            text
          ),
        )}
      </div>
      {!shown.trim() && placeholder && (
        <div className="chip-text__placeholder" aria-hidden="true">
          {placeholder}
        </div>
      )}
      {/* biome-ignore lint/a11y/useSemanticElements: a text area cannot show its text over something else */}
      <div
        ref={field}
        className="chip-text__field"
        role="textbox"
        tabIndex={disabled ? -1 : 0}
        aria-multiline="true"
        aria-label={label}
        aria-placeholder={placeholder}
        aria-disabled={disabled || undefined}
        contentEditable={disabled ? false : 'plaintext-only'}
        suppressContentEditableWarning
        spellCheck={false}
        onInput={takeInput}
        onCompositionStart={() => {
          composing.current = true
        }}
        onCompositionEnd={() => {
          composing.current = false
          takeInput()
        }}
        onKeyDown={onKeyDown}
        onBlur={onCaretTaken}
        onPointerDown={onCaretTaken}
        onClick={(event) => {
          const chip = onChipClick && chipAt(event)
          if (chip) onChipClick(chip)
        }}
        onMouseMove={(event) => {
          if (!onChipClick && !onChipHover) return
          const chip = chipAt(event)
          event.currentTarget.style.cursor = chip && !chip.isOpen ? 'pointer' : ''
          hover(chip)
        }}
        onMouseLeave={() => hover(undefined)}
      />
    </div>
  )
}
