/*
 * Keeps remix tasks: adds them, recognises their speech after a short delay, shapes them for the
 * client and removes them with what hangs on them. The row in the state holds shots and status,
 * while larger JSON documents lie in the store under a folder for each task. Status 0 waits for
 * recognition, 1 is ready and 2 has failed. recognise leads from 0 to 1 through keepRecognition,
 * or to 2 if the film has no known length.
 */
import type { RemixExport, RemixTask, RemixWork, StoredShot } from '../../common/records/remix'
import type { Service } from '../base/service'
import type { RemixExportRow, RemixTaskRow } from '../base/state'
import { fileOf, pathOf, secondsOf } from '../drive/files'
import { binOutputs } from '../drive/outputs'
import { eraseFiles } from '../drive/purge'
import { saidBehind } from '../sample/linked-films'
import { listen, type Recognition, toRecognition, toShots } from './recognition'

const RECOGNITION_SECONDS = 1
const DRAFT_BOX = 3
const REWRITE_LIMITS = { maxProductNameLength: 100, maxProductIntroLength: 500, maxOtherRequirementsLength: 500 }

export type TaskDocument = 'asr' | 'edit' | 'easy-mix'
/**
 * removeTasks deletes by the folder part of this name, so the two have to change together.
 */
const documentName = ({ enterpriseId, id }: RemixTaskRow, document: TaskDocument) =>
  `${enterpriseId}/remix-${id}/${document}.json`

export const writeDocument = ({ store }: Service, task: RemixTaskRow, document: TaskDocument, content: unknown) =>
  store.writeDocument(documentName(task, document), JSON.stringify(content))

export async function readDocument(service: Service, task: RemixTaskRow, document: TaskDocument) {
  const text = await service.store.readDocument(documentName(task, document))
  // The raw JSON passes through currentAddresses before it is parsed, so what comes back must
  // still be valid JSON.
  return text === undefined ? undefined : JSON.parse(service.currentAddresses(text))
}

export async function toTask(service: Service, task: RemixTaskRow, documents: TaskDocument[]): Promise<RemixTask> {
  const read = (document: TaskDocument) =>
    documents.includes(document) ? readDocument(service, task, document) : undefined
  const video = fileOf(service, task.videoFileId)
  return {
    taskId: task.id,
    title: task.title,
    taskTitle: task.title,
    taskStatus: task.status,
    sourceType: task.sourceType,
    catalogId: task.catalogId,
    videoFile: video,
    sourceVideoFile: video,
    audioFile: fileOf(service, task.audioFileId),
    rewriteShots: task.shots,
    rewriteLimits: REWRITE_LIMITS,
    hasEditJson: task.hasEdit,
    asrJson: await read('asr'),
    editJson: await read('edit'),
    easyMixJson: await read('easy-mix'),
    createTime: task.createTime,
    updateTime: task.updateTime,
  }
}

export const exportsOf = ({ state }: Service, taskId: number): RemixExportRow[] =>
  state.remixExports.where((entry) => entry.taskId === taskId)

export const toExport = (service: Service, { id, cloudFileId, createTime }: RemixExportRow): RemixExport => ({
  exportId: id,
  cloudFileId,
  createTime,
  resultFile: fileOf(service, cloudFileId),
})

/**
 * The cover is the first of three that is not empty: the task's own address, the url of its cover
 * file, the cover of the video.
 */
export function toWork(service: Service, task: RemixTaskRow): RemixWork {
  const video = fileOf(service, task.videoFileId)
  const projectName = service.state.drive.get(task.catalogId)?.name ?? ''
  return {
    taskId: task.id,
    taskTitle: task.title,
    title: task.title,
    sourceType: task.sourceType,
    sourceVideoFile: video,
    videoFile: video,
    coverUrl: service.currentAddresses(task.coverUrl) || fileOf(service, task.coverFileId)?.url || video?.coverUrl,
    updateTime: task.updateTime,
    exportCount: exportsOf(service, task.id).length,
    projectId: task.catalogId,
    catalogId: task.catalogId,
    projectName,
    catalogName: projectName,
  }
}

type NewTask = Pick<RemixTaskRow, 'enterpriseId' | 'title' | 'catalogId' | 'sourceType'> & Partial<RemixTaskRow>
/**
 * The given fields are spread last and win over the defaults, so one passed as undefined would
 * wipe its default. Without a status the task counts as ready; one that waits for recognition
 * needs status 0, which resumeRecognition looks for.
 */
export function addTask({ state }: Service, task: NewTask): RemixTaskRow {
  const now = new Date().toISOString()
  return state.remixTasks.add({
    status: 1,
    sourceUrl: '',
    videoFileId: 0,
    audioFileId: 0,
    coverFileId: 0,
    shots: [],
    coverUrl: '',
    hasEdit: false,
    recycled: false,
    createTime: now,
    updateTime: now,
    ...task,
  })
}

