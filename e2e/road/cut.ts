// A cut by hand: every function is a few clicks in the editor that is open.
import type { Locator, Page } from 'playwright-core'
import { told } from '../testing/application'
import { shown } from './road'

const timeline = (page: Page) => shown(page).getByTestId('interactive-timeline-host')
/**
 * The match is exact because a looser one for slot 1 would also find slot 10, and an action on two
 * matches fails.
 */
const slot = (page: Page, number: number) => timeline(page).getByText(`分镜 ${number}`, { exact: true })
/**
 * Finds a card by part of its text, so the name given must occur in one card of the open list
 * only. The material tab has to be open, as the callers see to.
 */
const card = (page: Page, name: string) =>
  shown(page).getByTestId('mix-library-panel').locator('.home-work-card', { hasText: name })

/** By hand, since the timeline answers only what a pointer does. */
export async function drag(page: Page, from: Locator, to: Locator): Promise<void> {
  // Hovering scrolls the source into view and leaves the pointer at its middle, which is where the
  // button then goes down.
  await from.hover()
  await page.mouse.down()
  // Measured only now, after the hover may have scrolled the page. Unlike a hover, this does not
  // scroll, so the target has to be in view already. It is null for an element that is not
  // visible.
  const box = await to.boundingBox()
  if (!box) throw new Error('There is nothing to drop on')
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  // The pointer arrives in many small moves, the last of them over the target itself. For a box at
  // 100, 200 of 80 by 40 the middle is 140, 220: eight steps lead to 140, 200 and four more
  // straight down.
  await page.mouse.move(x, y - 20, { steps: 8 })
  await page.mouse.move(x, y, { steps: 4 })
  await page.mouse.up()
}

/**
 * The number is the one the new slot will bear. With the number of a slot that is already there,
 * the wait would end at once and prove nothing.
 */
export async function addSlot(page: Page, number: number): Promise<void> {
  await page.keyboard.press('Control+j')
  await slot(page, number).waitFor()
}

export async function dropOnSlot(page: Page, material: string, number: number): Promise<void> {
  await shown(page).getByTestId('mix-edit-tab-material').click()
  await drag(page, card(page, material), slot(page, number))
  // The mark on the card shows that the drop was taken, which the end of the drag alone does not.
  await card(page, material).getByText('已添加').waitFor()
}

/** All videos of a folder become candidates of a slot. */
export async function dropFolderOnSlot(page: Page, folder: string, number: number): Promise<void> {
  await shown(page).getByTestId('mix-edit-tab-material').click()
  await card(page, folder).dblclick()
  // Until the breadcrumb names the folder, the panel may still list the cards from outside it, and
  // the selection below would take those.
  await shown(page).getByTestId('mix-materials-breadcrumb').getByText(folder).waitFor()
  const cards = shown(page).getByTestId('mix-library-panel').locator('.home-work-card')
  await cards.first().click()
  // Shift extends the selection from the first card to this one. Dragging any single card of it,
  // here the first, then stands for all.
  await cards.last().click({ modifiers: ['Shift'] })
  await drag(page, cards.first(), slot(page, number))
  await page
    .getByText(/已选中 \d+ 个视频片段/)
    .first()
    .waitFor()
}

/** Another voice takes the place of what was said in the video. */
export async function readAloud(page: Page, voice: string): Promise<void> {
  await shown(page).getByTestId('mix-edit-tab-script').click()
  await shown(page).getByTestId('mix-script-read-btn').click()
  await shown(page).getByTestId('mix-tts-read-panel').getByText(voice, { exact: true }).first().click()
  await shown(page).getByRole('button', { name: '开始朗读' }).click()
  // Looked for in the whole page and not in the shown part, unlike the buttons before it.
  await page.getByRole('button', { name: '覆盖' }).click()
  await told(page, '配音已写入口播轨道')
}

export async function highlightFirstLetters(page: Page, count: number): Promise<void> {
  await shown(page).locator('.timeline-clip--subtitle').first().click()
  await shown(page).getByRole('tab', { name: '字幕', exact: true }).click()
  await shown(page).getByTestId('mix-subtitle-mode-keyword').click()
  // Letters count from 0 within subtitle 1: a count of 3 clicks the ones ending in 1-0, 1-1 and
  // 1-2, one after the other.
  for (let letter = 0; letter < count; letter++) await shown(page).getByTestId(`mix-subtitle-char-1-${letter}`).click()
}

export async function addMusic(page: Page): Promise<void> {
  await shown(page).getByTestId('mix-edit-tab-audio').click()
  const panel = shown(page).getByTestId('mix-audio-panel')
  await panel.locator('.home-work-card').first().hover()
  await panel.getByTestId('mix-music-add').first().click()
  await shown(page).locator('.timeline-clip--music').first().waitFor()
}

export async function addSticker(page: Page, name: string): Promise<void> {
  await shown(page).getByTestId('mix-edit-tab-sticker').click()
  await shown(page).getByTestId('mix-sticker-panel').locator('.home-work-card', { hasText: name }).hover()
  await shown(page)
    .getByRole('button', { name: `把「${name}」加入贴纸轨道` })
    .click()
  await shown(page).locator('.timeline-clip--sticker').first().waitFor()
}

/** Into the second slot. */
export async function addTransition(page: Page): Promise<void> {
  // Nothing is awaited after the click on the preset, so the caller has to wait for a sign of the
  // change, such as the message about saving.
  await shown(page).getByTestId('mix-edit-tab-transition').click()
  await shown(page).getByTestId('mix-transition-preset-fade').click()
}
