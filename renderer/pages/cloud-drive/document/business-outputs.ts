// What tasks have made, shown as files. They belong to their tasks: only a whole task is deleted or brought back.
import type { CloudItem } from '../../../../common/records/cloud'
import type { FileRecord, RemixExport, RemixWork } from '../../../../common/records/remix'
import { fromChinese, type I18nKey, translate } from '../../../i18n/translate'
import { toBusinessFolderItem } from '../../../library/asset-picker/list-business-folder-items'
import { type ListAnswer, PAGE_SIZE } from './remote-list'

export type BusinessView = 'remix' | 'clone' | 'ai'

/** In the order of their tabs. */
export const AI_GEN_TYPES = [4, 1, 2, 3] as const
export type AiGenType = (typeof AI_GEN_TYPES)[number]
export const AI_GEN_LABELS = {
  4: 'mixCloud.business.ai.replace',
  1: 'mixCloud.business.ai.hotCover',
  2: 'mixCloud.business.ai.productSet',
  3: 'mixCloud.business.ai.detailPage',
} as const satisfies Record<AiGenType, I18nKey>

export interface BusinessMeta {
  business: BusinessView
  taskId: number
  projectName: string
  genType?: AiGenType
  /** How many outputs of the task this page lists. */
  outputCount: number
}
export interface BusinessItem extends CloudItem {
  businessMeta: BusinessMeta
}

export interface BusinessQuery {
  view: BusinessView
  aiGenType: AiGenType
  recycled: boolean
  /** 0 for every project. */
  projectId: number
  page: number
}

interface ItemFields {
  /** No files of the drive: below 0, and one of its kind on every page. */
  id: number
  /** A task that has nothing to show is listed by its name. */
  file: Partial<FileRecord>
  image?: boolean
  createTime?: string
  updateTime?: string
  meta: BusinessMeta
}

function toBusinessItem({ id, file, image = false, createTime, updateTime, meta }: ItemFields): BusinessItem {
  const source = { remix: 'remix', clone: 'clone', ai: 'image-gen' } as const
  const item = toBusinessFolderItem(
    { name: '', url: '', ...file, id },
    {
      source: source[meta.business],
      sourceTaskId: meta.taskId,
      uploadType: image ? 6 : 1,
      selectable: false,
      createTime,
    },
  )
  return { ...item, updateTime: updateTime || createTime, businessMeta: meta }
}

const projectNameOf = ({ projectName, catalogName }: { projectName?: string; catalogName?: string }) =>
  projectName || catalogName || ''

const ASKED_AT_ONCE = 6

async function exportsOf(taskIds: number[]): Promise<ReadonlyMap<number, readonly RemixExport[]>> {
  if (!taskIds.length) return new Map()
  try {
    const answers = await window.remix.listTaskExportsBatch(taskIds)
    return new Map(answers.map(({ taskId, items }) => [Number(taskId), items]))
  } catch {
    const found = new Map<number, RemixExport[]>()
    for (let start = 0; start < taskIds.length; start += ASKED_AT_ONCE)
      await Promise.all(
        taskIds.slice(start, start + ASKED_AT_ONCE).map(async (taskId) => {
          found.set(taskId, await window.remix.listTaskExports(taskId).catch(() => []))
        }),
      )
    return found
  }
}

function remixItems(work: RemixWork, exports: readonly RemixExport[], recycled: boolean): BusinessItem[] {
  const { taskId, title, taskTitle, updateTime } = work
  const films = exports.filter(({ resultFile }) => resultFile)
  const meta = { business: 'remix', taskId, projectName: projectNameOf(work), outputCount: films.length } as const
  if (films.length)
    return films.map(({ exportId, resultFile, createTime }) =>
      toBusinessItem({ id: -(exportId * 10 + 2), file: resultFile ?? {}, createTime, meta }),
    )
  const name = taskTitle || title || translate('mixCloud.business.task', { id: taskId })
  return recycled ? [toBusinessItem({ id: -(taskId * 10 + 3), file: { name }, createTime: updateTime, meta })] : []
}

