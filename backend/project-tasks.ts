import type { Service } from './base/service'
import type { State } from './base/state'
import { removeClones } from './clone/replicas'
import { removeImages } from './image/pictures'
import { removeTasks } from './remix/tasks'

/** A deleted project takes all its tasks along. */
export async function removeTasksOf(service: Service, projectId: number): Promise<void> {
  const { remixTasks, clones, images } = service.state
  await removeTasks(
    service,
    remixTasks.where((task) => task.catalogId === projectId),
  )
  await removeClones(
    service,
    clones.where((task) => task.request.catalogId === projectId),
  )
  await removeImages(
    service,
    images.where((task) => task.projectId === projectId),
  )
}

/** When a project becomes a folder of another one, its tasks belong there. */
export function adoptTasks({ remixTasks, clones, images }: State, from: number, to: number): void {
  for (const task of remixTasks.where(({ catalogId }) => catalogId === from)) remixTasks.update(task, { catalogId: to })
  for (const task of clones.where(({ request }) => request.catalogId === from))
    clones.update(task, { request: { ...task.request, catalogId: to } })
  for (const task of images.where(({ projectId }) => projectId === from)) images.update(task, { projectId: to })
}
