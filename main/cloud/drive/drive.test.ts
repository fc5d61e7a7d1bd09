import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { expect, test, vi } from 'vitest'
import type { CloudItem, FolderListing, UploadedFiles } from '../../../common/records/cloud'
import type { IpcResult } from '../../../common/result'
import { openTestApplication } from '../../testing/test-application'
import { registerCloudDiskIpc } from './drive-ipc'
import { completeFolder } from './folder-items'

const { folder, backend, desktop, roots } = await openTestApplication()
registerCloudDiskIpc()
const { projectId, videoFolderId: videos } = roots

const ask = (member: string, query?: unknown) => desktop.invoke(`cloud:${member}`, query) as Promise<IpcResult<unknown>>
async function data<T>(member: string, query?: unknown): Promise<T> {
  const reply = await ask(member, query)
  if (!reply.ok) throw new Error(reply.error)
  return reply.data as T
}
const browse = (folderId: number, more = {}) => data<FolderListing>('browse', { uploadType: 1, folderId, ...more })
const names = async (folderId: number) => (await browse(folderId)).items.map(({ name }) => name)
async function upload(...fileNames: string[]): Promise<CloudItem[]> {
  const files = fileNames.map((name) => ({ path: path.join(folder, name), name }))
  for (const file of files) writeFileSync(file.path, file.name)
  return (await data<UploadedFiles>('uploadPaths', { uploadType: 1, parentId: videos, files })).items
}

test('projects and folders', async () => {
  const project = await data<CloudItem>('createMaterialProject', { name: '新品' })
  await data('renameProject', { id: project.id, name: '春季新品' })
  expect(await data('materialProjects')).toMatchObject([{ name: '共享项目' }, { name: '春季新品' }])
  const roots = await data<Record<string, number>>('materialProjectRoots', { projectId: project.id })
  for (const [uploadType, root] of [
    [1, 'videoFolderId'],
    [4, 'musicFolderId'],
    [6, 'imageFolderId'],
  ] as const)
    expect(await data('ensureProjectFolder', { projectId: project.id, uploadType })).toEqual({ folderId: roots[root] })

  const parentId = roots.videoFolderId ?? 0
  const wanted = ['甲', '乙', '丙'].map((name) => ({ uploadType: 1, parentId, name }))
  const { items } = await data<{ items: CloudItem[] }>('createFolders', { items: wanted })
  const [first, second, third] = items.map(({ id }) => id)
  await data('sortFolders', { parentId, ids: [third], targetId: first, position: 'before' })
  expect((await names(parentId)).slice(-3)).toEqual(['丙', '甲', '乙'])
  await data('move', { ids: [String(second), second], targetParentId: first })
  expect((await browse(parentId)).items.at(-1)).toMatchObject({ name: '甲', childFolderCount: 1, previewCovers: [] })
  const { folders } = await data<{ folders: CloudItem[] }>('folders', { uploadType: 1 })
  expect(folders.find(({ id }) => id === project.id)?.children?.[0]?.id).toBe(parentId)
  expect(await data('deleteProject', project)).toEqual({ affected: 1 })
  expect(await ask('materialProjectRoots', { projectId: project.id })).toEqual({ ok: false, error: '项目不存在' })
})

test('files, their recycle bin and their purge', async () => {
  const [first, second] = await upload('甲.txt', '乙.txt')
  const ids = [first?.id, first?.id]
  await data('rename', { items: [{ id: second?.id, newName: '丁.txt' }] })
  expect(await browse(projectId, { keyword: '丁', page: 1, size: 5 })).toMatchObject({ fileCount: 1, folderId: videos })
  const brief = { id: second?.id, name: '丁.txt', folder: false, parentId: videos, uploadType: 1, fileFormat: 0 }
  expect((await browse(projectId, { keyword: '丁', brief: true })).items).toEqual([brief])
  const everything = { mediaType: 'all', sortField: 'default', sortOrder: 'desc', page: 1, size: 10 }
  expect(await data('allFiles', everything)).toMatchObject({ fileCount: 2 })
  expect(await data('delete', { ids })).toEqual({ affected: 1 })
  expect(await data('query', { ids: [...ids, second?.id] })).toMatchObject({ items: [{ name: '丁.txt' }] })

  const bin = { mediaFilter: 'all', sortField: 'updateTime', sortOrder: 'desc', size: 10, folderId: 0 }
  expect(await data('recycle', bin)).toMatchObject({ items: [{ name: '甲.txt' }], hasMore: false, nextCursor: null })
  expect(await data('restore', { ids })).toEqual({ affected: 1 })
  await data('delete', { ids })
  expect(await data('recycleEmpty', { mediaFilter: 'video' })).toEqual({ affected: 0 })
  expect(await data('recycleEmpty')).toEqual({ affected: 1 })
  expect(await data('recyclePurgeExpired')).toEqual({ affected: 0 })
  expect(await data('purge', { ids: [second?.id] })).toEqual({ affected: 1 })
  expect(await data('stats')).toMatchObject({ usedBytes: 0 })
  expect(await ask('browse', { uploadType: 1, folderId: 1 })).toEqual({ ok: false, error: '文件夹不存在' })
})

test('a download replaces a file only when it is whole, and its name is no path', async () => {
  const [file] = await upload('报告.txt')
  const id = file?.id
  const place = path.join(folder, '下载')
  const target = path.join(place, '报告.txt')
  mkdirSync(place)
  writeFileSync(target, '旧')
  const asked = vi.spyOn(desktop.dialogs, 'chooseSavePath')
  const download = async () => (await data<{ items: object[] }>('download', { ids: [id] })).items[0]

  backend.force({
    path: '/api/cloud/batch/download',
    answer: { change: ({ items }) => ({ items: [{ ...items[0], fileName: '../../.ssh/a:b.txt' }] }) },
  })
  expect(await download()).toEqual({ id, cancelled: true })
  expect(asked.mock.lastCall?.[0]).toMatchObject({ title: '保存文件', name: '_.._.ssh_a_b.txt' })
  desktop.answers.chooseSavePath = target
  for (const [answer, error] of [
    [{ cutAfterBytes: 4 }, '网络波动，请稍后再试'],
    [{ body: '', status: 503 }, '下载失败 HTTP 503'],
  ] as const) {
    backend.force({ path: /\.txt$/, method: 'GET', answer })
    expect(await download()).toEqual({ id, error })
    expect([readFileSync(target, 'utf8'), readdirSync(place)]).toEqual(['旧', ['报告.txt']])
  }
  expect(await download()).toEqual({ id, cancelled: false, filePath: target })
  expect([readFileSync(target, 'utf8'), readdirSync(place)]).toEqual(['报告.txt', ['报告.txt']])
})

test('a folder card shows five covers at most, each with its format', () => {
  const folder = { id: 1, name: '夹', folder: true, parentId: 0, uploadType: 1 as const }
  const covers = {
    previewCovers: ['a', ' ', 'b', 'c', 'd', 'e', 'f'],
    previewCoverFormats: [10, 11, 20, 21, 22, 23, 24],
  }
  expect(completeFolder({ ...folder, ...covers, childFileCount: 9, children: [folder] })).toMatchObject({
    ...{ previewCovers: ['a', 'b', 'c', 'd', 'e'], previewCoverFormats: [10, 20, 21, 22, 23], previewExtraCount: 4 },
    children: [{ childFileCount: 0, childFolderCount: 0, previewCovers: [], previewExtraCount: 0 }],
  })
})
