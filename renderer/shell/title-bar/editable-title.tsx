import { type KeyboardEvent, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { stripVideoExtension } from '../../ui/file-names'

export const PROJECT_TITLE_MAX_LENGTH = 80

function takeOver(input: HTMLInputElement | null) {
  input?.focus()
  input?.select()
}

export interface MixEditEditableTitleProps {
  value: string
  onChange: (title: string) => void
}

export function MixEditEditableTitle({ value, onChange }: MixEditEditableTitleProps) {
  const { t } = useI18n()
  const [draft, setDraft] = useState<string | null>(null)
  const endedByKey = useRef(false)
  const takeFocusBack = (name: HTMLButtonElement | null) => {
    if (name && endedByKey.current) name.focus()
    endedByKey.current = false
  }

  const commit = (text: string) => {
    setDraft(null)
    const title = (stripVideoExtension(text) || t('mixEdit.untitledProject')).slice(0, PROJECT_TITLE_MAX_LENGTH)
    if (title !== value) onChange(title)
  }
  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.nativeEvent.isComposing || !['Enter', 'Escape'].includes(event.key)) return
    event.preventDefault()
    endedByKey.current = true
    if (event.key === 'Enter') commit(event.currentTarget.value)
    else setDraft(null)
  }
  return (
    <span className="headerbar__title" data-testid="editor-page-nav-title">
      {draft === null ? (
        <button
          ref={takeFocusBack}
          type="button"
          className="cut"
          title={t('mixEdit.editableTitle.rename')}
          data-testid="mix-edit-title-button"
          onClick={() => setDraft(value)}
        >
          {value}
        </button>
      ) : (
        <input
          ref={takeOver}
          value={draft}
          maxLength={PROJECT_TITLE_MAX_LENGTH}
          aria-label={t('mixEdit.editableTitle.rename')}
          data-testid="mix-edit-title-input"
          onChange={(event) => setDraft(event.target.value)}
          onBlur={() => commit(draft)}
          onKeyDown={onKeyDown}
        />
      )}
    </span>
  )
}
