import { useEffect, useRef, useState } from 'react'
import { TextInput } from '../../ui/kit/text-fields'

const NICKNAME_MAX_CHARS = 32

interface NicknameInputProps {
  initial: string
  label: string
  testId: string
  /** By Enter, or by leaving the field. */
  onSave: (nickname: string) => void
  onCancel: () => void
}

export function NicknameInput({ initial, label, testId, onSave, onCancel }: NicknameInputProps) {
  const [text, setText] = useState(initial)
  const input = useRef<HTMLInputElement>(null)
  const done = useRef(false)
  useEffect(() => {
    input.current?.focus()
    input.current?.select()
  }, [])
  /** The field that goes away also loses the focus; that is no second answer. */
  const finish = (answer: () => void) => {
    if (done.current) return
    done.current = true
    answer()
  }
  const save = () => finish(() => onSave(text.trim()))
  return (
    <TextInput
      ref={input}
      maxLength={NICKNAME_MAX_CHARS}
      aria-label={label}
      data-testid={testId}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onEnter={save}
      onKeyDown={({ key, nativeEvent }) => key === 'Escape' && !nativeEvent.isComposing && finish(onCancel)}
      onBlur={save}
    />
  )
}
