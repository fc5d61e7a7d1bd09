import { Download, RefreshCw } from 'lucide-react'
import { memo, useState } from 'react'
import { twoDigits } from '../../../../../common/numbers'
import { useI18n } from '../../../../i18n/locale'
import { Button } from '../../../../ui/kit/button'
import { Modal } from '../../../../ui/kit/modal'
import { useEscape } from '../../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import type { RewriteImportMode } from '../rewrite/merge-rewrite'
import { type ScriptTableRow, type TableSource, tableRowName } from './chat-messages'
import './script-table.css'

interface ScriptTableProps {
  rows: readonly ScriptTableRow[]
  source: TableSource
  onRepeat?: () => void
  onImport?: (rows: readonly ScriptTableRow[], mode: RewriteImportMode) => Promise<void>
}

export function ScriptTable({ rows, source, onRepeat, onImport }: ScriptTableProps) {
  const { t } = useI18n()
  const [isAsking, setAsking] = useState(false)
  return (
    <div className="script-table">
      <TableRows rows={rows} hasScenes={source !== 'rewrite'} />
      {(onRepeat || onImport) && (
        <div className="script-table__actions">
          {onImport && (
            <Button variant="soft" size="sm" disabled={!rows.length} onClick={() => setAsking(true)}>
              <Download className="i i-14" />
              {t('scriptAssistant.import')}
            </Button>
          )}
          {onRepeat && (
            <Button variant="ghost" size="sm" onClick={onRepeat}>
              <RefreshCw className="i i-14" />
              {t('scriptAssistant.regenerate')}
            </Button>
          )}
        </div>
      )}
      {isAsking && (
        <ImportDialog
          onClose={() => setAsking(false)}
          onChoose={(mode) => {
            setAsking(false)
            void onImport?.(rows, mode)
          }}
        />
      )}
    </div>
  )
}

interface TableRowsProps {
  rows: readonly ScriptTableRow[]
  hasScenes: boolean
}

const TableRows = memo(function TableRows({ rows, hasScenes }: TableRowsProps) {
  const { t } = useI18n()
  return (
    <table>
      <thead>
        <tr>
          <th>{t('scriptAssistant.columnScript')}</th>
          <th>{t('scriptAssistant.columnLines')}</th>
          {hasScenes && <th>{t('scriptAssistant.columnScene')}</th>}
        </tr>
      </thead>
      <tbody>
        {rows.map((row) => (
          <tr key={row.scriptNo}>
            <td>{tableRowName(row)}</td>
            <td>
              {row.lines
                .filter((line) => line.trim())
                .map((line, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: a line has no other identity
                  <p key={index}>
                    {twoDigits(index + 1)}. {line}
                  </p>
                ))}
            </td>
            {hasScenes && <td>{row.sceneDesc}</td>}
          </tr>
        ))}
      </tbody>
    </table>
  )
})

interface ImportDialogProps {
  onClose: () => void
  onChoose: (mode: RewriteImportMode) => void
}

function ImportDialog({ onClose, onChoose }: ImportDialogProps) {
  const { t } = useI18n()
  const append = useOpeningFocus<HTMLButtonElement>()
  useEscape(onClose)
  return (
    <Modal
      open
      width="420px"
      title={t('scriptAssistant.import')}
      testId="script-ai-import"
      onClose={onClose}
      footer={
        <>
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button variant="danger" onClick={() => onChoose('OVERWRITE')}>
            {t('scriptAssistant.overwrite')}
          </Button>
          <Button ref={append} onClick={() => onChoose('APPEND')}>
            {t('scriptAssistant.append')}
          </Button>
        </>
      }
    >
      {t('scriptAssistant.importHint')}
    </Modal>
  )
}
