import { expect, test } from 'vitest'
import type { BackgroundTask } from '../../../common/records/cloud'
import { countOtherFolderUploads, folderUploadProgress, uploadRowsForFolder } from './upload-rows'

const task = (id: string, status: BackgroundTask['status'], meta: BackgroundTask['meta']): BackgroundTask => ({
  id,
  business: 'cloud-material',
  kind: 'video-upload',
  title: `上传 ${id}.mp4`,
  status,
  percent: 40,
  stepLabel: '上传中',
  createdAt: 0,
  meta: { uploadType: 1, ...meta },
})

const TASKS = [
  task('a', 'running', { parentId: 5 }),
  task('b', 'success', { parentId: 5 }),
  task('c', 'error', { parentId: 8, batchRootFolderId: 5 }),
  task('d', 'queued', { parentId: 8, fileName: '水珠.mp4' }),
  task('e', 'queued', {}),
  task('f', 'running', { parentId: 5, uploadType: 4 }),
  task('g', 'success', { parentId: 9 }),
]

test('the files on their way into a folder stand in it, the others are counted', () => {
  expect(uploadRowsForFolder(TASKS, 5).map(({ name }) => name)).toEqual(['a.mp4'])
  expect(uploadRowsForFolder(TASKS, 5, null).map(({ taskId }) => taskId)).toEqual(['f', 'a'])
  expect(uploadRowsForFolder(TASKS, 0, 1, { anyParent: true }).map(({ name }) => name)).toContain('水珠.mp4')
  expect([countOtherFolderUploads(TASKS, 5), countOtherFolderUploads(TASKS, 0)]).toEqual([2, 2])
})

test('a folder counts what went into it and below it, until the last one has ended', () => {
  expect(folderUploadProgress(TASKS, 5)).toEqual({ done: 2, total: 3, percent: 67 })
  expect(folderUploadProgress(TASKS, 9)).toBeUndefined()
})
