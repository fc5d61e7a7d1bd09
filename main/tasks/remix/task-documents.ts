import { defaultError } from '../../../common/errors'
import type { RemixTask } from '../../../common/records/remix'
import { withQuery } from '../../cloud/paths'
import { requestJson } from '../../core/backend-client'
import { taskIdOf } from '../ids'
import { REMIX_API } from '../paths'

export interface WantedDocuments {
  includeJson?: boolean
  includeEditJson?: boolean
}

/** A document that an older backend sends as the text it stores. */
function parseDocument<T>(value: T): T | undefined {
  if (typeof value !== 'string') return value
  return value.trim() ? JSON.parse(value) : undefined
}

function parseOrDrop<T>(value: T): T | undefined {
  try {
    return parseDocument(value)
  } catch {
    return undefined
  }
}

/** The timeline is not dropped when it is broken: an editor that opened without it would save over it. */
function parseTimeline(value: RemixTask['editJson']): RemixTask['editJson'] {
  try {
    return parseDocument(value)
  } catch {
    throw defaultError('时间线数据损坏，无法打开')
  }
}

const withDocuments = (task: RemixTask): RemixTask => ({
  ...task,
  ...('easyMixJson' in task && { easyMixJson: parseOrDrop(task.easyMixJson) }),
  ...('asrJson' in task && { asrJson: parseOrDrop(task.asrJson) }),
})

export async function getTask(taskId: unknown, wanted: WantedDocuments = {}): Promise<RemixTask> {
  const includeJson = wanted?.includeJson !== false
  const includeEditJson = wanted?.includeEditJson === false ? false : undefined
  const path = withQuery(REMIX_API.task(taskIdOf(taskId)), { includeJson, includeEditJson })
  const task = withDocuments(await requestJson<RemixTask>(path))
  return 'editJson' in task ? { ...task, editJson: parseTimeline(task.editJson) } : task
}

/** A task as it comes back from a change, whose success no broken document may turn into a failure. */
export const changedTask = (task: RemixTask | null | undefined): RemixTask | undefined =>
  task ? { ...withDocuments(task), ...('editJson' in task && { editJson: parseOrDrop(task.editJson) }) } : undefined
