import type { BackgroundTask } from './records/cloud'

/** What became of the task list since the last one of these. */
export interface TaskChanges {
  /** The tasks that changed, whole. */
  tasks: BackgroundTask[]
  /** Every task's id, newest first; left out while tasks neither came nor went. */
  ids?: string[]
}

/** Tasks that did not change stay the same objects. Undefined when the list lacks a task that it should have. */
export function mergeTaskChanges(list: BackgroundTask[], { tasks, ids }: TaskChanges): BackgroundTask[] | undefined {
  const known = new Map([...list, ...tasks].map((task) => [task.id, task]))
  const merged = (ids ?? [...known.keys()]).flatMap((id) => known.get(id) ?? [])
  return merged.length === (ids ?? list).length ? merged : undefined
}
