import { objects } from '../../../bridge/objects'
import { defaultError } from '../../../common/errors'
import type { LibraryKind, LibraryQuery } from '../../../common/records/cloud'
import type { Page } from '../../../platform/desktop'
import { handle, sendTo } from '../../core/channels'
import { reasonOf } from '../../core/failures'
import { answerWith } from '../answer'
import { createFolders, folderTree, recycleItems, restoreItems } from '../drive/drive'
import { MEDIA_EXTENSIONS } from '../media-kinds'
import { pickFiles } from '../pick-files'
import { uploadLocalFiles } from '../upload/upload-files'
import { listShelf, SHELVES } from './drive-library'
import { findMusic } from './music-catalogue'

const { library } = objects
const uploadTypeOf = (kind: LibraryKind) => (kind === 'my-music' ? 4 : 1)
const driveIds = (ids: string[]) => (ids ?? []).map((id) => Number(String(id).replace(/^folder-/, '')))

async function list(query: LibraryQuery) {
  const shelf = SHELVES[query.kind]
  const { items, ...more } =
    query.kind === 'music' ? await findMusic(query) : { items: shelf ? await listShelf(shelf, query) : [] }
  return { ...more, page: { items, total: items.length, page: 1, pageSize: query.pageSize ?? items.length } }
}

async function upload(page: Page, { parentId = 0 }: { parentId?: number }) {
  const filters = [{ name: '视频', extensions: [...MEDIA_EXTENSIONS.video] }]
  const files = await pickFiles({ title: '选择要上传的视频', filters, multiple: true })
  if (!files.length) return { ok: true as const, canceled: true }
  const { items, errors, tonemapped } = await uploadLocalFiles({ uploadType: 1, parentId, files })
  const uploaded = items.map(({ id, name }) => ({ materialId: String(id), filename: name }))
  for (const one of uploaded) sendTo(page, library.onUploaded, one)
  if (!uploaded.length) return { ok: false as const, error: errors.join('；'), tonemapped }
  return { ok: true as const, canceled: false, ...uploaded[0], errors, tonemapped }
}

/** The requests of the `library` object. */
export function registerLibraryIpc(): void {
  handle(library.list, (_page, query) => answerWith('加载失败', () => list(query)))
  handle(library.folders, (_page, { kind }) => answerWith('加载失败', () => folderTree(uploadTypeOf(kind))))
  handle(library.createFolder, (_page, { kind, parentId, name }) =>
    answerWith('文件夹创建失败', async () => {
      const { items } = await createFolders([{ uploadType: uploadTypeOf(kind), parentId, name }])
      const [folder] = items
      if (!folder) throw defaultError('文件夹创建失败')
      return { folder }
    }),
  )
  handle(library.upload, (page, request) =>
    upload(page, request ?? {}).catch((failure) => ({
      ok: false,
      error: reasonOf(failure, '上传失败'),
      tonemapped: [],
    })),
  )
  handle(library.batchDelete, (_page, { ids }) => answerWith('删除失败', () => recycleItems(driveIds(ids))))
  handle(library.batchRestore, (_page, { ids }) => answerWith('还原失败', () => restoreItems(driveIds(ids))))
  handle(library.restore, (_page, { id }) => answerWith('还原失败', () => restoreItems(driveIds([id]))))
}
