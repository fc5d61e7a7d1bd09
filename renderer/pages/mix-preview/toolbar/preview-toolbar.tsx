import { Download } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Checkbox } from '../../../ui/kit/choices'
import { ProgressBar } from '../../../ui/kit/states'
import type { ExportRun } from '../export/export-runs'
import type { PercentRange } from '../variants/use-variant-list'
import { DuplicateRangeInput } from './duplicate-range-input'
import './preview-toolbar.css'

export interface PreviewToolbarProps {
  /** Variants that pass the filter, and those of them that are ticked. */
  totalCount: number
  selectedCount: number
  duplicateRange: PercentRange
  /** The export that is under way. */
  run?: ExportRun
  onToggleAll: () => void
  onDuplicateRangeChange: (range: PercentRange) => void
  onRename: () => void
  onExport: () => void
  onCancelCompose: () => void
}

export function PreviewToolbar(props: PreviewToolbarProps) {
  const { totalCount, selectedCount, duplicateRange, run, onToggleAll, onDuplicateRangeChange } = props
  const { t } = useI18n()
  const isAll = totalCount > 0 && selectedCount === totalCount
  return (
    <div
      className="preview-toolbar"
      data-testid="preview-toolbar-video"
      data-tresk-id="6:294"
      data-tresk-name="筛选工具栏"
    >
      <span className={totalCount ? 'preview-toolbar__all' : 'preview-toolbar__all is-empty'}>
        <Checkbox
          checked={isAll || (selectedCount > 0 && 'mixed')}
          onCheckedChange={onToggleAll}
          data-testid="preview-select-all"
        >
          {t('mixPreview.toolbar.selectAll')}
        </Checkbox>
      </span>
      <span className="num" data-testid="preview-selected-count">
        {t('mixPreview.toolbar.selected', { count: selectedCount, total: totalCount })}
      </span>
      <i className="preview-toolbar__line" />
      {t('mixPreview.toolbar.duplicate')}
      <DuplicateRangeInput testId="video-duplicate-range" value={duplicateRange} onChange={onDuplicateRangeChange} />
      {run && <ExportProgress run={run} onCancel={props.onCancelCompose} />}
      <span className="preview-toolbar__end">
        <Button variant="soft" data-testid="preview-batch-rename" onClick={props.onRename}>
          {t('mixPreview.toolbar.batchRename')}
        </Button>
        <Button data-testid="preview-batch-export" onClick={props.onExport}>
          <Download className="i i-14" />
          {t('mixPreview.toolbar.batchExport')}
        </Button>
      </span>
    </div>
  )
}

function ExportProgress({ run, onCancel }: { run: ExportRun; onCancel: () => void }) {
  const { t } = useI18n()
  const { completed, total, films, isCancelled } = run
  const text = t('mixPreview.toolbar.exporting', { done: completed, total })
  const made = [...films.values()].reduce((sum, fraction) => sum + fraction, completed)
  return (
    <span className="preview-toolbar__export">
      <span className="num" data-testid="mix-export-progress">
        {text}
      </span>
      <ProgressBar percent={(made / total) * 100} label={text} />
      <Button
        variant="secondary"
        size="sm"
        busy={isCancelled}
        disabled={isCancelled}
        data-testid="mix-compose-cancel"
        onClick={onCancel}
      >
        {t('common.cancel')}
      </Button>
    </span>
  )
}
