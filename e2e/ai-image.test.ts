import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fakeProgram } from '../platform/testing/fake-program'
import { logIn } from './road/road'
import { Application } from './testing/application'

const folder = mkdtempSync(path.join(tmpdir(), 'quorix-pictures-'))
let application: Application
let dialogs: ReturnType<typeof fakeProgram>
beforeAll(async () => {
  // The folder dialog: its user always chooses this one.
  dialogs = fakeProgram('zenity', `echo '${folder}'`)
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(async () => {
  dialogs.remove()
  await application.close()
  rmSync(folder, { recursive: true })
})

const button = (name: string) => application.page.getByRole('button', { name, exact: true })
const finished = () => application.page.locator('.result-picture[data-state=ready]')
const generate = async () => {
  await button('开始生成').click()
  await button('确认生成').click()
}

test('every tool goes from its example to a picture on disk', async () => {
  const { page } = application
  for (const tool of ['商品套图', '电商详情页', '爆款首图', '好图替换']) {
    await button(tool).click()
    await button('用示例试试').click()
    await generate()
    await finished().first().waitFor()
  }
  await button('对比').click()
  await expect.poll(() => page.getByRole('dialog').locator('img').count()).toBe(2)
  await page.keyboard.press('Escape')
  await button('批量下载').click()
  await button('全选').click()
  await button('下载').click()
  await expect.poll(() => readdirSync(folder)).toHaveLength(1)
})

test('a result is changed, and used again in another tool', async () => {
  const { page, backend } = application
  const cards = page.locator('.material-card')
  await button('爆款首图').click()
  await button('文字调整').click()
  await page.getByLabel('文字 2').fill('买一送一')
  backend.force({ path: '/api/image-gen/text-edit', answer: { refuse: { code: 500, msg: '额度不足' } } })
  await button('确认调整').click()
  await button('确认生成').click()
  await application.told('额度不足')
  await button('确认调整').click()
  await button('确认生成').click()
  await expect.poll(() => finished().count()).toBe(2)

  await button('好图替换').click()
  await page.getByRole('button', { name: /^参考图/ }).click()
  await cards.filter({ hasText: 'AI图片' }).dblclick()
  await cards.filter({ hasText: 'AI商品图' }).first().click()
  await button('确认选择').click()
  await page.getByRole('button', { name: /^替换的元素图/ }).click()
  await cards.filter({ hasText: '丝绒口红' }).click()
  await button('确认选择').click()
  await button('AI帮写').click()
  await application.told('需求描述已生成')
  await generate()
  await expect.poll(() => finished().count()).toBe(2)
})
