import { useEffect } from 'react'
import type { MixProject } from '../../../common/records/mix-project'
import { previewTabKey } from '../../shell/preview-tab'
import type { Navigation } from '../navigation'
import type { MixEditActions } from '../page-hosts/mix-edit-page-host'
import type { ComposeActions } from './use-compose-overlay'

export const OPEN_TASK_PREVIEW_EVENT = 'lumivast:open-task-preview'

/** A saved task that the works list wants to show. */
export interface OpenTaskPreview {
  taskId: number
  project?: MixProject
  title: string
  variantCount: number
}

let voiceRequests = 0
let previewsWithoutId = 0

function openTaskPreview(navigation: Navigation, detail?: OpenTaskPreview) {
  if (!detail?.project) return
  const { project, taskId, title, variantCount } = detail
  const key = previewTabKey(project.id.trim() || `tmp-${taskId}`)
  navigation.showSavedPreview({ key, project, variantCount, title, remixTaskId: taskId })
}

/** Opens previews of saved tasks by itself; answers how the editor opens one of its project. */
export function usePreviewTabs(navigation: Navigation, compose: ComposeActions) {
  useEffect(() => {
    const open = (event: Event) => openTaskPreview(navigation, (event as CustomEvent<OpenTaskPreview>).detail)
    window.addEventListener(OPEN_TASK_PREVIEW_EVENT, open)
    return () => window.removeEventListener(OPEN_TASK_PREVIEW_EVENT, open)
  }, [navigation])

  const openBatchPreviewTab: MixEditActions['onBatchMixPreview'] = (
    editorKey,
    hostTaskId,
    project,
    variantCount,
    config,
    remixTaskId,
  ) => {
    const speaks = config.enabled && config.voiceIds.length > 0
    const key = previewTabKey(project.id.trim() || `tmp-${++previewsWithoutId}`)
    compose.begin(key, speaks)
    navigation.showHandedOver({
      key,
      project,
      variantCount,
      voiceRequest: speaks ? { id: ++voiceRequests, config } : undefined,
      title: navigation.state.titles[editorKey] ?? '',
      remixTaskId: remixTaskId ?? hostTaskId ?? null,
    })
  }
  return { openBatchPreviewTab }
}
