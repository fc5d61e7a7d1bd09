import { AudioLines } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { VoiceImportMode } from '../../../model/commands/voice-import'
import { Button } from '../../../ui/kit/button'
import { EmptyState } from '../../../ui/kit/states'
import { LineEditDialog } from './line-edit-dialog'
import './script-panel.css'
import { ScriptImportModeDialog } from './script-import-mode-dialog'
import { ScriptRowCard } from './script-row-card'
import { normalizeScriptLines, type ScriptRow } from './script-rows'
import { ShotPreviewDialog } from './shot-preview-dialog'

export interface ScriptPanelProps {
  rows: readonly ScriptRow[]
  saving: boolean
  importing: boolean
  activeRowId?: string
  onSelectRow: (rowId: string) => void
  onRowsChange: (rows: readonly ScriptRow[]) => void
  onImport: (mode: VoiceImportMode) => void
  onOpenBatchRead: () => void
  onOpenScriptEditor?: () => void
  panelLeft: number
  panelTop: number
  panelWidth: number
  panelHeight: number
}

interface EditedLine {
  rowId: string
  index: number
  text: string
}

export function ScriptPanel(props: ScriptPanelProps) {
  const { rows, saving, importing, activeRowId, onSelectRow, onRowsChange, onImport } = props
  const { panelLeft: left, panelTop: top, panelWidth: width, panelHeight: height } = props
  const { t } = useI18n()
  const [edited, setEdited] = useState<EditedLine>()
  const [previewedId, setPreviewedId] = useState<string>()
  const [isAsking, setAsking] = useState(false)
  const previewedIndex = rows.findIndex((row) => row.id === previewedId)
  const previewed = rows[previewedIndex]

  const submit = ({ rowId, index, text }: EditedLine) => {
    const change = (row: ScriptRow) => ({ ...row, lines: normalizeScriptLines(row.lines.with(index, text)) })
    onRowsChange(rows.map((row) => (row.id === rowId ? change(row) : row)))
    setEdited(undefined)
  }

  return (
    <section className="mix-script" style={{ left, top, width, height }} data-testid="mix-script-panel">
      <header className="mix-script__head">
        <h3 className="mix-script__title">{t('scriptPanel.title')}</h3>
        {props.onOpenScriptEditor && (
          <Button
            variant="ghost"
            size="sm"
            disabled={saving}
            data-instant-tip={t('scriptPanel.editPageTip')}
            data-testid="mix-script-edit-page-btn"
            onClick={props.onOpenScriptEditor}
          >
            {t('scriptPanel.editPage')}
          </Button>
        )}
        <Button
          variant="secondary"
          size="sm"
          disabled={importing || saving || rows.length === 0}
          data-testid="mix-script-import-btn"
          onClick={() => setAsking(true)}
        >
          {t(importing ? 'scriptPanel.importing' : 'scriptPanel.importAll')}
        </Button>
        <Button
          variant="soft"
          size="sm"
          disabled={saving || rows.length === 0}
          data-testid="mix-script-read-btn"
          onClick={props.onOpenBatchRead}
        >
          <AudioLines className="i i-14" />
          {t('scriptPanel.readAll')}
        </Button>
      </header>
      {rows.length === 0 ? (
        <div className="mix-script__empty" data-testid="mix-script-empty">
          <EmptyState title={t('scriptPanel.empty')} />
        </div>
      ) : (
        <div className="mix-script__rows scroll">
          {rows.map((row) => (
            <ScriptRowCard
              key={row.id}
              row={row}
              isActive={row.id === activeRowId}
              isLocked={saving}
              onSelect={() => onSelectRow(row.id)}
              onPreview={() => setPreviewedId(row.id)}
              onEditLine={(index) => setEdited({ rowId: row.id, index, text: row.lines[index] ?? '' })}
            />
          ))}
        </div>
      )}
      {edited && (
        <LineEditDialog
          text={edited.text}
          isSaving={saving}
          onCancel={() => setEdited(undefined)}
          onSubmit={(text) => submit({ ...edited, text })}
        />
      )}
      {previewed && (
        <ShotPreviewDialog row={previewed} index={previewedIndex} onClose={() => setPreviewedId(undefined)} />
      )}
      <ScriptImportModeDialog
        open={isAsking}
        busy={importing}
        onClose={() => setAsking(false)}
        onConfirm={(mode) => {
          setAsking(false)
          onImport(mode)
        }}
      />
    </section>
  )
}
