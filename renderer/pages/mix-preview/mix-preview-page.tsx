import { useCallback, useMemo, useState } from 'react'
import { ASPECT_PRESETS, DEFAULT_ASPECT_PRESET, DEFAULT_EXPORT_VIDEO } from '../../../common/export-settings'
import type { MixProject } from '../../../common/records/mix-project'
import { useI18n } from '../../i18n/locale'
import type { EditMaterialRequest } from '../../shell/material-focus'
import type { VoiceDubbingProgress, VoiceRequest } from '../../shell/preview-tab'
import { EmptyState } from '../../ui/kit/states'
import { useToast } from '../../ui/toast/toast'
import { useWorkbenchEditor } from '../../workbench/workbench-provider'
import { DubbingWait } from './dubbing/dubbing-wait'
import { useDubbing } from './dubbing/use-dubbing'
import { ExportFinishedDialog } from './export/export-finished-dialog'
import { MixExportDialog } from './export/mix-export-dialog'
import { useBatchExport } from './export/use-batch-export'
import { useMaterialCovers } from './grid/use-material-covers'
import { VariantGrid } from './grid/variant-grid'
import { BatchRenameDialog } from './names/batch-rename-dialog'
import { useVariantNames } from './names/use-variant-names'
import type { RenamedVariant } from './names/variant-names'
import { PreviewPlayerPanel } from './player/preview-player-panel'
import { type StructureRow, structureRows } from './player/structure-rows'
import { useShownVariant } from './player/use-shown-variant'
import { VariantStructureStrip } from './player/variant-structure-strip'
import { MixSettingsDrawer } from './settings/mix-settings-drawer'
import { PreviewToolbar } from './toolbar/preview-toolbar'
import { useVariantBatch } from './variants/use-variant-batch'
import { useVariantCount } from './variants/use-variant-count'
import { type PercentRange, useVariantList } from './variants/use-variant-list'
import './mix-preview-page.css'

export interface MixPreviewPageProps {
  pageKey: string
  timelineProject?: MixProject
  remixTaskId?: number
  /** The variants are made anew whenever it changes. */
  previewGeneration?: number
  initialVariantCount?: number
  /** Id of an aspect preset. */
  initialExportRatio?: string
  voiceRequest?: VoiceRequest
  onVoiceDubbingProgress: (progress: VoiceDubbingProgress) => void
  /** After every generation. */
  onVariantsReady: () => void
  onGoHome: () => void
  onNavigate: (key: string) => void
  onEditMaterial: (request: EditMaterialRequest) => void
}

const ignore = () => {}
const NOTHING_EXPORTS: ReadonlyMap<number, number> = new Map()

function aspectRatioOf(preset: string): number {
  const [across, down] = ASPECT_PRESETS.find(({ id }) => id === preset)?.ratio ?? [9, 16]
  return across / down
}

