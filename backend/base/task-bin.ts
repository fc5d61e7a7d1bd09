import { missing, notAllowed } from './refusal'
import type { Call } from './routes'
import type { User } from './state'
import type { Table } from './store'

interface Task {
  id: number
  enterpriseId: number
}

/** A task of the caller's enterprise; another's answers like a missing one. */
export function ownTask<T extends Task>(table: Table<T>, { input, user }: Call, name = 'taskId'): T {
  const task = table.get(input.id(name))
  if (task?.enterpriseId !== user.enterpriseId) throw missing('任务不存在')
  return task
}

/** Those that still exist; none at all is an error. */
export function ownTasks<T extends Task>(table: Table<T>, { input, user }: Call, name: string): T[] {
  const tasks = input.ids(name).flatMap((id) => table.get(id) ?? [])
  const own = tasks.filter((task) => task.enterpriseId === user.enterpriseId)
  if (!own.length) throw missing('任务不存在')
  return own
}

/** What lies in the recycle bin is gone for good only when the owner says so. */
export function mayPurge(user: User, tasks: { recycled: boolean }[]): void {
  if (user.userType !== 1 && tasks.some((task) => task.recycled)) throw notAllowed('仅主账号可以彻底删除')
}
