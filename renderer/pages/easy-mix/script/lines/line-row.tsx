import { Pencil, Trash2 } from 'lucide-react'
import type { KeyboardEvent, Ref } from 'react'
import { useI18n } from '../../../../i18n/locale'
import { IconButton } from '../../../../ui/kit/button'
import { classNames } from '../../../../ui/kit/class-names'
import { LineField } from './line-field'
import './line-row.css'
import { RiskWordHighlight } from './risk-word-highlight'
import type { RiskLexiconEntry } from './risk-words'

export interface LineRowProps {
  index: number
  text: string
  placeholder?: string
  compact: boolean
  shotIndex: number
  /** Risk words are marked, and the text can't be typed in until it is clicked. */
  marked?: readonly RiskLexiconEntry[]
  /** A scan runs; it has found something here. */
  scanning: boolean
  isHit: boolean
  ref?: Ref<HTMLDivElement>
  onChange: (text: string) => void
  onFocus: () => void
  onEdit: () => void
  onDelete: () => void
  onKeyDown?: (event: KeyboardEvent) => void
}

const keepFocus = { onMouseDown: (event: { preventDefault: () => void }) => event.preventDefault() }

export function LineRow({ index, text, compact, marked, scanning, ...rest }: LineRowProps) {
  const { t } = useI18n()
  const testId = `shot-script-line-${index}`
  return (
    <div
      ref={rest.ref}
      className={classNames(
        'script-line',
        !compact && 'script-line--single',
        scanning && rest.isHit && 'risk-scan-line--hit',
      )}
      data-risk-line={`${rest.shotIndex}-${index}`}
    >
      <span className="script-line__number">{index + 1}. </span>
      {marked ? (
        <button
          type="button"
          className="script-line__text"
          disabled={scanning}
          data-testid={testId}
          onClick={rest.onFocus}
        >
          <RiskWordHighlight text={text} lexicon={marked} />
        </button>
      ) : (
        <LineField
          className="script-line__text"
          value={text}
          placeholder={text.trim() ? undefined : rest.placeholder}
          readOnly={scanning}
          aria-label={t('shotScript.lineAria', { index: index + 1 })}
          data-testid={testId}
          onChange={rest.onChange}
          onFocus={rest.onFocus}
          onKeyDown={rest.onKeyDown}
        />
      )}
      {!scanning && (
        <span className="script-line__tools">
          <IconButton
            {...keepFocus}
            // The text itself is what the keyboard reaches.
            tabIndex={compact ? -1 : undefined}
            label={t(compact ? 'shotScript.rewriteLine' : 'shotScript.editLine')}
            data-testid={`shot-script-edit-${index}`}
            onClick={rest.onEdit}
          >
            <Pencil className="i i-14" />
          </IconButton>
          <IconButton
            {...keepFocus}
            label={t('shotScript.deleteLine')}
            data-testid={`shot-script-delete-${index}`}
            onClick={rest.onDelete}
          >
            <Trash2 className="i i-14" />
          </IconButton>
        </span>
      )}
    </div>
  )
}
