import type { MixProject } from '../../common/records/mix-project'

/** The workbench shows another route; the detail names it. */
export const WORKBENCH_NAVIGATE_EVENT = 'lumivast:workbench-navigate'
/** An editor is shown again; the detail is its page key. */
export const MIX_EDIT_REFRESH_EVENT = 'lumivast:mix-edit-refresh'
export const OPEN_TASK_PREVIEW_EVENT = 'lumivast:open-task-preview'

/** A saved task that the works list wants to show. */
export interface OpenTaskPreview {
  taskId: number
  project?: MixProject
  title: string
  variantCount: number
}
