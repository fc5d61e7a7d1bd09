/*
 * Draws the cell with a shot's name and the tools to split it, insert a shot below it or delete
 * it. The rules shared by all rows and the shot's own noSourceVideo decide what is shown or
 * enabled. Clicks, presses and keys go to the actions together with the shot's id, so the cell
 * changes no data itself.
 */
import { GripVertical, Plus, Scissors, Trash2 } from 'lucide-react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { Button, IconButton } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import './index-cell.css'
import type { ShotRowActions } from '../shots/shot-row-actions'
import type { RowRules } from './row-rules'

interface IndexCellProps {
  shot: TaskShot
  /**
   * Used for test ids only; the number people see comes from the shot's sort.
   */
  row: number
  rules: RowRules
  actions: ShotRowActions
}

export function IndexCell({ shot, row, rules, actions }: IndexCellProps) {
  const { t } = useI18n()
  const { shotId, sort, noSourceVideo } = shot
  const name = t('batchRewrite.shotIndex', { index: sort })
  // A locked table hides all the tools, while splitting only disables the split button. That
  // button doesn't cut anything yet: it opens the comparison for the shot. isOnlyShot changes just
  // the label of the delete button, so canDelete must be false as well to block it.
  const { draggable, locked, noSource, splitting } = rules
  // The press is heard on the whole cell, so presses on the tools bubble up to startRowDrag too.
  // The grip is a real button so that it can take focus and move the row by key.
  return (
    <div
      className={classNames('easy-mix-cell easy-mix-index', draggable && 'easy-mix-index--draggable')}
      data-testid={`easy-mix-shot-index-${row}`}
      onPointerDown={draggable ? (event) => actions.startRowDrag(shotId, event) : undefined}
    >
      {draggable ? (
        <button
          type="button"
          className="easy-mix-index__grip"
          data-drag-grip
          title={t('easyMix.row.dragSort')}
          aria-keyshortcuts="ArrowUp ArrowDown"
          onKeyDown={(event) => actions.moveRowByKey(shotId, event)}
        >
          <GripVertical className="i i-14" />
          {name}
        </button>
      ) : (
        <span className="easy-mix-index__name">{name}</span>
      )}
      {!locked && (
        <span className="easy-mix-index__tools">
          {!noSource && !noSourceVideo && (
            <Button
              variant="secondary"
              size="sm"
              disabled={splitting}
              title={t('easyMix.row.splitTitle', { name })}
              aria-label={t('easyMix.row.splitTitle', { name })}
              data-testid={`easy-mix-shot-split-${row}`}
              onClick={() => actions.compare(shotId)}
            >
              <Scissors className="i i-14" />
              {t('easyMix.row.split')}
            </Button>
          )}
          <IconButton
            label={t('easyMix.row.insertShotBelow')}
            disabled={!rules.canInsert}
            data-testid={`easy-mix-shot-index-add-${row}`}
            onClick={() => actions.insertBelow(shotId)}
          >
            <Plus className="i" />
          </IconButton>
          <IconButton
            label={t(rules.isOnlyShot ? 'easyMix.row.keepOneShot' : 'easyMix.row.deleteShot')}
            aria-label={t('easyMix.row.deleteShotAria', { name })}
            disabled={!rules.canDelete}
            data-testid={`easy-mix-shot-index-delete-${row}`}
            onClick={() => actions.askDeleteShot(shotId)}
          >
            <Trash2 className="i" />
          </IconButton>
        </span>
      )}
    </div>
  )
}
