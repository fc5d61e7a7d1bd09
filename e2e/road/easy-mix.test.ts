// A new user with one video and nothing else gets his first films, by clicks alone.
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { readdir, readFile } from 'node:fs/promises'
import path from 'node:path'
import { promisify } from 'node:util'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Application } from '../testing/application'
import { countColour, factsOf, findProgram, type Picture, pictureAt } from '../testing/films'
import {
  chooseVoice,
  composeEasyVariants,
  easyFilmsFinished,
  importMaterial,
  startEasyExport,
  startEasyMix,
  uploadMaterial,
} from './easy-mix'
import { logInByPhone, logOut, setUpCompany } from './road'
import { goHome } from './sources'

const PHONE = '13800000002'
const VIDEO_NAME = '我的 口播.mp4'
const FILM = [1080, 1920] as const
/**
 * The same colour as 0xe67828 in the recorded video: e6 is 230, 78 is 120 and 28 is 40.
 */
const ORANGE = [230, 120, 40] as const
const WHITE = [255, 255, 255] as const
const SUBTITLE_ROWS = [0.68, 0.82] as const

let application: Application
beforeAll(async () => {
  application = await Application.start({ pace: 0.1 })
})
// If the start failed there is no application to close, and the first error should stay the one
// that is seen.
afterAll(() => application?.close())

/** Where the subtitle stands, in percent of the picture. A message may still lie over the upper half. */
function subtitleBox({ width, height, pixels }: Picture): number[] {
  const box = { left: width, right: 0, top: height, bottom: 0 }
  // Begins with the first pixel of the middle row. In a film of 1080 by 1920 that is row 960, so
  // pixel 1036800.
  for (let at = width * Math.floor(height / 2); at < width * height; at++) {
    // Each pixel is three bytes. Only one whose darkest channel reaches 200 counts as subtitle:
    // white passes with 255, the orange ground fails with its blue of 40.
    if (Math.min(...pixels.subarray(3 * at, 3 * at + 3)) < 200) continue
    // Pixel 1036900 of a picture 1080 wide is x 100 in row 960.
    const [x, y] = [at % width, Math.floor(at / width)]
    box.left = Math.min(box.left, x)
    box.right = Math.max(box.right, x)
    box.top = Math.min(box.top, y)
    box.bottom = Math.max(box.bottom, y)
  }
  // In the order left, right, top, bottom. Without any bright pixel the start values remain and
  // give 100, 0, 100, 0, which the poll in subtitleInPlayer relies on.
  return [box.left / width, box.right / width, box.top / height, box.bottom / height].map((share) => 100 * share)
}

/** Where the player shows the subtitle a second after the variant's start. */
async function subtitleInPlayer(page: Page, index: number): Promise<number[]> {
  await page.getByTestId(`easy-mix-preview-pick-${index}`).click()
  const player = page.getByTestId('mix-variant-preview-modal')
  // The player starts by itself. Only once it plays can a later pause be told from one before the
  // start.
  await player.locator('[data-preview-playing=true]').waitFor()
  const bar = player.getByTestId('mix-preview-seekbar').getByRole('slider')
  // It rests at its end, and from then on wherever it is put.
  await bar.press('End')
  await player.locator('[data-preview-playing=false]').waitFor()
  // From the very start, one larger step forward leads to the second at which the exported film is
  // looked at too.
  await bar.press('Home')
  await bar.press('Shift+ArrowRight')
  const file = path.join(application.folder, 'player.png')
  const look = async () => {
    await player.locator('.film-stage').screenshot({ path: file })
    // A PNG holds its width and height as two big-endian numbers of four bytes, from byte 16 on.
    // The size of the stage on the screen is not known beforehand, so it is read from the picture.
    const header = (await readFile(file)).subarray(16, 24)
    return subtitleBox(await pictureAt(file, 0, [header.readUInt32BE(0), header.readUInt32BE(4)]))
  }
  // As long as no subtitle is drawn the left edge is 100, so a value below 50 means that it has
  // appeared. The box is then taken from a fresh picture.
  await expect.poll(async () => (await look())[0]).toBeLessThan(50)
  const box = await look()
  await page.keyboard.press('Escape')
  return box
}

/** Ten seconds of one colour with a tone. */
async function recordVideo(): Promise<string> {
  const file = path.join(application.folder, VIDEO_NAME)
  const inputs = ['-f', 'lavfi', '-i', 'color=c=0xe67828:s=360x640:r=30:d=10', '-f', 'lavfi', '-i', 'sine=f=330:d=10']
  // The arguments go to the program without a shell, so the space in the file's name needs no
  // quotes. Both inputs last ten seconds, and 360 by 640 has the proportions of the finished film.
  await promisify(execFile)(findProgram('ffmpeg'), ['-v', 'error', ...inputs, '-pix_fmt', 'yuv420p', file])
  return file
}

async function reopen(page: Page): Promise<void> {
  const work = page.locator('.work-card').first()
  await work.hover()
  await work.getByRole('button', { name: '去一键混剪' }).click()
}

/** Films are being exported for as long as the first of them is on its way into the drive. */
const holdExport = () => application.backend.hold({ path: '/api/cloud/upload/credential' })

