import { execFile } from 'node:child_process'
import path from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { logIn } from './road/road'
import { Application } from './testing/application'
import { findProgram } from './testing/films'

let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
})
afterAll(() => application.close())

test('a recording becomes a voice that reads a text', async () => {
  const { page, folder } = application
  const recording = path.join(folder, '录音.mp3')
  await promisify(execFile)(findProgram('ffmpeg'), ['-v', 'error', '-f', 'lavfi', '-i', 'sine=f=180:d=12', recording])
  await page.getByRole('button', { name: '声音克隆', exact: true }).click()
  await page.getByRole('button', { name: '克隆声音' }).first().click()
  await page.keyboard.type('小林')
  const { x = 0, y = 0 } = (await page.locator('.voice-clone__sample').boundingBox()) ?? {}
  const session = await page.context().newCDPSession(page)
  const data = { items: [], files: [recording], dragOperationsMask: 1 }
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
    await session.send('Input.dispatchDragEvent', { type, x: x + 20, y: y + 20, data })
  await page.getByText('录音.mp3').waitFor()
  await page.getByRole('checkbox').click()
  await page.getByRole('button', { name: '开始克隆' }).click()

  await page.locator('.voice-card', { hasText: '小林' }).getByRole('button', { name: '播放' }).click()
  // Long enough to be met while it plays.
  await page.getByRole('textbox', { name: '试听文本' }).fill('早晚各两滴，'.repeat(20))
  await page.getByRole('button', { name: '试听', exact: true }).click()
  await page.getByRole('button', { name: '播放中' }).waitFor()
  await page.keyboard.press('Escape')
})

test('the assistant rewrites the script, which takes its lines in', async () => {
  const { page } = application
  await page
    .evaluate(() => {
      location.hash = 'ai-editor'
      location.reload()
    })
    .catch(() => {})
  const message = page.getByRole('textbox', { name: '发消息' })
  await message.fill('仿写2条')
  await message.press('Enter')
  await page.getByRole('button', { name: '导入脚本' }).click()
  await page.getByRole('button', { name: '确定覆盖' }).click()
  const lines = await page.locator('[data-tresk-name="话术条目"]').allInnerTexts()
  expect(lines).toHaveLength(15)
  for (const line of lines) expect(line).toMatch(/^1\. .+\n2\. .+$/)
})
