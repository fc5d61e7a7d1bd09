/*
 * Checks what createCloneTask sends for a filled form, using a fake bridge in place of the cloud
 * and the clone service. Each test starts with a new form, four existing files and empty records
 * of moves, splits and the sent request. The create helper puts the source into the form and runs
 * the call, after which the tests compare those records or the error text.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { CloneCreateRequest, CloneTask } from '../../../../common/records/clone'
import type { CloudItem } from '../../../../common/records/cloud'
import { type FakeBridge, installFakeBridge } from '../../../testing/fake-bridge'
import type { SourceDraft } from '../document/form-draft'
import { ReplicateForm } from '../document/replicate-form'
import { type SlotAsset, slotAssetOf } from '../document/slot-asset'
import { createCloneTask } from './create-clone-task'

const ok = async <Data,>(data: Data) => ({ ok: true as const, data })
const PROJECT = 5
const roots = { projectId: PROJECT, videoFolderId: 50, imageFolderId: 51, musicFolderId: 52 }
/**
 * Lies in folder 50 unless told otherwise, which is the content folder of project 5 in the fake
 * tree.
 */
const item = (id: number, parentId = 50): CloudItem => ({ id, parentId, name: `${id}`, folder: false, uploadType: 1 })
const asset = (id: number): SlotAsset => slotAssetOf(item(id), 20)

let bridge: FakeBridge
let form: ReplicateForm
/**
 * The files that exist in the fake cloud; an id that is not listed here counts as gone.
 */
let files: CloudItem[]
let moves: number[][]
let created: CloneCreateRequest | undefined
let splits: number

beforeEach(() => {
  localStorage.clear()
  form = new ReplicateForm(1)
  files = [1, 2, 3, 4].map((id) => item(id))
  moves = []
  splits = 0
  created = undefined
  const project = { ...item(PROJECT, 0), folder: true, folderRole: 1 }
  const content = { ...item(50, PROJECT), folder: true, folderRole: 2 }
  bridge = installFakeBridge({
    cloud: {
      materialProjectRoots: () => ok({ ...roots, cloneFolderId: 0, remixFolderId: 0, aiImageFolderId: 0 }),
      folders: () => ok({ folders: [{ ...project, children: [content] }], sharedCatalogId: 0 }),
      // Missing ids are left out of the answer without an error, which is how the tests stage
      // deleted files.
      query: ({ ids }) => ok({ items: files.filter(({ id }) => ids.includes(id)) }),
      move: ({ ids }) => {
        moves.push(ids)
        return ok({ affected: ids.length })
      },
    },
    clone: {
      splitSourceVideo: async () => {
        // Counted so that a test can tell a new split from the reuse of existing segments. The
        // pieces are 8 and 9, ids that the starting files do not use.
        splits += 1
        return { items: [item(8), item(9)], sourceName: '', duration: 29.98, originAudioId: 7 }
      },
      create: async (request) => {
        created = request
        return { id: 99 } as CloneTask
      },
    },
  })
})
afterEach(() => {
  form.keep()
  bridge.remove()
})

/**
 * Passing undefined for originId would bring back the default of 1, so drafts without an original
 * override it by spreading.
 */
const source = (durationSec: number, segmentIds = [1], originId: number | undefined = 1): SourceDraft => ({
  ...{ name: 'a', previewUrl: 'http://a/a.mp4' },
  ...{ durationSec, segmentIds, originId },
})
const create = (draft: SourceDraft) => {
  form.set({ projectId: PROJECT, source: draft })
  return createCloneTask(form, undefined)
}

// At 14.99 seconds segment 1 is sent as it is, while 15.5 in one piece is split into 8 and 9.
// Existing pieces 1 and 2 are reused for 30 seconds, but as 77 does not exist, the last case
// splits again.
test.each<[string, SourceDraft, number[]]>([
  ['as long as a segment', source(14.99), [1]],
  ['a little longer', source(15.5), [8, 9]],
  ['long and in one piece', source(30), [8, 9]],
  ['long and in pieces', { ...source(30, [1, 2]), originId: undefined }, [1, 2]],
  ['long, with a piece missing', source(30, [1, 77]), [8, 9]],
])('the source is sent in pieces that the models take: %s', async (_name, draft, segments) => {
  await create(draft)
  expect(created).toMatchObject({ catalogId: PROJECT, sourceSegmentCloudFileIds: segments })
  // The form must take over the new pieces too.
  expect(form.state.source?.segmentIds).toEqual(segments)
  expect(splits).toBe(segments[0] === 8 ? 1 : 0)
})

test('files from elsewhere are moved into the project, pictures by the AI tools are sent as they are', async () => {
  // Folder 600 is outside the project tree, so this file has to be moved. The picture with id -101
  // is in no folder and not in the file list, yet it is expected in the request unchanged.
  files.push(item(6, 600))
  form.set({ products: [asset(6)], persons: [asset(-101)] })
  await create(source(10))
  expect(moves).toEqual([[6]])
  expect(created?.media).toEqual([
    { slotCode: 'product', cloudFileId: 6 },
    { slotCode: 'person', cloudFileId: -101 },
  ])
})

// Three causes are tried in turn on the same form, each cleared before the next, so every message
// stems from one cause. Two missing picture kinds are named together in one message.
test('what is gone is named, and the form keeps everything', async () => {
  form.set({ products: [asset(66)], backgrounds: [asset(67)] })
  await expect(create(source(10))).rejects.toThrow('商品图、背景图已失效（可能已被删除），请重新选择后再生成')
  expect(form.state.products).toHaveLength(1)
  form.set({ products: [], backgrounds: [], bgm: asset(68) })
  await expect(create(source(10))).rejects.toThrow('人声或 BGM 已失效')
  form.set({ bgm: null })
  // Both the segment and the original are 77, so there is nothing left to split from.
  await expect(create(source(10, [77], 77))).rejects.toThrow('参考视频已失效')
  expect(created).toBeUndefined()
})

test('new sound needs the whole video', async () => {
  // File 3 exists, so the refusal comes from the source, which has its pieces but no original.
  form.set({ bgm: asset(3) })
  await expect(create({ ...source(30, [1, 2]), originId: undefined })).rejects.toThrow('换人声或换 BGM 需要完整原片')
  expect(moves).toEqual([])
})
