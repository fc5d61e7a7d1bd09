// From the cut to films on the disk.
import path from 'node:path'
import type { Page } from 'playwright-core'
import { type Picture, pictureAt } from '../testing/films'
import { shown } from './road'

/** From the cut to the films that it can become: so many, or the usual number. */
export async function openVariants(page: Page, count?: number): Promise<void> {
  await page.getByTestId('mix-edit-export').click()
  if (count) await page.getByTestId('batch-preview-count').fill(String(count))
  await page.getByTestId('batch-preview-confirm').click()
  await shown(page)
    .getByText(/^已选择0\/\d+个$/)
    .waitFor()
  await page.getByTestId('mix-compose-overlay').waitFor({ state: 'detached' })
}

/** Chooses films by their numbers and has them made, as small as they may be. */
export async function startExport(page: Page, folderName: string, numbers: number[]): Promise<void> {
  for (const number of numbers) await shown(page).getByTestId(`mix-variant-select-${number}`).check()
  await shown(page).getByTestId('preview-batch-export').click()
  await page.getByTestId('mix-export-folder-name').fill(folderName)
  await page.getByTestId('mix-export-resolution-720p').click()
  await page.getByTestId('mix-export-confirm').click()
}

export async function exportFilms(page: Page, folderName: string, numbers: number[]): Promise<void> {
  await startExport(page, folderName, numbers)
  const finished = page.getByRole('dialog', { name: '导出完成' })
  await finished.waitFor()
  await page.keyboard.press('Escape')
  await finished.waitFor({ state: 'detached' })
}

/** The player rests at a place in a film, so many whole seconds after its start. */
export async function seekPreview(page: Page, number: number, seconds: number): Promise<void> {
  const card = shown(page)
    .locator('.variant-card__main')
    .nth(number - 1)
  const player = shown(page).locator('.preview-player')
  await card.click()
  await player.getByRole('button', { name: '暂停' }).click()
  const slider = player.getByRole('slider')
  await slider.press('Home')
  for (let second = 0; second < seconds; second++) await slider.press('Shift+ArrowRight')
}

/** What the player shows, without its buttons. */
export async function previewPicture(page: Page, folder: string): Promise<Picture> {
  const file = path.join(folder, 'preview.png')
  const buttons = '.player-bar, .variant-player__start, .variant-player__badge { visibility: hidden }'
  const stage = shown(page).locator('.preview-player .film-stage')
  const shot = await stage.screenshot({ path: file, style: buttons })
  return pictureAt(file, 0, [shot.readUInt32BE(16), shot.readUInt32BE(20)])
}
