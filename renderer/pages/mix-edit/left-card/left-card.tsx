/*
 * Builds the left card: a row of tabs and the panel of the active one. Music and stickers picked
 * in a panel are sent to the session as orders, while a selected cloud video goes straight to its
 * playback. In the other direction the session's snapshot tells which assets the project uses, and
 * the panels receive these ids as already added.
 */
import { memo, type ReactNode, useCallback, useEffect, useMemo, useState } from 'react'
import type { MaterialPayload } from '../../../../common/material'
import type { RemixTask } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { AudioPanel } from '../../../library/panels/audio/audio-panel'
import { ComingSoonTab } from '../../../library/panels/coming-soon-panel'
import { CloudMaterialsPanel } from '../../../library/panels/materials/cloud-materials-panel'
import type { PanelBox } from '../../../library/panels/panel-frame'
import { type ResourceTabId, ResourceTabPanels, ResourceTabs } from '../../../library/panels/resource-tabs'
import { StickerPanel } from '../../../library/panels/sticker/sticker-panel'
import { usedAssetIds } from '../../../model/document/queries'
import { useStore } from '../../../ui/store'
import { TransitionPanel } from '../inspectors/transition/transition-panel'
import { MIX_CARD_HEADER_HEIGHT, type Rect } from '../layout/measures'
import { ScriptTab } from '../script/script-tab'
import type { useScript } from '../script/use-script'
import type { useScriptImport } from '../script/use-script-import'
import type { EditorSession } from '../session/editor-session'

interface LeftCardProps {
  session: EditorSession
  pageKey: string
  /**
   * Missing both while the task is unknown and when there is none; `isTaskKnown` tells the two
   * apart.
   */
  task?: RemixTask
  /** Until then nobody can tell where the task's materials lie. */
  isTaskKnown: boolean
  script: ReturnType<typeof useScript>
  scriptImport: ReturnType<typeof useScriptImport>
  initialTab?: string
  onInitialTabConsumed: () => void
  onNavigate: (target: string) => void
  rect: Rect
}

/** Where material comes from: the cloud, the script, music, stickers, transitions. */
export const LeftCard = memo(function LeftCard(props: LeftCardProps) {
  const { session, pageKey, task, isTaskKnown, script, scriptImport, rect, onNavigate } = props
  const { initialTab, onInitialTabConsumed } = props
  const { t } = useI18n()
  const { orders, playback } = session
  const [active, setActive] = useState<string>('material')
  useEffect(() => {
    // The requested tab is taken over once and reported as consumed. When the owner then clears
    // it, the effect runs again and stops here, so the tab on show stays. Without the clearing in
    // between, a second request for the same tab would change nothing.
    if (!initialTab) return
    setActive(initialTab)
    onInitialTabConsumed()
  }, [initialTab, onInitialTabConsumed])

  const project = useStore(session.shown, ({ snapshot }) => snapshot?.project)
  // Built again only for another project object, so the panels get the same sets from render to
  // render. Before the first snapshot `project` is undefined, which `usedAssetIds` has to accept.
  const added = useMemo(() => {
    const { video, audio, sticker } = usedAssetIds(project)
    return { video: new Set(video), audio: new Set(audio), sticker: new Set(sticker) }
  }, [project])
  // Outside the library mode no id is passed on, so no video counts as the active one.
  const shownMaterialId = useStore(playback, ({ mode, material }) => (mode === 'library' ? material?.id : undefined))
  const addMusic = useCallback((material: MaterialPayload) => orders.send('musicAddRequest', { material }), [orders])
  const addSticker = useCallback(
    (material: MaterialPayload) => orders.send('stickerAddRequest', { material }),
    [orders],
  )

  // The panel gets the height that the tabs leave: a card of 560 px gives 560 - 44 = 516.
  const box: PanelBox = {
    panelLeft: 0,
    panelTop: 0,
    panelWidth: rect.width,
    panelHeight: rect.height - MIX_CARD_HEADER_HEIGHT,
  }
  // Undefined stands for "not known yet". Once the task is known, a missing task, a missing
  // catalog and a negative id all give 0, while 12 stays 12.
  const initialCatalogId = isTaskKnown ? Math.max(0, task?.catalogId ?? 0) : undefined
  // A tab without an entry here falls through to `ComingSoonTab`. The entries are functions, so a
  // panel's element is created only when its tab is asked for.
  const panels: Partial<Record<ResourceTabId, () => ReactNode>> = {
    // The memory key differs by task: task 7 has 'task:7', and pages without a task share
    // 'edit-default'.
    material: () => (
      <CloudMaterialsPanel
        {...box}
        title={t('mixEdit.library.title')}
        activeVideoId={shownMaterialId}
        onSelectVideo={playback.showMaterial}
        addedMaterialIds={added.video}
        panelActive={active === 'material'}
        pageKey={pageKey}
        initialCatalogId={initialCatalogId}
        catalogMemoryKey={task ? `task:${task.taskId}` : 'edit-default'}
      />
    ),
    // The script editor is reached by navigation: 'pro-mix:7' for task 7, plain 'pro-mix' without
    // a task.
    script: () => (
      <ScriptTab
        {...box}
        session={session}
        rows={script.rows}
        saving={script.isSaving}
        importing={scriptImport.isImporting}
        onRowsChange={script.changeRows}
        onImport={scriptImport.importScript}
        onOpenScriptEditor={() => onNavigate(task ? `pro-mix:${task.taskId}` : 'pro-mix')}
      />
    ),
    audio: () => (
      <AudioPanel
        {...box}
        active={active === 'audio'}
        activityPageKey={pageKey}
        addedMaterialIds={added.audio}
        onAddToTimeline={addMusic}
        initialCatalogId={initialCatalogId}
      />
    ),
    sticker: () => (
      <StickerPanel
        {...box}
        active={active === 'sticker'}
        addedMaterialIds={added.sticker}
        onAddToTimeline={addSticker}
      />
    ),
    // Gets no `box`, unlike the other panels, so it is not told its size.
    transition: () => <TransitionPanel session={session} />,
  }
  return (
    <section className="mix-edit-page__card mix-edit-page__card--left" style={rect}>
      <ResourceTabs active={active} onChange={setActive} />
      <ResourceTabPanels active={active} style={{ width: rect.width, height: box.panelHeight }}>
        {(tab) => panels[tab]?.() ?? <ComingSoonTab tab={tab} />}
      </ResourceTabPanels>
    </section>
  )
})
