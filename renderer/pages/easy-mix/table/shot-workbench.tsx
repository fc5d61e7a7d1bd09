// Everything around the table of shots: what its rows and its head may do at the moment, and the dialogs they open.
import { type ReactNode, type RefObject, useMemo, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { useWorkbenchEditor } from '../../../workbench/workbench-provider'
import { CloudImport } from '../assets/cloud-import'
import type { MyAssetsPanelHandle } from '../assets/my-assets-panel'
import { SaveOriginalClips } from '../assets/save-original-clips'
import { CompareCell } from '../compare/compare-cell'
import type { Compare } from '../compare/use-compare'
import { EASY_MIX_SHOT_LIMIT } from '../document/change-shots'
import type { MixPrepLayout } from '../document/mix-prep-layout'
import { hasMaterials } from '../document/readiness'
import { isShotRewritten, shotVoiceTexts } from '../document/shot-texts'
import { withMaterials, withOriginalVideo, withoutMaterials } from '../saving/choices'
import { BLANK_TASK_SOURCE_TYPE, type EasyMixTaskView } from '../saving/task-view'
import type { OpenTaskPage } from '../saving/use-open-task'
import type { BatchRewrite } from '../script/batch-rewrite'
import type { ShotRowActions } from '../shots/shot-row-actions'
import { useMaterialDrops } from '../shots/use-material-drops'
import type { ShotOperations } from '../shots/use-shot-operations'
import { thumbWidth } from './column-widths'
import { EnterCell } from './enter-cell'
import { RowQuestion } from './row-question'
import type { RowRules } from './row-rules'
import { ShotBoard } from './shot-board'
import { markOfAll, TableHead } from './table-head'
import { useClipSaving } from './use-clip-saving'
import { useCoverStills } from './use-cover-stills'
import { useNewShotFocus } from './use-new-shot-focus'
import { useRowDrag } from './use-row-drag'
import { useShotQuestions } from './use-shot-questions'

export interface ShotWorkbenchProps {
  pageKey: string
  layout: MixPrepLayout
  page: OpenTaskPage
  view: EasyMixTaskView
  compare: Compare
  operations: ShotOperations
  rewrite: BatchRewrite
  /** The drive beside the table. */
  assets: RefObject<MyAssetsPanelHandle | null>
  assetsReady: boolean
  /**
   * Can be called only in the pro-prep layout, as only that one has the enter cell.
   */
  onEnterTrackEdit: () => void
}

/**
 * Collects the state of the hooks, derives from it what is allowed at the moment, and passes that
 * down: `rules` and `actions` for the rows, `head` for the board. Changes go back through
 * `task.changeChoices` or `operations`, never through local copies of the shots.
 */
export function ShotWorkbench(props: ShotWorkbenchProps): ReactNode {
  const { pageKey, layout, page, view, compare, operations, rewrite, assets, assetsReady } = props
  // `task` may be missing. Changes of the choices go through `task?.`, so one made at such a time
  // does nothing.
  const { task, shots, choices, editing, savingShots } = page
  const { t } = useI18n()
  const { toast } = useToast()
  const { isMixTouched } = useWorkbenchEditor()
  const board = useRef<HTMLDivElement>(null)
  const clips = useClipSaving()
  // `CloudImport` reports through `onRunningChange` that it is running, and drops and resets are
  // blocked for that time. `importOpen` only says whether its dialog is shown.
  const [importing, setImporting] = useState(false)
  const [importOpen, setImportOpen] = useState(false)
  const stills = useCoverStills(view.taskId, view.videoUrl, shots)
  const comparedId = compare.target?.shotId
  const { splitting, deleting } = operations

  // The ratio is width to height, so the height is the width divided by it: a width of 90 at
  // 0.5625 gives 160.
  const thumb = thumbWidth(view.videoAspectRatio)
  const drops = useMaterialDrops({
    localByShot: choices.localByShot,
    disabled: splitting || importing,
    thumb: { width: thumb, height: Math.round(thumb / view.videoAspectRatio) },
    // The updater gets the choices as they are at the moment of the change. Videos that take a
    // while to resolve are so added to the current choices and not to those of an older render.
    onAdd: (shotId, videos) => task?.changeChoices((current) => withMaterials(current, shotId, videos)),
  })
  const drag = useRowDrag({ shots, board, onSave: operations.saveShotOrder })
  const withFocus = useNewShotFocus(board, shots)
  // Both ways to add a shot come through here, so both move the focus: a row's `insertBelow` gives
  // its id, the button of the board gives none.
  const addShot = (shotId?: string) => withFocus(() => operations.addShotAt(shotId))
  const questions = useShotQuestions({
    task,
    operations,
    onRestore: rewrite.stopStream,
    // Without this the comparison would stay open on a shot that no longer exists.
    onDeleted: (shotId) => {
      if (shotId === comparedId) compare.close()
    },
  })

  const isRewriting = rewrite.generating || rewrite.starting
  // The batch button for clips and the deletion of shots wait for all of these. `canInsert` and
  // `isFree` below wait for fewer.
  const busy = splitting || isRewriting || savingShots || drops.resolving || importing || deleting
  // Once the mix was touched in the editor or has edit JSON, rows can't be dragged, and their
  // delete button and the board's button for adding go away. The wizard layout is never locked.
  const locked = layout === 'pro-prep' && (isMixTouched(view.taskId) || view.hasEditJson)
  // `every` is true for an empty list, so a task without shots counts as one without source here.
  const hasNoSource = view.sourceType === BLANK_TASK_SOURCE_TYPE || shots.every(({ noSourceVideo }) => noSourceVideo)
  // Takes the whole source column away. A task that isn't blank but has a video URL keeps the
  // column even if all its shots lack source video; its cells then show the text for that.
  const noSource =
    layout === 'pro-prep' && hasNoSource && (view.sourceType === BLANK_TASK_SOURCE_TYPE || !view.videoUrl)
  const draggable = layout === 'pro-prep' && !locked && !compare.target
  // One shot has to remain: with two shots one can be deleted, with one the button is disabled.
  const canDelete = !busy && shots.length > 1
  // Strictly below the limit, so that the shot to be added still fits.
  const canInsert = !savingShots && shots.length < EASY_MIX_SHOT_LIMIT
  // Kept by `useMemo` so that the memoised rows don't redraw with each render here. It depends on
  // `shots.length` and not on `shots`, because typing changes the shots but none of these rules.
  const rules = useMemo<RowRules>(
    () => ({
      layout,
      locked,
      noSource,
      draggable,
      canDelete,
      canInsert,
      splitting,
      clipSaving: clips.choosing,
      isOnlyShot: shots.length === 1,
      videoUrl: view.videoUrl,
      aspectRatio: view.videoAspectRatio,
    }),
    [layout, locked, noSource, draggable, canDelete, canInsert, splitting, clips.choosing, shots.length, view],
  )

  const latest = useLatest({ task, addShot, compare, clips, drops, drag, questions })
  // The handlers read `latest.current` when they are called, so they work with the newest task and
  // hooks although the object itself stays the same. With those values as dependencies it would be
  // rebuilt at their changes, and every row would redraw.
  const actions = useMemo<ShotRowActions>(
    () => ({
      compare: (shotId, materialId) => latest.current.compare.open(shotId, materialId),
      askDeleteShot: (shotId) => latest.current.questions.askDeleteShot(shotId),
      askDeleteMaterial: (shotId, materialId) => latest.current.questions.askDeleteMaterial(shotId, materialId),
      insertBelow: (shotId) => void latest.current.addShot(shotId),
      // The shot is looked up in the task at the time of the click. If it is gone or has no source
      // video, `clips.save` gets nothing it can use and leaves its state alone.
      saveClip: (shotId) => {
        const known = latest.current.task?.getShots() ?? []
        latest.current.clips.save(known.filter((shot) => shot.shotId === shotId))
      },
      toggleClip: (shotId) => latest.current.clips.toggle(shotId),
      markOriginal: (shotId, isUsed) =>
        latest.current.task?.changeChoices((current) => withOriginalVideo(current, [shotId], isUsed)),
      // Comes from the first row's source cell when the metadata of its video is known.
      measured: (aspectRatio) => latest.current.task?.setAspectRatio(aspectRatio),
      dragOver: (shotId, event) => latest.current.drops.markShotDropTarget(shotId, event),
      dragLeave: (event) => latest.current.drops.leaveShotDropTarget(event),
      drop: (shotId, event) => void latest.current.drops.dropMaterialsOnShot(shotId, event),
      startRowDrag: (shotId, event) => latest.current.drag.startShotRowDrag(shotId, event),
      moveRowByKey: (shotId, event) => latest.current.drag.moveRowByKey(shotId, event),
    }),
    [latest],
  )

  // Only these shots can use the original video, so the checkbox in the head is measured against
  // them. With five shots, one of them without source, four marked give a full tick and two give a
  // mixed one.
  const withSource = shots.filter(({ noSourceVideo }) => !noSourceVideo).map(({ shotId }) => shotId)
  const usingOriginal = withSource.filter((shotId) => choices.useOriginalVideoByShot[shotId])
  const isFree = !splitting && !drops.resolving && !importing
  // During a comparison the reset concerns the compared shot alone, otherwise the materials of all
  // shots. `comparedId` decides this here, in the reset itself and in the wording of its toast, so
  // the three must stay in step.
  const hasResettable = comparedId ? Boolean(choices.localByShot[comparedId]?.length) : hasMaterials(choices)
  const resetMaterials = () => {
    task?.changeChoices((current) => withoutMaterials(current, comparedId))
    toast(t(comparedId ? 'easyMix.toast.resetShotRefs' : 'easyMix.toast.resetRefs'))
  }
  const askImport = () => {
    if (assetsReady) setImportOpen(true)
    else toast(t('easyMix.cloudImport.loading'))
  }
  // Ticking the original for all marks just the shots in `withSource`. Unticking empties the whole
  // map, which also removes marks left on shots outside that list.
  const head = (
    <TableHead
      {...{ layout, noSource, busy, splitting, shots, compare, clips, rewrite, importing }}
      hasVideo={view.videoUrl !== ''}
      hasText={shots.some((shot) => shotVoiceTexts(shot).length > 0)}
      canRestore={shots.some(isShotRewritten) && !operations.restoring}
      onRestore={questions.askRestore}
      usesOriginal={markOfAll(usingOriginal.length, withSource.length)}
      onUseOriginal={(isUsed) =>
        task?.changeChoices((current) =>
          isUsed ? withOriginalVideo(current, withSource, true) : { ...current, useOriginalVideoByShot: {} },
        )
      }
      canImport={shots.length > 0 && assetsReady && isFree}
      onImport={askImport}
      canResetMaterials={hasResettable && isFree}
      onResetMaterials={resetMaterials}
    />
  )
  // The compare panel needs a video URL as well as a target. For the clips, `onClose` only drops
  // those about to be saved and keeps the choice in the table, while `onQueued` also ends the
  // choosing.
  return (
    <>
      <ShotBoard
        {...{ board, shots, choices, rules, actions, editing, stills, drag, head }}
        loads={page.loads}
        cells={rewrite.cells}
        chosenClipIds={clips.chosenIds}
        dropShotId={drops.hoverShotId}
        comparePanel={
          compare.target && view.videoUrl ? (
            <CompareCell {...{ pageKey, layout, page, view, compare, operations, drops, actions, locked, canDelete }} />
          ) : undefined
        }
        enter={
          layout === 'pro-prep' && (
            <EnterCell
              disabled={splitting || savingShots || !shots.length}
              saving={savingShots}
              onEnter={props.onEnterTrackEdit}
            />
          )
        }
        onAddShot={layout === 'pro-prep' && !locked ? () => addShot() : undefined}
        addDisabled={savingShots || splitting}
      />
      {questions.question && (
        <RowQuestion
          question={questions.question}
          busy={deleting || operations.restoring}
          onClose={questions.close}
          onConfirm={questions.confirm}
        />
      )}
      {layout === 'wizard' && (
        <CloudImport
          {...{ assets, shots, splitting, importing }}
          open={importOpen}
          onClose={() => setImportOpen(false)}
          localByShot={choices.localByShot}
          comparedShotId={comparedId}
          onAdd={(shotId, videos) => task?.changeChoices((current) => withMaterials(current, shotId, videos))}
          onRunningChange={setImporting}
        />
      )}
      <SaveOriginalClips
        clips={clips.clips}
        taskId={view.taskId}
        taskTitle={view.title}
        videoUrl={view.videoUrl}
        onClose={clips.close}
        onQueued={clips.queued}
      />
    </>
  )
}
