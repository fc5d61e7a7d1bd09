import type { MixProject } from '../../../../common/records/mix-project'
import { storedTimeline } from '../../../model/reader/stored-timeline'
import { draftsOfWindow } from '../../../workbench/saving/drafts'
import { unlessTaskIsGone } from '../../../workbench/saving/task-gone'

export const AUTOSAVE_DELAY_MS = 15000

export const timelineDrafts = draftsOfWindow<MixProject>((taskId) => ({
  write: (project) =>
    unlessTaskIsGone(taskId, window.remix.saveEdit({ taskId, editJson: { ...storedTimeline(project) } })),
  delay: AUTOSAVE_DELAY_MS,
  retryDelay: AUTOSAVE_DELAY_MS,
}))
