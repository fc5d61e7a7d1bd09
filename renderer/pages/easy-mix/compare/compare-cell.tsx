import { useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { MixPrepLayout } from '../document/mix-prep-layout'
import { withoutMaterial } from '../saving/choices'
import type { EasyMixTaskView } from '../saving/task-view'
import type { OpenTaskPage } from '../saving/use-open-task'
import type { ShotRowActions } from '../shots/shot-row-actions'
import type { MaterialDrops } from '../shots/use-material-drops'
import type { ShotOperations } from '../shots/use-shot-operations'
import { ShotComparePanel } from './compare-panel'
import type { Compare } from './use-compare'

const NO_MATERIALS: readonly never[] = []

interface CompareCellProps {
  pageKey: string
  layout: MixPrepLayout
  page: OpenTaskPage
  view: EasyMixTaskView
  compare: Compare
  operations: ShotOperations
  drops: MaterialDrops
  actions: ShotRowActions
  locked: boolean
  canDelete: boolean
}

/** The compared shot in place of the table's rows. */
export function CompareCell({
  pageKey,
  layout,
  page,
  view,
  compare,
  operations,
  drops,
  actions,
  ...may
}: CompareCellProps) {
  const { t } = useI18n()
  const { shots, choices, task } = page
  const ordered = useMemo(() => shots.toSorted((a, b) => a.sort - b.sort), [shots])
  const index = ordered.findIndex(({ shotId }) => shotId === compare.target?.shotId)
  const shot = ordered[index]
  if (!shot) return null
  const { shotId } = shot
  const open = (place: number) => {
    const other = ordered[place]
    if (other) compare.open(other.shotId)
  }
  const isWizard = layout === 'wizard'
  return (
    <div className="easy-mix-shot-row--expanded" data-testid={`easy-mix-compare-cell-${shots.indexOf(shot)}`}>
      <ShotComparePanel
        pageKey={pageKey}
        originalUrl={view.videoUrl}
        originalAspectRatio={view.videoAspectRatio}
        startMs={shot.startMs}
        endMs={shot.endMs}
        shotLabel={t('batchRewrite.shotIndex', { index: shot.sort })}
        shotIndex={index}
        shotCount={ordered.length}
        scriptText={shot.scriptText}
        rewriteTexts={shot.rewriteTexts}
        asrJson={view.asrJson}
        spriteUrl={view.videoSpriteUrl}
        indexJson={view.videoIndexJson}
        localVideos={(isWizard && choices.localByShot[shotId]) || NO_MATERIALS}
        initialLocalId={compare.target?.localId}
        splitConfirming={operations.splitting}
        dropHover={drops.hoverShotId === shotId}
        showDropFlyRail={drops.railShotId === shotId}
        hideMixMaterials={!isWizard}
        structureLocked={may.locked}
        canDeleteShot={may.canDelete}
        onClose={compare.close}
        onPrevShot={() => open(index - 1)}
        onNextShot={() => open(index + 1)}
        onDeleteShot={() => actions.askDeleteShot(shotId)}
        onRemoveLocal={(id) => task?.changeChoices((current) => withoutMaterial(current, shotId, id))}
        onSplitConfirm={async (offset) => {
          if (await operations.confirmShotSplit(shotId, offset)) compare.close()
        }}
        onSplitChromeChange={compare.setChrome}
        onMixDragOver={(event) => actions.dragOver(shotId, event)}
        onMixDragLeave={actions.dragLeave}
        onMixDrop={(event) => actions.drop(shotId, event)}
      />
    </div>
  )
}
