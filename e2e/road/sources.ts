// The ways into the editor: a shared link, a video of this machine, or nothing but material.
import type { Page } from 'playwright-core'
import { chooseFiles } from '../testing/choose-files'
import { shown } from './road'

/** As the app of the platform copies it. */
const SHARED = '7.99 复制打开抖音，看看【小林的作品】夏日香水怎么选 https://v.douyin.com/iRNBho6u/ abc:/ 08/01'

export const goHome = async (page: Page): Promise<void> => {
  await page.getByTestId('topbar-brand-home').locator('visible=true').first().click()
  await page.locator('.rail').getByRole('button', { name: '首页' }).click()
}

/** The script of a shared video, as it was heard. */
export async function scriptFromLink(page: Page, link = SHARED): Promise<void> {
  await page.getByPlaceholder('粘贴抖音链接').fill(link)
  await page.getByRole('button', { name: '智能解析' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '开始创作' }).click()
  await shown(page).getByTestId('easy-mix-shot-row-0').waitFor()
}

/** Into the drive, where the files are sorted by themselves. */
export async function uploadToDrive(page: Page, files: string[], lastName: string): Promise<void> {
  await page.getByRole('button', { name: '我的云盘' }).click()
  // The first page has a button of this name too.
  const drive = page.getByTestId('cloud-drive-page')
  await chooseFiles(files, () => drive.getByRole('button', { name: '上传文件' }).first().click())
  await shown(page).locator('[data-cloud-item]', { hasText: lastName }).waitFor()
}

export async function openEmptyTask(page: Page, title: string): Promise<void> {
  await goHome(page)
  await page.getByText('剪辑工作台').first().click()
  await page.getByText('直接去剪辑页').click()
  await page.getByPlaceholder('请输入项目名称').fill(title)
  await page.keyboard.press('Enter')
  await shown(page).getByTestId('interactive-timeline-host').getByText('拖入新视频素材').waitFor()
}

/** Of a work on the first page. */
export async function openScript(page: Page, title: string): Promise<void> {
  const card = page.locator('.work-card', { hasText: title }).first()
  await card.hover()
  await card.getByRole('button', { name: '去编辑脚本' }).click()
  await shown(page).getByTestId('easy-mix-shot-row-0').waitFor()
}
