import { Plus } from 'lucide-react'
import { type DragEvent, type FocusEvent, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { hasMaterialDragData } from '../../../../../common/material'
import { useI18n } from '../../../../i18n/locale'
import { ConfirmDialog } from '../../../../library/dialogs/confirm-dialog'
import { IconButton } from '../../../../ui/kit/button'
import { EditLineDialog } from './edit-line-dialog'
import { LineRow } from './line-row'
import type { RiskLexiconEntry } from './risk-words'

export interface ShotScriptEditorProps {
  /** Shown as one empty line when there is none. */
  texts: readonly string[]
  placeholder?: string
  /** Every edit, with all lines. */
  onChange: (lines: string[]) => void
  /** When the user leaves the editor, or deletes a line. Blank lines are gone, but one line always stays. */
  onBlurCommit: (lines: string[]) => void
  onFocusChange?: (focused: boolean) => void
  /** Compact: lines wrap, and Enter breaks them. Otherwise Enter begins a new line. */
  variant?: 'default' | 'compact'
  showRiskHighlights?: boolean
  riskLexicon?: readonly RiskLexiconEntry[]
  shotIndex?: number
  riskLaserScanning?: boolean
  revealedRiskLines?: ReadonlySet<number>
  riskHitLines?: ReadonlySet<number>
  onRiskLineRef?: (lineIndex: number, row: HTMLElement | null) => void
}

const NO_WORDS: readonly RiskLexiconEntry[] = []
const orOneLine = (lines: readonly string[]): string[] => (lines.length ? [...lines] : [''])

/** A dropped card would leave its name in the text. */
function refuseMaterials(event: DragEvent) {
  if (!hasMaterialDragData(event.dataTransfer)) return
  event.preventDefault()
  event.dataTransfer.dropEffect = 'none'
}

/** The lines of one shot. Keeps none of them: what `onChange` reports has to come back. */
export function ShotScriptEditor({
  texts,
  variant = 'default',
  riskLexicon = NO_WORDS,
  ...props
}: ShotScriptEditorProps) {
  const { onChange, onBlurCommit, onFocusChange, riskLaserScanning: scanning = false, riskHitLines } = props
  const { t } = useI18n()
  const root = useRef<HTMLDivElement>(null)
  const [editing, setEditing] = useState<number>()
  const [deleting, setDeleting] = useState<number>()
  const [dialogLine, setDialogLine] = useState<number>()
  const [wantsFocus, setWantsFocus] = useState<number>()
  const compact = variant === 'compact'
  const lines = orOneLine(texts)

  useLayoutEffect(() => {
    if (wantsFocus === undefined) return
    const field = root.current?.querySelector<HTMLTextAreaElement>(`[data-testid="shot-script-line-${wantsFocus}"]`)
    field?.focus()
    field?.setSelectionRange?.(field.value.length, field.value.length)
    setWantsFocus(undefined)
  }, [wantsFocus])

  const commit = (changed: readonly string[]) => {
    const kept = orOneLine(changed.filter((line) => line.trim()))
    onChange(kept)
    onBlurCommit(kept)
  }
  const begin = (index: number) => {
    setEditing(index)
    if (editing === undefined) onFocusChange?.(true)
  }
  const leave = ({ relatedTarget, target }: FocusEvent) => {
    // A question about a line is still part of its editing. And when the window loses the focus, the line keeps its own.
    const isInside = root.current?.contains(relatedTarget) || document.activeElement === target
    if (isInside || deleting !== undefined || dialogLine !== undefined) return
    setEditing(undefined)
    onFocusChange?.(false)
    commit(lines)
  }
  const insert = (index: number) => {
    onChange(lines.toSpliced(index, 0, ''))
    setWantsFocus(index)
  }
  const beginLineByEnter = (event: KeyboardEvent, index: number) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return
    event.preventDefault()
    insert(index + 1)
  }
  const remove = (index: number) => {
    setDeleting(undefined)
    commit(lines.toSpliced(index, 1))
  }
  const markedWords = (index: number) => {
    if (!riskLexicon.length || !riskHitLines?.has(index)) return undefined
    const isShown = scanning ? props.revealedRiskLines?.has(index) : props.showRiskHighlights && editing !== index
    return isShown ? riskLexicon : undefined
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: follows the focus of the fields inside
    <div ref={root} className="script-lines" onBlur={leave} onDragOver={refuseMaterials}>
      {lines.map((text, index) => (
        <LineRow
          // biome-ignore lint/suspicious/noArrayIndexKey: a line has no other identity
          key={index}
          {...{ index, text, compact, scanning }}
          placeholder={props.placeholder}
          shotIndex={props.shotIndex ?? 0}
          marked={markedWords(index)}
          isHit={Boolean(riskHitLines?.has(index) && props.revealedRiskLines?.has(index))}
          ref={props.onRiskLineRef && ((row) => props.onRiskLineRef?.(index, row))}
          onChange={(changed) => onChange(lines.with(index, changed))}
          onFocus={() => {
            begin(index)
            if (markedWords(index)) setWantsFocus(index)
          }}
          onEdit={() => (compact ? setWantsFocus(index) : setDialogLine(index))}
          onDelete={() => setDeleting(index)}
          onKeyDown={compact ? undefined : (event) => beginLineByEnter(event, index)}
        />
      ))}
      {compact && !scanning && (
        <IconButton
          className="script-lines__add"
          label={t('shotScript.addLine')}
          data-testid="shot-script-add-line"
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => insert(lines.length)}
        >
          <Plus className="i i-14" />
        </IconButton>
      )}
      {dialogLine !== undefined && (
        <EditLineDialog
          index={dialogLine}
          text={lines[dialogLine] ?? ''}
          onClose={() => setDialogLine(undefined)}
          onConfirm={(text) => {
            setDialogLine(undefined)
            commit(lines.with(dialogLine, text))
          }}
        />
      )}
      {deleting !== undefined && (
        <ConfirmDialog
          width="420px"
          title={t('shotScript.deleteTitle')}
          confirmLabel={t('common.delete')}
          confirmTestId="shot-script-delete-confirm-submit"
          testId="shot-script-delete-confirm"
          onClose={() => setDeleting(undefined)}
          onConfirm={() => remove(deleting)}
        >
          {t('shotScript.deleteConfirm', { index: deleting + 1 })}
        </ConfirmDialog>
      )}
    </div>
  )
}
