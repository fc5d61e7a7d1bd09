/*
 * Draws one shot of the table as a list item and decides which cells it has. The wizard layout
 * leaves out the index cell and adds the materials cell; the source cell goes when
 * `rules.noSource` is set, and the script cell goes while clips are being chosen. The row holds no
 * state of its own: data comes in through the props, and what the user does in the cells goes out
 * through `actions`, `cells` and `editing`.
 */
import { memo } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import type { EasyMixLocalVideo } from '../document/records'
import type { ShotEditing } from '../saving/shot-editing'
import type { RewriteCells } from '../script/rewrite/rewrite-cells'
import { ShotScriptCell } from '../script/script-cell'
import type { ShotRowActions } from '../shots/shot-row-actions'
import { IndexCell } from './index-cell'
import { MaterialsCell } from './materials-cell'
import type { RowRules } from './row-rules'
import './shot-row.css'
import { SourceCell } from './source-cell'

export interface ShotRowProps {
  shot: TaskShot
  /** From 0. */
  row: number
  rules: RowRules
  actions: ShotRowActions
  cells: RewriteCells
  editing: ShotEditing
  stillUrl?: string
  /** Until the pictures of all shots are made, only the first rows show the video itself. */
  showsVideo: boolean
  /**
   * This, `usesOriginal` and `isDropTarget` reach only the materials cell, so they have no effect
   * outside the wizard layout.
   */
  materials: readonly EasyMixLocalVideo[]
  usesOriginal: boolean
  isChosenClip: boolean
  isDropTarget: boolean
  /** In a drag of rows. */
  dragMark?: 'dragging' | 'drop-target'
}

/**
 * `memo` skips a row whose props are all the same by reference. `rules` and `actions` must
 * therefore keep their identity between renders of the parent, or typing in one row would redraw
 * all of them.
 */
export const ShotRow = memo(function ShotRow(props: ShotRowProps) {
  const { shot, row, rules, actions, cells, editing, dragMark } = props
  const { t } = useI18n()
  const isWizard = rules.layout === 'wizard'
  return (
    <li
      className={classNames('easy-mix-shot-row', dragMark && `easy-mix-shot-row--${dragMark}`)}
      data-testid={`easy-mix-shot-row-${row}`}
      data-shot-id={shot.shotId}
    >
      {!isWizard && <IndexCell shot={shot} row={row} rules={rules} actions={actions} />}
      {!rules.noSource && (
        <SourceCell
          {...{ shot, row, rules, actions }}
          stillUrl={props.stillUrl}
          showsVideo={props.showsVideo}
          isChosen={props.isChosenClip}
        />
      )}
      {!rules.clipSaving && (
        // After every key the browser looks through all fields of the same form, or of the whole page without one.
        <form className="easy-mix-cell easy-mix-script-cell" onSubmit={(event) => event.preventDefault()}>
          <ShotScriptCell
            {...{ shot, row, cells, editing }}
            placeholder={isWizard ? undefined : t('easyMix.row.scriptPlaceholder')}
          />
        </form>
      )}
      {isWizard && (
        <MaterialsCell
          {...{ shot, row, actions }}
          splitting={rules.splitting}
          materials={props.materials}
          usesOriginal={props.usesOriginal}
          isDropTarget={props.isDropTarget}
        />
      )}
    </li>
  )
})
