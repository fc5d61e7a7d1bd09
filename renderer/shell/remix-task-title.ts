import { stripVideoExtension } from '../ui/file-names'

export const UNTITLED_CREATIVE_TITLE = '未命名创意'

const MACHINE_NAME = /^(?:watermark[-_]?)?(?:[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12}|[\da-f]{32})$/i

interface NamedFile {
  name?: string | null
}

export interface TitledTask {
  title?: string | null
  taskTitle?: string | null
  videoFile?: NamedFile | null
  sourceVideoFile?: NamedFile | null
}

/** The name a user gave, else that of the source video; names made by machines say nothing. */
export function remixTaskTitle(task: TitledTask): string {
  const names = [task.title ?? task.taskTitle, task.videoFile?.name || task.sourceVideoFile?.name]
  const readable = names.map((name) => stripVideoExtension(name ?? '')).find((name) => name && !MACHINE_NAME.test(name))
  return readable ?? UNTITLED_CREATIVE_TITLE
}
