// The guided road: material, voices and settings, one step after the other.
import type { Page } from 'playwright-core'
import { chooseFiles } from '../testing/choose-files'

const myAssets = (page: Page) => page.getByTestId('easy-mix-my-assets')

export async function startEasyMix(page: Page, video: string): Promise<void> {
  // The click is handed over as a function, so that chooseFiles can make it when it is ready for
  // the file dialog.
  await chooseFiles([video], () => page.getByRole('button', { name: '上传文件' }).click())
  await page.getByTestId('remix-mode-choice-easy').click()
  await page.getByRole('button', { name: '开始创作' }).click()
  // The header asking for material is the sign that the guided page is open. The uploaded video is
  // not yet assigned at this point.
  await page.getByTestId('easy-mix-page-header').getByText('请先完成：导入混剪素材').waitFor()
}

/** Into a drive that is still empty. */
export async function uploadMaterial(page: Page, video: string): Promise<void> {
  await myAssets(page).getByText('导入', { exact: true }).click()
  await chooseFiles([video], () => page.getByRole('menuitem', { name: '文件上传' }).click())
  // Waits for the one item there is. With several in the drive the locator would match them all
  // and the wait would fail, hence the need for an empty one.
  await myAssets(page).locator('[data-cloud-item]').waitFor()
}

/** All that is in the drive, for all shots. */
export async function importMaterial(page: Page): Promise<void> {
  // Returns right after confirming. Whoever needs the outcome has to wait for the message about
  // it.
  await page.getByTestId('easy-mix-cloud-import').click()
  await page.getByTestId('easy-mix-cloud-import-confirm').click()
}

export async function chooseVoice(page: Page): Promise<void> {
  await page.getByTestId('easy-mix-step-tab-2').click()
  await page.getByRole('button', { name: '添加' }).first().click()
}

export async function composeEasyVariants(page: Page, count: number): Promise<void> {
  await page.getByTestId('easy-mix-step-tab-3').click()
  await page.getByRole('spinbutton', { name: '预期生成条数' }).fill(String(count))
  await page.getByTestId('easy-mix-page-export').click()
  // Variants are numbered from 1, so for a count of 3 the wait is for number 3, the last one.
  await page.getByTestId(`easy-mix-preview-pick-${count}`).waitFor()
}

/** Of all variants that were composed. */
export async function startEasyExport(page: Page): Promise<void> {
  await page.getByText('全选').locator('visible=true').click()
  await page.getByTestId('easy-mix-pane-export').click()
}

/**
 * Only the dialog is awaited. What the files contain is for the caller to check.
 */
export const easyFilmsFinished = (page: Page): Promise<void> =>
  page.getByTestId('easy-mix-open-folder-dialog').waitFor()
