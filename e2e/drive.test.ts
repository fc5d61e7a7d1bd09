import { copyFile, mkdir } from 'node:fs/promises'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fakeProgram } from '../platform/testing/fake-program'
import { logIn } from './road/road'
import { Application } from './testing/application'

const dialog = fakeProgram('zenity', 'exit 1')
let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(async () => {
  await application.close()
  dialog.remove()
})

async function folderOfPictures(): Promise<string> {
  const folder = path.join(application.folder, '新 素材')
  await mkdir(folder)
  for (const name of ['boxes', 'vase']) await copyFile(`backend/sample/${name}.webp`, path.join(folder, `${name}.webp`))
  return folder
}

/** As the desktop drops them, onto the empty part of the page. */
async function dropFiles(files: string[]): Promise<void> {
  const { page } = application
  const drive = await page.getByTestId('cloud-drive-page').boundingBox()
  if (!drive) throw new Error('The drive is not open')
  const session = await page.context().newCDPSession(page)
  const [x, y] = [drive.x + drive.width - 100, drive.y + drive.height - 100]
  const data = { items: [], files, dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await session.send('Input.dispatchDragEvent', { type, x, y, data })
}

test('who is quicker than the folders of the drive is asked for files all the same', async () => {
  const { page, backend } = application
  const answer = backend.hold({ path: '/api/cloud/material/projects', times: 9 })
  await page.getByRole('button', { name: '我的云盘' }).click()
  await page.getByTestId('cloud-drive-page').getByRole('button', { name: '上传文件' }).first().click()
  answer()
  await expect.poll(dialog.calls).toContain('--file-selection')
  await page.locator('.rail').getByRole('button', { name: '首页' }).click()
})

test('material is brought in, put in order, thrown away and taken back', async () => {
  const { page } = application
  const cards = page.locator('[data-cloud-item]')
  const names = () => cards.locator('.home-work-card__title').allTextContents()
  const card = (name: string) => cards.filter({ hasText: name })
  const rows = page.getByRole('treeitem')

  await page.getByRole('button', { name: '我的云盘' }).click()
  await rows.filter({ hasText: '共享项目' }).click()
  await expect.poll(names).toEqual(['产品特写', '口播', '空镜'])
  await page.getByRole('tab', { name: '图片', exact: true }).click()
  await expect.poll(names).toContain('丝绒口红')
  await dropFiles([await folderOfPictures()])
  await rows.filter({ hasText: '新 素材' }).waitFor()
  await expect.poll(() => card('新 素材').locator('.tag').textContent()).toBe('2')

  await card('丝绒口红').click()
  await card('保湿面霜').click({ modifiers: ['Control'] })
  await card('丝绒口红').dragTo(card('新 素材'))
  await expect.poll(names).toEqual(['贴纸', '新 素材', '琥珀精华'])
  await card('新 素材').dblclick()
  await expect.poll(async () => (await names()).sort()).toEqual(['boxes', 'vase', '丝绒口红', '保湿面霜'].sort())

  await card('丝绒口红').click({ button: 'right' })
  await page.getByRole('menuitem', { name: '移动到' }).click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: '贴纸', exact: true }).first().click()
  await dialog.getByRole('button', { name: '移动', exact: true }).click()
  await expect.poll(() => card('丝绒口红').count()).toBe(0)

  await card('boxes').click()
  await page.keyboard.press('Delete')
  await page.getByRole('dialog').getByRole('button', { name: '删除文件' }).click()
  await expect.poll(() => card('boxes').count()).toBe(0)
  await page.getByRole('button', { name: '回收站' }).click()
  await card('boxes').click()
  await page.getByRole('button', { name: '还原已选' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '还原文件' }).click()
  await page.getByText('回收站为空哦').waitFor()
  await rows.filter({ hasText: '新 素材' }).click()
  await card('boxes').waitFor()
})

test('what a colleague moves away while a dialog asks about it is not deleted', async () => {
  const { page } = application
  const card = (name: string) => page.locator('[data-cloud-item]').filter({ hasText: name })
  await card('boxes').click()
  await card('vase').click({ modifiers: ['Control'] })
  await page.keyboard.press('Delete')
  const dialog = page.getByRole('dialog')
  await dialog.getByText('2 个文件').waitFor()
  const id = Number(await card('vase').getAttribute('data-cloud-item-id'))
  const parentOf = (id: number) =>
    page.evaluate(async (id) => {
      const found = await window.cloud.query({ ids: [id] })
      return found.ok ? found.data.items[0]?.parentId : undefined
    }, id)
  const above = (await parentOf((await parentOf(id)) ?? 0)) ?? 0
  await page.evaluate((move) => window.cloud.move(move), { ids: [id], targetParentId: above })
  await page.evaluate(() => void window.dispatchEvent(new Event('focus')))
  await card('vase').waitFor({ state: 'detached' })
  await dialog.getByRole('button', { name: '删除文件' }).click()
  await card('boxes').waitFor({ state: 'detached' })
  expect(await parentOf(id)).toBe(above)
})

test('what a colleague deletes is gone here as well, and a failed look says so', async () => {
  const { page, backend } = application
  const rows = page.getByRole('treeitem')
  const lookAgain = () => page.evaluate(() => void window.dispatchEvent(new Event('focus')))
  await rows.filter({ hasText: '产品特写' }).click()
  await page.locator('[data-cloud-item]').filter({ hasText: '降噪耳机' }).waitFor()

  backend.force({ path: '/api/cloud/browse', answer: { status: 500, body: '' }, times: 2 })
  await lookAgain()
  await page.getByText('加载失败').waitFor()
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByText('加载失败').waitFor({ state: 'detached' })

  await page.evaluate(async () => {
    const item = document.querySelector<HTMLElement>('[data-cloud-item]')
    const found = await window.cloud.query({ ids: [Number(item?.dataset.cloudItemId)] })
    if (found.ok) await window.cloud.delete({ ids: [found.data.items[0]?.parentId ?? 0] })
  })
  await lookAgain()
  await rows.filter({ hasText: '产品特写' }).waitFor({ state: 'detached' })
  await page.locator('[data-cloud-item]').filter({ hasText: '口播' }).waitFor()
})

test('a file that has arrived keeps its card until it is listed', async () => {
  const { page, backend } = application
  const cards = page.getByTestId('cloud-drive-grid').locator('.home-work-card')
  const file = path.join(application.folder, '水杯.webp')
  await copyFile('backend/sample/vase.webp', file)
  await page.getByRole('tab', { name: '图片', exact: true }).click()
  await cards.filter({ hasText: '琥珀精华' }).waitFor()
  const takeIn = backend.hold({ path: '/api/cloud/upload/confirm' })
  await dropFiles([file])
  await cards.filter({ hasText: '写入素材库' }).waitFor()
  const answer = backend.hold({ path: '/api/cloud/browse', times: 9 })
  takeIn()
  await cards.filter({ hasText: '水杯' }).filter({ hasText: '完成' }).waitFor()
  answer()
  await page.locator('[data-cloud-item]').filter({ hasText: '水杯' }).waitFor()
  expect(await cards.filter({ hasText: '水杯' }).count()).toBe(1)
})
