/*
 * Opens preview tabs by two ways: a window event for saved tasks, and a returned function for the
 * editor. Both derive the tab key from the project's id, with a made-up id where it is blank. Only
 * the editor's way starts the compose overlay and may ask for a voice-over.
 */
import { useEffect } from 'react'
import type { MixEditActions } from '../../pages/mix-edit/mix-edit-actions'
import { OPEN_TASK_PREVIEW_EVENT, type OpenTaskPreview } from '../../shell/page-events'
import { previewTabKey } from '../../shell/preview-tab'
import type { Navigation } from '../navigation'
import type { ComposeActions } from './use-compose-overlay'

/**
 * Both counters belong to the module, so their numbers go on rising when the hook is mounted
 * again.
 */
let voiceRequests = 0
let previewsWithoutId = 0

function openTaskPreview(navigation: Navigation, detail?: OpenTaskPreview) {
  if (!detail?.project) return
  const { project, taskId, title, variantCount } = detail
  // A blank id with task 12 gives tmp-12, so opening that task again leads to the same key.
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
    // A config that is enabled but names no voice asks for no voice-over.
    const speaks = config.enabled && config.voiceIds.length > 0
    // The counter rises only for a blank id, and each such preview gets a key of its own.
    const key = previewTabKey(project.id.trim() || `tmp-${++previewsWithoutId}`)
    // Comes before the tab is shown, because the overlay ignores reports for a tab that has not
    // begun.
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
