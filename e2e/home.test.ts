import { afterAll, beforeAll, expect, test } from 'vitest'
import { logIn } from './road/road'
import { Application } from './testing/application'

let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(() => application.close())

test('a sample film becomes a work, which is found again, renamed and deleted', async () => {
  const { page, backend } = application
  const home = () => page.getByTestId('topbar-brand-home').locator('visible=true').first().click()
  const titles = () => page.locator('.work-card .home-work-card__title').allTextContents()

  await page.getByRole('button', { name: '裂变' }).nth(1).click()
  const order = backend.hold({ path: '/api/remix/task', method: 'POST' })
  await page.getByRole('button', { name: '开始创作' }).click()
  await page.getByTestId('remake-loading-overlay').waitFor()
  order()
  await page.locator('[data-testid^="editor-page-nav-tab-pro-mix:"]').first().waitFor()
  const shots = await page.evaluate(async () => {
    const { items } = await window.remix.listWorks({})
    const task = await window.remix.getTask(items[0]?.taskId ?? 0)
    return task.rewriteShots?.map(({ scriptText }) => scriptText)
  })
  expect(shots?.slice(0, 2)).toEqual(['年货礼盒到了，一起拆', '三、二、一，开！'])

  await home()
  await expect.poll(titles).toEqual(['年货礼盒开箱', '换季护肤精华分享'])
  // The bar with the pressed tab goes with the home page; the focus stays on that tab.
  const tab = page.locator('[data-testid^="editor-page-nav-tab-pro-mix:"] > .page-tab__name').locator('visible=true')
  await tab.press('Enter')
  await page.locator('.system-titlebar').waitFor()
  await expect.poll(() => tab.evaluate((name) => name === document.activeElement)).toBe(true)
  await home()
  await page.getByRole('button', { name: '查看更多' }).click()
  await page.getByPlaceholder('搜索').fill('礼盒')
  await expect.poll(titles).toEqual(['年货礼盒开箱'])
  const work = page.locator('.work-card')
  await work.getByRole('button', { name: '更多操作' }).hover()
  await page.getByRole('menuitem', { name: '重命名' }).click()
  await page.keyboard.type('礼盒第二版')
  await page.keyboard.press('Enter')
  await expect.poll(titles).toEqual(['礼盒第二版'])

  await work.click({ button: 'right', position: { x: 5, y: 5 } })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await page.getByRole('button', { name: '确认删除' }).click()
  await page.getByText('没有找到「礼盒」').waitFor()
  await home()
  await expect.poll(titles).toEqual(['换季护肤精华分享'])
})

test('a work thrown into the recycle bin is gone from the home page, and back when it is restored', async () => {
  const { page } = application
  const works = page.locator('.work-card')
  const taskIds = await page.evaluate(async () => {
    const { items } = await window.remix.listWorks({})
    const ids = items.map(({ taskId }) => taskId)
    await window.remix.recycleTasks(ids)
    window.dispatchEvent(new Event('focus'))
    return ids
  })
  await expect.poll(() => works.count()).toBe(0)
  await page.evaluate(async (ids) => {
    await window.remix.batchRestoreTasks(ids)
    window.dispatchEvent(new Event('focus'))
  }, taskIds)
  await expect.poll(() => works.count()).toBe(taskIds.length)
})