async function listRemixOutputs({ projectId, recycled, page }: BusinessQuery): Promise<ListAnswer<BusinessItem>> {
  const { items: works, total } = await window.remix.listWorks({
    ...(projectId > 0 && { catalogId: projectId }),
    ...(recycled && { recycled }),
    page,
    size: PAGE_SIZE,
  })
  const exports = await exportsOf(works.map(({ taskId }) => taskId))
  return { items: works.flatMap((work) => remixItems(work, exports.get(work.taskId) ?? [], recycled)), total }
}

async function listCloneOutputs({ projectId, recycled, page }: BusinessQuery): Promise<ListAnswer<BusinessItem>> {
  const { items: tasks, total } = await window.clone.list({
    sortField: 'updateTime',
    ...(projectId > 0 && { projectId }),
    ...(recycled && { recycled }),
    page,
    size: PAGE_SIZE,
  })
  const items = tasks.flatMap((task) => {
    const { id: taskId, resultFile, coverUrl, createTime, updateTime } = task
    if (!resultFile && !recycled) return []
    const file = resultFile
      ? { ...resultFile, coverUrl: resultFile.coverUrl || coverUrl }
      : { name: translate('mixCloud.business.cloneTask', { id: taskId }), coverUrl }
    const outputCount = resultFile ? 1 : 0
    const meta = { business: 'clone', taskId, projectName: projectNameOf(task), outputCount } as const
    return toBusinessItem({ id: -(taskId * 10 + 1), file, createTime, updateTime, meta })
  })
  return { items, total }
}

const RESULT_DONE = 2

async function listAiImageOutputs(query: BusinessQuery): Promise<ListAnswer<BusinessItem>> {
  const { aiGenType: genType, projectId, recycled, page } = query
  const answer = await window.imageGen.listTasks({
    genType,
    sortField: 'updateTime',
    ...(projectId > 0 && { projectId }),
    ...(recycled && { recycled }),
    page,
    pageSize: PAGE_SIZE,
  })
  if (!answer.ok) throw new Error(answer.error)
  const items = answer.data.items.flatMap((task) => {
    const { id: taskId, genTypeLabel, results, createTime, updateTime } = task
    const label = fromChinese(genTypeLabel || 'AI图片')
    const shown = results.filter(({ url, status }) => url && (recycled || status === RESULT_DONE))
    const common = {
      image: true,
      createTime,
      updateTime,
      meta: { business: 'ai', taskId, projectName: '', genType, outputCount: shown.length } as const,
    }
    const pictures = shown.map(({ index = 0, url }) => {
      const file = { name: `${label}-${taskId}-${index + 1}.png`, extension: 'png', url, coverUrl: url }
      return toBusinessItem({ id: -(taskId * 1000 + index + 1), file, ...common })
    })
    if (pictures.length || !recycled) return pictures
    return [toBusinessItem({ id: -(taskId * 1000 + 999), file: { name: `${label} ${taskId}` }, ...common })]
  })
  return { items, total: answer.data.total }
}

/** One page of tasks; a task can have several outputs. */
export function listBusinessOutputs(query: BusinessQuery): Promise<ListAnswer<BusinessItem>> {
  if (query.view === 'clone') return listCloneOutputs(query)
  return query.view === 'remix' ? listRemixOutputs(query) : listAiImageOutputs(query)
}

/** Tasks, and their outputs, that chosen items stand for. */
export interface ChosenTasks {
  business: BusinessView
  taskIds: number[]
  outputs: number
}

export function chosenTasks(items: readonly BusinessItem[]): ChosenTasks | undefined {
  const [first] = items
  if (!first) return undefined
  const outputs = new Map(items.map(({ businessMeta }) => [businessMeta.taskId, businessMeta.outputCount]))
  return {
    business: first.businessMeta.business,
    taskIds: [...outputs.keys()],
    outputs: [...outputs.values()].reduce((sum, count) => sum + count, 0),
  }
}