/** One project as hundreds of films: the user sorts out the best and exports them. */
export function MixPreviewPage(props: MixPreviewPageProps) {
  const { pageKey, timelineProject: project, remixTaskId, initialExportRatio = DEFAULT_ASPECT_PRESET } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const { activeRemixTaskId } = useWorkbenchEditor()
  const taskId = remixTaskId ?? activeRemixTaskId ?? undefined

  const count = useVariantCount(project, props.initialVariantCount)
  const dubbing = useDubbing(props.voiceRequest, project, props.onVoiceDubbingProgress)
  const generation = props.previewGeneration ?? 0
  const { batch, isBuilding } = useVariantBatch({ project, count, generation, dubbing, onReady: props.onVariantsReady })
  const list = useVariantList(batch, count)
  const player = useShownVariant(batch)
  const { covers, onDrawn } = useMaterialCovers(pageKey, player.variant)
  const { names, rename } = useVariantNames(taskId)
  const [isRenaming, setRenaming] = useState(false)
  const exporting = useBatchExport({ pageKey, taskId, names })
  const films = exporting.run?.films ?? NOTHING_EXPORTS

  const { variant } = player
  const rows = useMemo(
    () => (variant ? structureRows(variant, project, covers.covers, t) : []),
    [variant, project, covers.covers, t],
  )
  const editMaterial = useEditMaterial(props)
  const changeRange = (range: PercentRange) => {
    list.setRange(range)
    toast(t('mixPreview.toast.duplicateRange', { ...range }))
  }
  const saveNames = (renamed: RenamedVariant[]) => {
    rename(renamed)
    setRenaming(false)
    toast(t('mixPreview.toast.namesUpdated'))
  }

  return (
    <div className="mix-preview" data-tresk-id="31:2" data-tresk-name="下半部分整体布局">
      <PreviewToolbar
        totalCount={list.listed.length}
        selectedCount={list.chosen.length}
        duplicateRange={list.range}
        run={exporting.run}
        onToggleAll={list.toggleAll}
        onDuplicateRangeChange={changeRange}
        onRename={() => setRenaming(true)}
        onExport={() => exporting.request(list.chosen)}
        onCancelCompose={exporting.cancel}
      />
      <div className="mix-preview__body">
        <section className="mix-preview__list">
          {list.shown.length > 0 ? (
            <>
              <VariantGrid
                key={`${batch.number} ${list.range.min} ${list.range.max}`}
                variants={list.shown}
                shownId={variant?.id ?? ''}
                ticked={list.ticked}
                exporting={films}
                rates={batch.rates}
                covers={covers}
                names={names}
                hasMore={list.hasMore}
                onShow={player.show}
                onToggle={list.toggle}
                onShowMore={list.showMore}
                onDrawn={onDrawn}
              />
              {rows.length > 0 && (
                <VariantStructureStrip
                  rows={rows}
                  activeKey={player.activeRowOf(rows)}
                  onSelectRow={player.playRow}
                  onEditMaterial={editMaterial}
                />
              )}
            </>
          ) : isBuilding ? (
            dubbing.progress && !dubbing.isReady && <DubbingWait progress={dubbing.progress} />
          ) : (
            <EmptyState
              title={t(batch.variants.length ? 'mixPreview.empty.filterEmpty' : 'mixPreview.empty.notGenerated')}
            />
          )}
        </section>
        <PreviewPlayerPanel
          key={batch.number}
          pageKey={pageKey}
          variant={variant}
          isBusy={!!variant && films.has(variant.index)}
          seekRequest={player.seekRequest}
          contentAspectRatio={aspectRatioOf(initialExportRatio)}
          onSegmentChange={player.followSegment}
        />
      </div>
      {isRenaming && (
        <BatchRenameDialog
          {...{ names, covers }}
          variants={list.listed}
          onClose={() => setRenaming(false)}
          onSave={saveNames}
        />
      )}
      {exporting.targets && (
        <MixExportDialog
          count={exporting.targets.length}
          video={{ ...DEFAULT_EXPORT_VIDEO, ratio: initialExportRatio }}
          onCancel={exporting.closeDialog}
          onConfirm={exporting.start}
        />
      )}
      {exporting.finished && (
        <ExportFinishedDialog result={exporting.finished} names={names} onClose={exporting.closeFinished} />
      )}
      {/* Nothing follows its rules yet, so nothing opens it. */}
      <MixSettingsDrawer open={false} onClose={ignore} />
    </div>
  )
}

/** Leads back to the editor, to one material of the shown film. */
function useEditMaterial({ remixTaskId, onEditMaterial }: MixPreviewPageProps) {
  const { activeRemixTaskId, openRemixDraftMixEdit } = useWorkbenchEditor()
  return useCallback(
    ({ storyboardClipId, materialId, mediaUrl }: StructureRow) => {
      if (!storyboardClipId) return
      if (remixTaskId && remixTaskId !== activeRemixTaskId) openRemixDraftMixEdit(remixTaskId)
      onEditMaterial({ storyboardClipId, materialId, mediaUrl })
    },
    [remixTaskId, activeRemixTaskId, openRemixDraftMixEdit, onEditMaterial],
  )
}
