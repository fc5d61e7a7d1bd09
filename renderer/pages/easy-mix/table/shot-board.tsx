/*
 * Lays out the shot table: the head, then either the rows or the compare panel, with a button to
 * add a shot and a splitter between script and materials. The measured board, the widest line and
 * the width the user dragged go into columnWidths, and the results reach the styles as CSS
 * variables on the table. Shots, rules and actions come from the parent; the dragged width is the
 * only state held here. While comparing, the rows are unmounted, so their scroll position is
 * remembered separately.
 */
import { Plus } from 'lucide-react'
import { type CSSProperties, type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { EmptyState } from '../../../ui/kit/states'
import type { EasyMixSelection } from '../document/records'
import type { ShotEditing } from '../saving/shot-editing'
import type { RewriteCells } from '../script/rewrite/rewrite-cells'
import type { ShotRowActions } from '../shots/shot-row-actions'
import { ColumnSplitter } from './column-splitter'
import { columnWidths, scriptWidthLimit, wizardSourceWidth } from './column-widths'
import type { RowRules } from './row-rules'
import { ShotRow } from './shot-row'
import './shot-board.css'
import { useBoardSize } from './use-board-size'
import { COVER_STILL_BATCH, type CoverStills, coverStillKey } from './use-cover-stills'
import type { RowDrag } from './use-row-drag'
import { useWidestLine } from './use-script-width'

/**
 * One shared array, because a fresh one on each render would look like a changed prop to the row.
 */
const NO_MATERIALS: readonly never[] = []

export interface ShotBoardProps {
  board: RefObject<HTMLDivElement | null>
  shots: readonly TaskShot[]
  /** How often they were read. */
  loads: number
  choices: EasyMixSelection
  rules: RowRules
  actions: ShotRowActions
  cells: RewriteCells
  editing: ShotEditing
  stills: CoverStills
  chosenClipIds: readonly string[]
  dropShotId?: string
  drag: RowDrag
  head: ReactNode
  /** Takes the place of the rows. */
  comparePanel?: ReactNode
  /** Beside all rows. */
  enter?: ReactNode
  /** Left out while no shot may be added. */
  onAddShot?: () => Promise<boolean>
  addDisabled: boolean
}

export function ShotBoard(props: ShotBoardProps) {
  const { board, shots, rules, head, comparePanel, enter } = props
  const { t } = useI18n()
  // While the width is still 0 the table is marked as pending and gets no splitter.
  const { width, height } = useBoardSize(board)
  const widestLine = useWidestLine(shots, props.loads)
  // Undefined until the user drags the splitter; until then the script column follows the widest
  // line.
  const [scriptWidth, setScriptWidth] = useState<number>()
  const comparing = Boolean(comparePanel)
  useScrollAfterCompare(board, comparing)
  // The layout, the aspect ratio and the flags for source and clip saving come in through the
  // rules.
  const widths = columnWidths({ ...rules, tableWidth: width, comparing, widestLine, scriptWidth })
  // Must be the same fallback as in columnWidths, or the splitter's limit would belong to another
  // source width. With a table of 1000 and a source column of 248 the limit is 1000 - 248 - 160 =
  // 592, which leaves 160 for materials.
  const aspect = rules.aspectRatio > 0 ? rules.aspectRatio : 16 / 9
  const style = {
    '--easy-mix-thumb-width': `${widths.thumb}px`,
    '--easy-mix-orig-thumb-width': `${widths.sourceThumb}px`,
    '--easy-mix-orig-col-width': `${widths.source}px`,
    '--easy-mix-script-col-width': `${widths.script}px`,
    '--easy-mix-ref-col-width': `${widths.materials}px`,
    '--easy-mix-thumb-ratio': aspect,
    '--easy-mix-board-height': `${height}px`,
  } as CSSProperties
  const addShot = async () => {
    // Scrolls only if a shot was really added, and one frame later, to give the new row time to be
    // in the scroll height.
    if (await props.onAddShot?.())
      requestAnimationFrame(() => board.current?.scrollTo({ top: board.current.scrollHeight }))
  }
  return (
    <section className="easy-mix-board">
      <div ref={board} className="easy-mix-board__scroll scroll">
        <div
          className={classNames(
            `easy-mix-table easy-mix-table--${rules.layout}`,
            comparing && 'is-expanded',
            rules.clipSaving && 'is-clip-saving',
            rules.noSource && 'is-without-source',
            !width && 'is-layout-pending',
          )}
          style={style}
          data-testid="easy-mix-workbench-table"
        >
          {head}
          {comparePanel ?? (
            <div className="easy-mix-table__body">
              {shots.length ? <ShotRows {...props} /> : <EmptyState title={t('easyMix.emptyShots')} />}
              {enter}
            </div>
          )}
        </div>
        {props.onAddShot && !comparing && (
          <Button
            variant="soft"
            className="easy-mix-board__add"
            title={t('easyMix.row.addScriptTitle')}
            disabled={props.addDisabled}
            data-testid="easy-mix-add-script-btn"
            onClick={addShot}
          >
            <Plus className="i i-14" />
            {t('easyMix.row.addScript')}
          </Button>
        )}
      </div>
      {rules.layout === 'wizard' && width > 0 && !comparing && !rules.clipSaving && (
        <ColumnSplitter
          label={t('easyMix.resizeColumns')}
          left={widths.splitter}
          width={widths.script}
          min={160}
          max={scriptWidthLimit(width, wizardSourceWidth(aspect))}
          onResize={setScriptWidth}
          data-testid="easy-mix-script-ref-splitter"
        />
      )}
    </section>
  )
}

/**
 * During a drag the rows follow the order of the drag instead of the saved one. The keys are shot
 * ids, so React moves the rows and keeps their state.
 */
function ShotRows({ shots, choices, rules, actions, cells, editing, stills, drag, ...marks }: ShotBoardProps) {
  const { t } = useI18n()
  return (
    <ol className="easy-mix-table__rows" aria-label={t('wizard.step1')}>
      {(drag.order ?? shots).map((shot, row) => {
        const { shotId, startMs } = shot
        // Looked up by video and start time, not by shot, so a shot that gets a new start needs
        // another still.
        const stillUrl = stills.pictures.get(coverStillKey(rules.videoUrl, startMs))
        // Rows after the first batch show their video only once the stills are complete. A row
        // that is both dragged and hovered counts as dragged.
        return (
          <ShotRow
            key={shotId}
            {...{ shot, row, rules, actions, cells, editing, stillUrl }}
            showsVideo={stills.isComplete || row < COVER_STILL_BATCH}
            materials={choices.localByShot[shotId] ?? NO_MATERIALS}
            usesOriginal={choices.useOriginalVideoByShot[shotId] === true}
            isChosenClip={marks.chosenClipIds.includes(shotId)}
            isDropTarget={marks.dropShotId === shotId}
            dragMark={drag.dragged === shotId ? 'dragging' : drag.over === shotId ? 'drop-target' : undefined}
          />
        )
      })}
    </ol>
  )
}

/** The rows come back where they were left. */
function useScrollAfterCompare(board: RefObject<HTMLElement | null>, comparing: boolean): void {
  // A ref, so that scrolling doesn't render the board again.
  const rowsAt = useRef(0)
  useLayoutEffect(() => {
    const element = board.current
    // No listener is attached while comparing, so scrolling in the compare panel can't overwrite
    // the place of the rows.
    if (!element || comparing) return
    const restore = () => {
      // Differences of up to one pixel are left alone, as scrollTop may be fractional.
      if (rowsAt.current > 0 && Math.abs(element.scrollTop - rowsAt.current) > 1) element.scrollTop = rowsAt.current
    }
    // Runs before the browser paints, so the rows don't show at the wrong place first; the next
    // frame checks once more.
    restore()
    const frame = requestAnimationFrame(restore)
    const remember = () => {
      rowsAt.current = element.scrollTop
    }
    element.addEventListener('scroll', remember, { passive: true })
    return () => {
      cancelAnimationFrame(frame)
      element.removeEventListener('scroll', remember)
    }
  }, [board, comparing])
}
