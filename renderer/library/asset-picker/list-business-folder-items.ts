// The hidden folders of task outputs hold no files of their own: their content is put together from the tasks.
import type { CloudItem, CloudUploadType } from '../../../common/records/cloud'
import type { FileRecord } from '../../../common/records/remix'
import { fromChinese } from '../../i18n/translate'

const BUSINESS_FOLDER_KIND = { clone: 4, remix: 5, aiImage: 6 } as const

export interface BusinessFolderItem extends CloudItem {
  virtual: true
  source: 'clone' | 'remix' | 'image-gen'
  sourceTaskId: number
  selectable: boolean
  resultIndex?: number
}

const FILE_FORMATS: Readonly<Record<string, number>> = Object.fromEntries([
  ...['mp4', 'mov', 'avi', 'mkv', 'webm', 'flv', 'm4v'].map((extension, index) => [extension, 10 + index]),
  ...['jpg', 'jpeg', 'png', 'gif', 'webp', 'bmp'].map((extension, index) => [extension, 20 + index]),
])

interface OutputOrigin {
  source: BusinessFolderItem['source']
  sourceTaskId: number
  uploadType: CloudUploadType
  selectable: boolean
  createTime?: string
}

export function toBusinessFolderItem(file: FileRecord, origin: OutputOrigin): BusinessFolderItem {
  const extension = (file.extension ?? '').replace(/^\./, '').toLowerCase()
  return {
    id: file.id,
    parentId: 0,
    name: file.name,
    folder: false,
    fileFormat: FILE_FORMATS[extension] ?? 0,
    extension,
    fileSize: file.fileSize ?? 0,
    mimeType: '',
    url: file.url,
    coverUrl: file.coverUrl,
    spriteUrl: file.spriteUrl,
    indexJson: file.indexJson,
    status: 0,
    virtual: true,
    ...origin,
    updateTime: origin.createTime,
  }
}

async function cloneOutputs(projectId: number): Promise<BusinessFolderItem[]> {
  const { items } = await window.clone.list(1000)
  return items.flatMap(({ id, catalogId, resultFile, createTime }) =>
    catalogId === projectId && resultFile
      ? toBusinessFolderItem(resultFile, {
          source: 'clone',
          sourceTaskId: id,
          uploadType: 1,
          selectable: true,
          createTime,
        })
      : [],
  )
}

async function remixExports(projectId: number): Promise<BusinessFolderItem[]> {
  const { items: works } = await window.remix.listWorks({ catalogId: projectId, page: 1, size: 10000 })
  if (!works.length) return []
  const exportsOf = await window.remix.listTaskExportsBatch(works.map(({ taskId }) => taskId))
  return works.flatMap(({ taskId }) => {
    const made = exportsOf.find((entry) => entry.taskId === taskId)?.items ?? []
    return made.flatMap(({ resultFile, createTime }) =>
      resultFile
        ? toBusinessFolderItem(resultFile, {
            source: 'remix',
            sourceTaskId: taskId,
            uploadType: 2,
            selectable: false,
            createTime,
          })
        : [],
    )
  })
}

const timeOf = ({ createTime }: CloudItem): number => Date.parse(createTime ?? '') || 0

async function aiImages(projectId: number): Promise<BusinessFolderItem[]> {
  const outputs: BusinessFolderItem[] = []
  for (const genType of [1, 2, 3]) {
    const answer = await window.imageGen.listTasks({ genType, projectId, page: 1, pageSize: 1000 })
    if (!answer.ok) continue
    for (const { id: taskId, results, createTime, updateTime } of answer.data.items)
      for (const { index = 0, status, ossKey, url } of results) {
        if (status !== 2 || !ossKey) continue
        outputs.push({
          // Below zero: these are no files of the drive. The backend reads task and result back out of the number.
          id: -(taskId * 100 + index + 1),
          parentId: 0,
          uploadType: 6,
          name: `${fromChinese('AI商品图')}-${taskId}-${index + 1}.png`,
          folder: false,
          fileFormat: FILE_FORMATS.png,
          extension: 'png',
          fileSize: 0,
          mimeType: 'image/png',
          url,
          coverUrl: url,
          spriteUrl: '',
          indexJson: '',
          virtual: true,
          source: 'image-gen',
          sourceTaskId: taskId,
          resultIndex: index,
          selectable: true,
          createTime,
          updateTime,
        })
      }
  }
  return outputs.sort((a, b) => timeOf(b) - timeOf(a))
}

/** Empty as well when the tasks can't be listed. */
export async function listBusinessFolderItems(projectId: number, businessKind: number): Promise<BusinessFolderItem[]> {
  if (!projectId) return []
  try {
    if (businessKind === BUSINESS_FOLDER_KIND.clone) return await cloneOutputs(projectId)
    if (businessKind === BUSINESS_FOLDER_KIND.remix) return await remixExports(projectId)
    return businessKind === BUSINESS_FOLDER_KIND.aiImage ? await aiImages(projectId) : []
  } catch {
    return []
  }
}
