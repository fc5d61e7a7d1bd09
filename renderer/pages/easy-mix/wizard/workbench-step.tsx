import { type CSSProperties, useEffect, useMemo, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { MyAssetsPanel, type MyAssetsPanelHandle } from '../assets/my-assets-panel'
import { AssistantPane } from '../script/assistant-pane'
import { ColumnSplitter } from '../table/column-splitter'
import { ShotWorkbench, type ShotWorkbenchProps } from '../table/shot-workbench'
import './workbench-step.css'

/** Three cards side by side. */
const ASSETS_WIDTH = 356
const MOST_ASSETS_WIDTH = 640
/** What the table needs, and the splitter. */
const LEAST_TABLE_WIDTH = 560 + 12

interface WorkbenchStepProps extends Omit<ShotWorkbenchProps, 'assets' | 'assetsReady'> {
  /** Rises each time the assistant is asked for its rewrite sheet. */
  openRewriteSignal: number
}

/** Step 1 of the wizard, and all of the script page: the shots, with what they are filled from beside them. */
export function WorkbenchStep({ openRewriteSignal, ...workbench }: WorkbenchStepProps) {
  const { layout, page, view, operations, rewrite } = workbench
  const { t } = useI18n()
  const body = useRef<HTMLDivElement>(null)
  const assets = useRef<MyAssetsPanelHandle>(null)
  const [assetsReady, setAssetsReady] = useState(false)
  const [assetsWidth, setAssetsWidth] = useState(ASSETS_WIDTH)
  const { loads } = page
  useEffect(() => {
    // The task is read again when the page is shown again: the drive may have changed as well meanwhile.
    if (loads > 1) assets.current?.refresh()
  }, [loads])
  const { localByShot } = page.choices
  const usedIds = useMemo(
    () =>
      new Set(
        Object.values(localByShot)
          .flat()
          .map(({ id }) => id),
      ),
    [localByShot],
  )
  const roomBeside = body.current ? body.current.clientWidth - LEAST_TABLE_WIDTH : MOST_ASSETS_WIDTH
  return (
    <div
      ref={body}
      className={`easy-mix-workbench easy-mix-workbench--${layout}`}
      style={{ '--easy-mix-assets-width': `${assetsWidth}px` } as CSSProperties}
      data-testid="easy-mix-step-workbench"
    >
      {layout === 'pro-prep' && (
        <aside className="easy-mix-workbench__assistant">
          {page.shots.length > 0 && (
            <AssistantPane
              taskId={view.taskId}
              taskTitle={view.title}
              rewriting={rewrite.generating}
              openRewriteSignal={openRewriteSignal}
              shots={page.shots}
              editing={page.editing}
            />
          )}
        </aside>
      )}
      <ShotWorkbench {...workbench} assets={assets} assetsReady={assetsReady} />
      {layout === 'wizard' && (
        <>
          <ColumnSplitter
            label={t('easyMix.resizeAssets')}
            grows="left"
            width={assetsWidth}
            min={ASSETS_WIDTH}
            max={Math.min(MOST_ASSETS_WIDTH, Math.max(ASSETS_WIDTH, roomBeside))}
            onResize={setAssetsWidth}
            data-testid="easy-mix-assets-splitter"
          />
          <MyAssetsPanel
            ref={assets}
            disabled={operations.splitting}
            initialCatalogId={view.catalogId}
            usedMaterialIds={usedIds}
            onReadyChange={setAssetsReady}
          />
        </>
      )}
    </div>
  )
}
