import { type KeyboardEvent, useRef } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Modal, ModalFooter } from '../../../ui/kit/modal'
import { useEscape } from '../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../ui/kit/use-opening-focus'
import './extract-links-dialog.css'
import { MAX_EXTRACT_LINKS, parseExtractLinks } from './parse-extract-links'

export interface ExtractLinksDialogProps {
  text: string
  onTextChange: (text: string) => void
  running: boolean
  onClose: () => void
  onConfirm: () => void
}

/** Takes up to ten shared links, a line for each. */
export function ExtractLinksDialog({ text, onTextChange, running, onClose, onConfirm }: ExtractLinksDialogProps) {
  const { t } = useI18n()
  useEscape(onClose)
  return (
    <Modal
      open
      title={t('mixAudio.extractUrlTitle')}
      width="640px"
      onClose={onClose}
      footer={
        <ModalFooter
          cancelLabel={t('common.cancel')}
          confirmLabel={t('mixAudio.extractUrlConfirm')}
          confirmDisabled={running || !text.trim()}
          onCancel={onClose}
          onConfirm={onConfirm}
        />
      }
    >
      <p className="extract-links__hint">
        <b>{t('mixAudio.extractUrlLabel')}</b>
        <span>{t('mixAudio.extractUrlHint')}</span>
        <span className="num">
          {parseExtractLinks(text).length}/{MAX_EXTRACT_LINKS}
        </span>
      </p>
      <LinkLines text={text} onTextChange={onTextChange} />
    </Modal>
  )
}

const firstLines = (lines: string[]) => lines.join('\n').split(/\r?\n/).slice(0, MAX_EXTRACT_LINKS).join('\n')

function LinkLines({ text, onTextChange }: Pick<ExtractLinksDialogProps, 'text' | 'onTextChange'>) {
  const { t } = useI18n()
  const list = useRef<HTMLOListElement>(null)
  const first = useOpeningFocus<HTMLTextAreaElement>()
  const lines = text.split('\n')

  /** Another row only exists once it is drawn. */
  const focusRow = (row: number, caret: number) =>
    requestAnimationFrame(() => {
      const field = list.current?.querySelectorAll('textarea')[row]
      field?.focus()
      field?.setSelectionRange(caret, caret)
    })

  const onKeyDown = (event: KeyboardEvent<HTMLTextAreaElement>, row: number) => {
    const { selectionStart: start, selectionEnd: end, value } = event.currentTarget
    if (event.key === 'Enter') {
      if (event.nativeEvent.isComposing) return
      event.preventDefault()
      if (lines.length >= MAX_EXTRACT_LINKS) return
      onTextChange(firstLines(lines.toSpliced(row, 1, value.slice(0, start), value.slice(end))))
      focusRow(row + 1, 0)
    } else if (event.key === 'Backspace' && row > 0 && start === 0 && end === 0) {
      event.preventDefault()
      const before = lines[row - 1] ?? ''
      onTextChange(firstLines(lines.toSpliced(row - 1, 2, before + value)))
      focusRow(row - 1, before.length)
    }
  }
  return (
    <ol ref={list} className="extract-links scroll">
      {lines.map((line, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a row is its place in the text
        <li key={row}>
          <span className="num">{row + 1}</span>
          <textarea
            ref={row === 0 ? first : undefined}
            rows={1}
            spellCheck={false}
            value={line}
            aria-label={`${t('mixAudio.extractUrlLabel')} ${row + 1}`}
            placeholder={row === 0 ? t('mixAudio.extractUrlPlaceholder') : undefined}
            data-testid="mix-audio-extract-url-input"
            onChange={(event) => onTextChange(firstLines(lines.toSpliced(row, 1, event.target.value)))}
            onKeyDown={(event) => onKeyDown(event, row)}
          />
        </li>
      ))}
    </ol>
  )
}
