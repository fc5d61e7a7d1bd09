/*
 * Mounts the real dialog in a browser over a fake cloud bridge and drives it with clicks. The
 * first test follows a selection through two folders and two import attempts, the second follows
 * the path shared with the materials panel. `answer` decides what onPick returns, while `picked`
 * and `closed` record what the dialog hands out.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { MaterialPayload } from '../../../common/material'
import type { CloudItem } from '../../../common/records/cloud'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount } from '../../testing/mount'
import { publishMaterialFolderPath } from '../material/folder-path'
import { StoryboardImportModal } from './storyboard-import-modal'

const item = (id: number, parentId: number, name: string, more: Partial<CloudItem>): CloudItem => ({
  id,
  parentId,
  name,
  folder: false,
  uploadType: 1,
  ...more,
})
const video = { fileFormat: 10, url: 'film' }
/**
 * 成片 is missing from the names expected at the root because of its folderRole. 没有地址.mp4 has no
 * url: it is shown, yet can't be chosen.
 */
const ITEMS = [
  item(1, 0, '开箱', { folder: true }),
  item(2, 0, '成片', { folder: true, folderRole: 3 }),
  item(3, 0, '水珠.mp4', video),
  item(4, 0, '没有地址.mp4', { fileFormat: 10 }),
  item(11, 1, '近景.mp4', video),
  item(12, 1, '坏的', { folder: true }),
]

let bridge: FakeBridge
let page: Mounted
let picked: MaterialPayload[]
let answer: boolean
let closed: boolean
beforeEach(() => {
  // The published path outlives a mounted dialog. An empty one makes the next dialog start at the
  // root.
  publishMaterialFolderPath([])
  ;[answer, closed] = [false, false]
  bridge = installFakeBridge({
    cloud: {
      browse: async ({ folderId }) => {
        // Folder 12 can be chosen like another folder, but reading it fails.
        if (folderId === 12) return { ok: false, error: '网络波动' }
        const items = ITEMS.filter(({ parentId }) => parentId === folderId)
        return { ok: true, data: { items, folderId, fileCount: items.length, totalSize: 0 } }
      },
    },
  })
  page = mount(
    <StoryboardImportModal
      storyboardLabel="分镜 3"
      onClose={() => {
        closed = true
      }}
      onPick={async (payloads) => {
        picked = payloads
        return answer
      }}
    />,
  )
})
afterEach(() => {
  page.unmount()
  bridge.remove()
})

const names = () => [...document.querySelectorAll('.home-work-card__title')].map(({ textContent }) => textContent)
const card = (id: number) => document.querySelector(`[data-cloud-item-id="${id}"]`) as HTMLElement
const toast = () => document.querySelector('.app-toast__message')?.textContent
const done = () => document.querySelector<HTMLElement>('[data-testid=storyboard-import-done]')

test('what is chosen in several folders is imported together; a folder that fails is named', async () => {
  await expect.poll(names).toEqual(['开箱', '水珠', '没有地址'])
  await userEvent.click(card(3))
  // This click changes nothing, which is why the count below is 2 and not 3.
  await userEvent.click(card(4))
  // The two clicks choose the folder and take it back, then it is entered, so 开箱 isn't in the
  // count either.
  await userEvent.dblClick(card(1))
  await expect.poll(names).toEqual(['近景', '坏的'])
  await userEvent.click(card(12).querySelector('button') as Element)
  expect(document.querySelector('[data-testid=storyboard-import-hint] b')?.textContent).toBe(' · 已选 2 项')
  done()?.click()
  await expect.poll(toast).toBe('网络波动：坏的')
  // The failed folder adds nothing, but the video chosen beside it still reaches onPick.
  expect(picked.map(({ name }) => name)).toEqual(['水珠.mp4'])
  expect(closed).toBe(false)

  answer = true
  // The button is disabled during an import, and a click on it then would be lost.
  await expect.poll(() => done()?.hasAttribute('disabled')).toBe(false)
  done()?.click()
  await expect.poll(() => closed).toBe(true)
})

test('the dialog stands where the materials panel stands, and goes along with it', async () => {
  await expect.poll(names).toHaveLength(3)
  publishMaterialFolderPath([
    { id: 0, name: '全部' },
    { id: 1, name: '开箱' },
  ])
  await expect.poll(names).toEqual(['近景', '坏的'])
  // The first crumb is the root.
  document.querySelector<HTMLElement>('.location-bar button')?.click()
  await expect.poll(names).toHaveLength(3)
  done()?.click()
  // Nothing was chosen, so the import stops with a hint before onPick is called.
  await expect.poll(toast).toBe('请先选择要导入的素材')
})
