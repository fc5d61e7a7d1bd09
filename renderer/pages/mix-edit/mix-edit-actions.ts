/*
 * Connects an editor page with the window's actions, many of which need to know the tab they are
 * meant for. `callbacksOf` binds the tab key and the task id once and looks the actions up at each
 * call, so a page that holds old callbacks still reaches the newest actions. The type of the
 * page's callbacks is taken from its result, so a callback added there becomes part of the page's
 * props.
 */
import type { RefObject } from 'react'
import type { MixProject } from '../../../common/records/mix-project'
import type { BatchVoiceRequest } from '../../shell/preview-tab'
import type { MixEditSaveStatus } from '../../shell/title-bar/mix-edit-header-bar'

/** What the window does for its editors, by tab. */
export interface MixEditActions {
  onInitialTabConsumed: (taskId?: number) => void
  onGoHome: () => void
  onNavigate: (key: string) => void
  onRegisterExport: (tabKey: string, openExport: () => void) => void
  onRegisterSaveStatus: (tabKey: string, status: MixEditSaveStatus | undefined) => void
  onRegisterOpenShortcuts: (tabKey: string, openShortcuts: () => void) => void
  onRegisterProjectTitle: (tabKey: string, title: string) => void
  onRegisterTitleCommit: (tabKey: string, commit: (title: string) => void) => void
  onBatchMixPreview: (
    tabKey: string,
    hostTaskId: number | undefined,
    project: MixProject,
    variantCount: number,
    voices: BatchVoiceRequest,
    remixTaskId?: number | null,
  ) => void
  onProjectSnapshotChange: (project: MixProject) => void
  onPreviewCanvasRatioChange: (ratio: string) => void
}

/** One page's callbacks; they never change, so that the page may depend on them. */
export function callbacksOf(actionsRef: RefObject<MixEditActions>, tabKey: string, taskId: number | undefined) {
  // Has to stay a function: reading `current` once here would tie the callbacks to the actions of
  // that moment.
  const actions = () => actionsRef.current
  // Each call makes new functions, so the caller must keep this object for the page's effects not
  // to run again.
  return {
    onInitialTabConsumed: () => actions().onInitialTabConsumed(taskId),
    onGoHome: () => actions().onGoHome(),
    onNavigate: (key: string) => actions().onNavigate(key),
    onRegisterExport: (openExport: () => void) => actions().onRegisterExport(tabKey, openExport),
    onRegisterSaveStatus: (status?: MixEditSaveStatus) => actions().onRegisterSaveStatus(tabKey, status),
    onRegisterOpenShortcuts: (open: () => void) => actions().onRegisterOpenShortcuts(tabKey, open),
    onRegisterProjectTitle: (title: string) => actions().onRegisterProjectTitle(tabKey, title),
    onRegisterTitleCommit: (commit: (title: string) => void) => actions().onRegisterTitleCommit(tabKey, commit),
    // The bound `taskId` goes in as `hostTaskId`; the optional `task` is a separate id and becomes
    // `remixTaskId`.
    onBatchMixPreview: (project: MixProject, count: number, voices: BatchVoiceRequest, task?: number | null) =>
      actions().onBatchMixPreview(tabKey, taskId, project, count, voices, task),
    // Passed on without the tab key, as is the ratio below.
    onProjectSnapshotChange: (project: MixProject) => actions().onProjectSnapshotChange(project),
    onPreviewCanvasRatioChange: (ratio: string) => actions().onPreviewCanvasRatioChange(ratio),
  }
}

export type MixEditCallbacks = ReturnType<typeof callbacksOf>
