import { useRef } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { TextArea } from '../../../../ui/kit/text-fields'
import { useWrittenText } from '../use-written-text'

export interface TextBoxProps {
  text: string
  /** After every edit; an input method that still composes has to be done first. */
  onChange: (text: string) => void
  /** When an edited text is left. */
  onLeave: (text: string) => void
}

/** The text of one clip; another clip needs a box of its own (`key`). */
export function TextBox({ text, onChange, onLeave }: TextBoxProps) {
  const { t } = useI18n()
  const isComposing = useRef(false)
  const { value, write, leave } = useWrittenText(text, (written) => {
    if (isComposing.current) onChange(written)
    isComposing.current = false
    onLeave(written)
  })
  return (
    <TextArea
      rows={3}
      className="text-panel__box"
      aria-label={t('textSettings.textPlaceholder')}
      placeholder={t('textSettings.textPlaceholder')}
      value={value}
      onChange={(event) => {
        write(event.target.value)
        if (!isComposing.current) onChange(event.target.value)
      }}
      onCompositionStart={() => {
        isComposing.current = true
      }}
      onCompositionEnd={(event) => {
        isComposing.current = false
        onChange(event.currentTarget.value)
      }}
      onBlur={leave}
    />
  )
}