export const touchTask = ({ state }: Service, task: RemixTaskRow, changes: Partial<RemixTaskRow> = {}) =>
  state.remixTasks.update(task, { ...changes, updateTime: new Date().toISOString() })

/** Keeps what was heard and makes the first script of it. */
export async function keepRecognition(service: Service, task: RemixTaskRow, recognition: Recognition): Promise<void> {
  // Written first, so that the task is not marked ready before its document is there. If writing
  // fails, status and shots stay as they were.
  await writeDocument(service, task, 'asr', recognition)
  touchTask(service, task, { status: 1, shots: toShots(task.id, recognition) })
}

export function recognise(service: Service, task: RemixTaskRow): void {
  service.later(RECOGNITION_SECONDS, async () => {
    // The task may have been removed during the delay.
    if (!service.state.remixTasks.get(task.id)) return
    const video = pathOf(service, task.videoFileId)
    const measured = () => (video ? service.programs.duration(video).catch(() => 0) : 0)
    // The film is measured only if the drive gives no length for it. A missing path or a failed
    // measurement counts as 0 and ends in status 2.
    const seconds = secondsOf(service, task.videoFileId) || (await measured())
    if (!seconds) return void touchTask(service, task, { status: 2 })
    const durationMs = Math.round(seconds * 1000)
    const heard = saidBehind(task.sourceUrl, durationMs) ?? listen(durationMs)
    // Without a sound stream there are shots, but nothing was said in them.
    const said = task.audioFileId ? heard : heard.map((line) => ({ ...line, text: '' }))
    await keepRecognition(service, task, toRecognition(said))
  })
}
export function resumeRecognition(service: Service): void {
  for (const task of service.state.remixTasks.where(({ status }) => status === 0)) recognise(service, task)
}

/** By id: known shots are updated, new ones added. The others stay, unless the list replaces them. */
export function mergeShots(stored: StoredShot[], given: StoredShot[], replace: boolean): StoredShot[] {
  // Needed even when the list replaces everything, because a given shot is laid over its stored
  // one and inherits the fields it leaves out. With A and B stored and B and C given, the result
  // holds A, B and C, or just B and C on replacing. Of a shotId given twice, the later one counts.
  const before = new Map(stored.map((shot) => [shot.shotId, shot]))
  const merged = new Map(replace ? [] : before)
  for (const shot of given) merged.set(shot.shotId, { ...before.get(shot.shotId), ...shot })
  return [...merged.values()].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0))
}

export function binTasks(service: Service, tasks: RemixTaskRow[], recycled: boolean): void {
  for (const task of tasks) {
    touchTask(service, task, { recycled })
    const films = exportsOf(service, task.id).map(({ cloudFileId }) => cloudFileId)
    binOutputs(service.state, films, recycled)
  }
}

/** Tasks of one enterprise end with their documents, their films and the source files that no other task uses. */
export async function removeTasks(service: Service, tasks: RemixTaskRow[]): Promise<void> {
  const { state, store } = service
  const ids = new Set(tasks.map((task) => task.id))
  const exports = state.remixExports.where((entry) => ids.has(entry.taskId))
  // The rows go first, so that the files counted as used below are those of the remaining tasks.
  // The exports were read before, as their films are still to be erased.
  state.remixTasks.remove(tasks)
  state.remixExports.remove(exports)
  state.rewrites.remove(state.rewrites.where((entry) => ids.has(entry.taskId)))
  state.chats.remove(state.chats.where((entry) => ids.has(entry.taskId)))

  const filesOf = ({ videoFileId, audioFileId, coverFileId }: RemixTaskRow) => [videoFileId, audioFileId, coverFileId]
  const used = new Set(state.remixTasks.all().flatMap(filesOf))
  const sources = tasks.flatMap(filesOf).filter((id) => !used.has(id))
  // Files of another upload type stay in the drive even if no task uses them any more. A draft
  // video shared by tasks 1 and 2 also stays when only task 1 is removed, because task 2 keeps it
  // among the used ones.
  const drafts = sources.filter((id) => state.drive.get(id)?.uploadType === DRAFT_BOX)
  const films = exports.map(({ cloudFileId }) => cloudFileId)
  // One enterprise id is passed for all files, so tasks of two enterprises must not be mixed. An
  // empty list passes 0 and no files.
  await eraseFiles(service, tasks[0]?.enterpriseId ?? 0, [...films, ...drafts])
  for (const task of tasks) await store.removeDocuments(`${task.enterpriseId}/remix-${task.id}`)
}