/** What was begun on the page goes on without it. */
async function closeAndReopen(page: Page): Promise<void> {
  // The caller must hold the export before this. Otherwise it could be over before the tab is
  // closed, or before the second look finds it still loading.
  await page.getByTestId('easy-mix-export-loading').waitFor()
  await page.locator('.page-tab.is-active .page-tab__close').click()
  await reopen(page)
  await page.getByTestId('easy-mix-export-loading').waitFor()
}

const countWorks = (page: Page) =>
  page.evaluate(async () => {
    // A failed answer yields its error in place of a number, so that a failing comparison shows
    // the reason.
    const answer = await window.cloud.browse({ uploadType: 2, folderId: 0 })
    return answer.ok ? answer.data.items.length : answer.error
  })

test('one video becomes three films in under five minutes', async () => {
  const { page } = application
  await logInByPhone(application, PHONE)
  await setUpCompany(page)
  const video = await recordVideo()
  await startEasyMix(page, video)
  await page.getByTestId('easy-mix-use-original-all').check()
  const missing = page.getByTestId('easy-mix-page-header').getByRole('status')
  await expect.poll(() => missing.textContent()).toBe('')

  await page.getByTestId('easy-mix-step-tab-3').click()
  // The header had nothing more to ask for, yet the last step still wants a voice and stays locked
  // until one is chosen.
  expect(await page.getByTestId('easy-mix-page-export').isDisabled()).toBe(true)
  await page.getByTestId('easy-mix-finish-form').getByText('请先完成：选择配音音色').waitFor()
  await chooseVoice(page)
  await composeEasyVariants(page, 3)
  // Read before the export, as the lengths promised by the preview. The finished files are
  // measured against them below.
  const lengths = await page.locator('[data-testid^=easy-mix-preview-pick] .tag').allTextContents()
  const shown = await subtitleInPlayer(page, 1)
  // Held before the export starts and released only after the page was closed and opened again, so
  // the films are surely unfinished in between.
  const goOn = holdExport()
  await startEasyExport(page)
  await closeAndReopen(page)
  goOn()
  await easyFilmsFinished(page)

  const films = path.join(application.downloads, '混剪成片')
  // Sorted because a folder is listed in no promised order. The comparison is with the whole list,
  // so a leftover file would fail it too.
  expect((await readdir(films)).sort()).toEqual(['混剪成片 1.mp4', '混剪成片 2.mp4', '混剪成片 3.mp4'])
  for (const [index, length] of lengths.entries()) {
    const file = path.join(films, `混剪成片 ${index + 1}.mp4`)
    const facts = await factsOf(file)
    expect([facts.width, facts.height]).toEqual(FILM)
    // Film 1 with 9.4 seconds gives "1 · 0:09". This form holds only for films shorter than a
    // minute.
    expect(`${index + 1} · 0:${String(Math.round(facts.seconds)).padStart(2, '0')}`).toBe(length)
    expect(facts.loudestDb).toBeGreaterThan(-20)
    const picture = await pictureAt(file, facts.seconds / 4, FILM)
    // At least nine tenths of the picture, or 1866240 of its 2073600 pixels, must still be the
    // video's own colour.
    expect(countColour(picture, ORANGE)).toBeGreaterThan(0.9 * FILM[0] * FILM[1])
    expect(countColour(picture, WHITE, SUBTITLE_ROWS)).toBeGreaterThan(2000)
  }
  const made = subtitleBox(await pictureAt(path.join(films, '混剪成片 1.mp4'), 1, FILM))
  // Both boxes are in percent, so player and film compare in spite of their different sizes. The
  // 0.6 allowed is about 6 pixels across and 11 down in the film.
  for (const [side, place] of made.entries()) expect(Math.abs(place - (shown[side] ?? 0))).toBeLessThan(0.6)
  const works = await page.evaluate(async () => (await window.remix.listWorks({})).items)
  expect(works[0]).toMatchObject({ exportCount: 3 })
})

// Goes on from the test before: its variants are still open, and its three films count in the
// total below.
test('a film belongs to who ordered it, and is no material for the next ones', async () => {
  const { page } = application
  await page.keyboard.press('Escape')
  await page.getByTestId('easy-mix-step-tab-3').click()
  await page.getByTestId('easy-mix-preview-check-1').check()
  // The first user has to be logged out while the film is still under way, so it is let go only
  // after that.
  const goOn = holdExport()
  await page.getByTestId('easy-mix-pane-export').click()
  await page.getByTestId('easy-mix-export-loading').waitFor()
  await goHome(page)
  await logOut(page)
  goOn()

  await logInByPhone(application, '13800000003')
  await page.getByTestId('wechat-bind-qr-quick-login').waitFor()
  const film = path.join(application.downloads, '混剪成片-2', '混剪成片 1.mp4')
  // The film is finished while somebody else is logged in. It lies in a second folder, as the
  // first name is taken by the earlier films.
  await expect.poll(() => existsSync(film)).toBe(true)
  await page.getByRole('button', { name: '退出登录' }).click()

  await logInByPhone(application, PHONE)
  await reopen(page)
  await easyFilmsFinished(page)
  // Three films of the first test and the one finished after the logout, all with the user who
  // ordered them.
  expect(await countWorks(page)).toBe(4)
  await page.keyboard.press('Escape')
  await uploadMaterial(page, path.join(application.folder, VIDEO_NAME))
  await importMaterial(page)
  // Four films are there by now, but only the uploaded video is counted as material.
  await application.told(/^已导入 1 个素材/)
})
