/*
 * Contract for image generation: uploading inputs, building prompts, creating tasks and saving
 * results. Every member is a wrapped request, so failures arrive as { ok: false, error } and
 * callers test `ok` first. This object declares no push, so a page reads a task's state here by
 * asking listTasks or getTask again.
 */
import type { ImageBytes } from '../common/records/core'
import type {
  ImageGenOptions,
  ImageGenTask,
  ImageResultRef,
  ImageTaskQuery,
  ImageTaskRequest,
  ImageTextEdit,
  ImageUnderstanding,
  ImageUnderstandRequest,
  ReplicateMergeRequest,
  ReplicateTaskRequest,
  SavedImages,
} from '../common/records/image-gen'
import { wrapped } from './member'

/**
 * Several members take a bare number or array, and the compiler cannot tell their meanings apart:
 * deleteTask(3) names a task by id, while clearTasks(3) names a genType. The batch members send
 * the array itself, not an { ids } object as the cloud ones do. Where the answer is typed unknown,
 * rely on `ok` alone. resultTexts may hold null entries, so check each text before use.
 */
export const imageGen = {
  uploadImages: wrapped<(request: { images: ImageBytes[] }) => { keys: string[] }>('image-gen:uploadImages'),
  readClipboardImage: wrapped<() => ImageBytes | null>('image-gen:readClipboardImage'),
  options: wrapped<() => ImageGenOptions>('image-gen:options'),
  understand: wrapped<(request: ImageUnderstandRequest) => ImageUnderstanding>('image-gen:understand'),
  resultTexts: wrapped<(result: ImageResultRef) => { texts: (string | null)[] }>('image-gen:resultTexts'),
  createTextEdit: wrapped<(edit: ImageTextEdit) => unknown>('image-gen:createTextEdit'),
  replicateMergePrompt: wrapped<(request: ReplicateMergeRequest) => { content: string }>(
    'image-gen:replicateMergePrompt',
  ),
  replicatePrompts: wrapped<(request: Record<string, unknown>) => unknown>('image-gen:replicatePrompts'),
  createReplicateTask: wrapped<(request: ReplicateTaskRequest) => unknown>('image-gen:createReplicateTask'),
  createTasks: wrapped<(request: ImageTaskRequest) => unknown>('image-gen:createTasks'),
  sceneMatch: wrapped<(request: Record<string, unknown>) => unknown>('image-gen:sceneMatch'),
  listTasks: wrapped<(query: ImageTaskQuery) => { items: ImageGenTask[]; total: number }>('image-gen:listTasks'),
  getTask: wrapped<(id: number) => ImageGenTask>('image-gen:getTask'),
  deleteTask: wrapped<(id: number) => unknown>('image-gen:deleteTask'),
  clearTasks: wrapped<(genType: number) => unknown>('image-gen:clearTasks'),
  batchDelete: wrapped<(ids: number[]) => unknown>('image-gen:batchDelete'),
  batchRestore: wrapped<(ids: number[]) => unknown>('image-gen:batchRestore'),
  batchPurge: wrapped<(ids: number[]) => unknown>('image-gen:batchPurge'),
  downloadResult:
    wrapped<(result: ImageResultRef) => { cancelled: boolean; filePath?: string }>('image-gen:downloadResult'),
  saveResults: wrapped<(request: { items: ImageResultRef[] }) => SavedImages>('image-gen:saveResults'),
  saveInputImage:
    wrapped<
      (image: { url: string; name: string }) => {
        /**
         * Separate from `saved`: the type lets a call be neither cancelled nor saved, so a false
         * value here does not prove that a file was written.
         */
        cancelled: boolean
        saved: boolean
        /**
         * Both paths are optional, so check them before showing where the image went.
         */
        directory?: string
        filePath?: string
      }
    >('image-gen:saveInputImage'),
}
