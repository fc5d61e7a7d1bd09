import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drag } from './road/cut'
import { logIn } from './road/road'
import { Application } from './testing/application'

let application: Application
let page: Page

beforeAll(async () => {
  application = await Application.start({ sample: true })
  page = application.page
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(() => application.close())

test('an empty task becomes a cut, and the cut its variants', async () => {
  await page.setViewportSize({ width: 1600, height: 1078 })
  await page.getByText('剪辑工作台').first().click()
  await page.getByText('直接去剪辑页').click()
  await page.getByPlaceholder('请输入项目名称').fill('换季修护精华')
  await page.keyboard.press('Enter')

  const timeline = page.getByTestId('interactive-timeline-host')
  await timeline.getByText('拖入新视频素材').waitFor()
  await page.getByTestId('mix-edit-export').click()
  await application.told('请先把视频素材放入视频轨道')

  await page.keyboard.press('Control+j')
  const slot = timeline.getByText('分镜 1', { exact: true })
  await slot.waitFor()
  const panel = page.getByTestId('mix-edit-tab-panels')
  await panel.getByText('产品特写').dblclick()
  await drag(page, panel.locator('.home-work-card').first(), slot)
  const clip = timeline.locator('.timeline-clip--video').first()
  await clip.waitFor()

  // Every control shows what the project has, also after an undo.
  await clip.click()
  const scale = page.getByTestId('mix-video-transform-scale').locator('input[type="text"]')
  await scale.fill('150')
  await scale.press('Enter')
  await scale.blur()
  await clip.click()
  await page.keyboard.press('Control+z')
  await expect.poll(() => scale.inputValue()).toBe('100')
  await page.keyboard.press('Control+Shift+z')
  await expect.poll(() => scale.inputValue()).toBe('150')
  const slider = page.getByTestId('mix-video-transform-scale').locator('input[type="range"]')
  const track = await slider.boundingBox()
  if (!track) throw new Error('There is no slider')
  await slider.hover()
  await page.mouse.down()
  await page.mouse.move(track.x + track.width, track.y + track.height / 2, { steps: 12 })
  await page.mouse.up()
  await expect.poll(() => scale.inputValue()).toBe('400')
  await page.keyboard.press('Control+z')
  await expect.poll(() => scale.inputValue()).toBe('150')

  await page.keyboard.press('Control+s')
  await expect.poll(() => page.getByTestId('mix-edit-save-status').textContent()).toMatch(/\d\d:\d\d:\d\d/)
  await page.getByTestId('mix-edit-export').click()
  await page.getByTestId('batch-preview-confirm').click()
  await page
    .getByTestId(/^editor-page-nav-tab-mix-preview:/)
    .first()
    .waitFor()
})
