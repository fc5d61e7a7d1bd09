/*
 * Draws the preview page for one preview tab, spreading the tab's fields into the props the page
 * takes. Calls go back through actionsRef with the tab added: reports carry its key, while
 * navigation and material edits carry the whole tab. The key is the tab's identity here, and other
 * fields may change under it without giving the page new callbacks.
 */
import { memo, type RefObject, useMemo } from 'react'
import { FetchedPage } from '../../shell/fetched-page'
import type { EditMaterialRequest } from '../../shell/material-focus'
import type { PreviewTab, VoiceDubbingProgress } from '../../shell/preview-tab'
import type { DesignScale } from '../../ui/design-scale'
import { useLatest } from '../../ui/use-latest'
import { PageScope } from './page-scope'
import { mixPreviewPage } from './page-sources'

export interface MixPreviewActions {
  onVoiceDubbingProgress: (tabKey: string, progress: VoiceDubbingProgress) => void
  onVariantsReady: (tabKey: string) => void
  onGoHome: () => void
  onNavigate: (tab: PreviewTab, key: string) => void
  onEditMaterial: (tab: PreviewTab, request: EditMaterialRequest) => void
}

export interface MixPreviewPageHostProps {
  tab: PreviewTab
  initialExportRatio: string
  designScale: DesignScale
  actionsRef: RefObject<MixPreviewActions>
}

export const MixPreviewPageHost = memo(function MixPreviewPageHost(props: MixPreviewPageHostProps) {
  const { tab, initialExportRatio, designScale, actionsRef } = props
  // Navigation needs the tab as it is at the time of the call, for instance its present task. With
  // the tab itself among the dependencies, each new tab object would bring new callbacks.
  const latestTab = useLatest(tab)
  const callbacks = useMemo(
    () => ({
      onVoiceDubbingProgress: (progress: VoiceDubbingProgress) =>
        actionsRef.current.onVoiceDubbingProgress(tab.key, progress),
      onVariantsReady: () => actionsRef.current.onVariantsReady(tab.key),
      onGoHome: () => actionsRef.current.onGoHome(),
      onNavigate: (key: string) => actionsRef.current.onNavigate(latestTab.current, key),
      onEditMaterial: (request: EditMaterialRequest) => actionsRef.current.onEditMaterial(latestTab.current, request),
    }),
    [actionsRef, latestTab, tab.key],
  )
  // A task of null reaches the page as undefined, and a tab without a generation counts as
  // generation 0.
  return (
    <PageScope page={tab.key} scale={designScale}>
      <FetchedPage
        source={mixPreviewPage}
        props={{
          pageKey: tab.key,
          timelineProject: tab.project,
          remixTaskId: tab.remixTaskId ?? undefined,
          previewGeneration: tab.generation ?? 0,
          initialVariantCount: tab.variantCount,
          initialExportRatio,
          voiceRequest: tab.voiceRequest,
          ...callbacks,
        }}
      />
    </PageScope>
  )
})
