// From an empty start to films on the disk, by clicks alone.
import { execFile } from 'node:child_process'
import { readdir } from 'node:fs/promises'
import path from 'node:path'
import { promisify } from 'node:util'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Application } from '../testing/application'
import { openInEditor } from '../testing/filled-editor'
import { countColour, factsOf, findProgram, meanDifference, pictureAt, toneAt } from '../testing/films'
import * as cut from './cut'
import { exportFilms, openVariants, previewPicture, seekPreview } from './films'
import { logIn } from './road'
import { goHome, openEmptyTask, scriptFromLink, uploadToDrive } from './sources'

const FILM_SIZE = [720, 1280] as const
const SUBTITLE_ROWS = [0.7, 0.95] as const
const KEYWORD_YELLOW = [255, 212, 0] as const
const STICKER_TEAL = [0, 180, 180] as const

let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  application.page.setDefaultTimeout(30_000)
  await application.page.setViewportSize({ width: 1600, height: 1078 })
  await logIn(application)
  await application.backend.sampleFilled
}, 60_000)
afterAll(() => application?.close(), 30_000)

async function restart(): Promise<void> {
  await application.restart()
  application.page.setDefaultTimeout(30_000)
  await application.page.setViewportSize({ width: 1600, height: 1078 })
}

async function filmsIn(folderName: string): Promise<string[]> {
  const folder = path.join(application.downloads, folderName)
  return (await readdir(folder)).sort().map((name) => path.join(folder, name))
}

test('a shared link becomes films, and the same films again after a restart', { timeout: 300_000 }, async () => {
  const { page, folder } = application
  await scriptFromLink(page)
  await page.getByTestId('shot-script-line-0').first().click()
  await page.keyboard.press('End')
  await page.keyboard.type('，今天只要九十九元')
  await page.getByTestId('easy-mix-go-track-edit').click()

  await cut.readAloud(page, '知夏')
  await cut.dropFolderOnSlot(page, '产品特写', 1)
  await cut.addMusic(page)
  await cut.addSticker(page, '包邮')
  await cut.addTransition(page)
  await cut.highlightFirstLetters(page, 2)
  await openVariants(page)
  await exportFilms(page, '第一批', [1, 2])

  const films = await filmsIn('第一批')
  expect(films.map((film) => path.basename(film))).toEqual(['混剪成片 1.mp4', '混剪成片 2.mp4'])
  const facts = await Promise.all(films.map(factsOf))
  for (const film of facts) {
    expect([film.width, film.height]).toEqual(FILM_SIZE)
    expect(Math.abs(film.frames / 30 - film.seconds)).toBeLessThan(0.1)
    expect(film.loudestDb).toBeGreaterThan(-20)
    expect(film.loudestDb).toBeLessThan(0)
  }
  await seekPreview(page, 2, 1)
  const unlikeness = async () => {
    const seen = await previewPicture(page, folder)
    return meanDifference(seen, await pictureAt(films[1] ?? '', 1, [seen.width, seen.height]))
  }
  await expect.poll(unlikeness).toBeLessThan(3)
  const start = await pictureAt(films[1] ?? '', 0.3, FILM_SIZE)
  expect(countColour(start, KEYWORD_YELLOW, SUBTITLE_ROWS)).toBeGreaterThan(50)
  expect(countColour(start, STICKER_TEAL)).toBeGreaterThan(1000)

  await restart()
  await openInEditor(application, '夏日香水怎么选')
  await openVariants(application.page)
  await exportFilms(application.page, '第二批', [1, 2])
  const digests = async (made: string[]) => (await Promise.all(made.map(factsOf))).map(({ digest }) => digest)
  expect(await digests(await filmsIn('第二批'))).toEqual(facts.map(({ digest }) => digest))
})

test('material of the drive becomes films on an empty timeline', { timeout: 200_000 }, async () => {
  const { page, folder } = application
  const materials = [
    { name: '红', colour: [255, 0, 0], hertz: 330 },
    { name: '绿', colour: [0, 255, 0], hertz: 550 },
    { name: '蓝', colour: [0, 0, 255], hertz: 880 },
  ] as const
  const files = materials.map(async ({ name, colour, hertz }) => {
    const file = path.join(folder, `${name}.mp4`)
    const hex = colour.map((part) => part.toString(16).padStart(2, '0')).join('')
    const inputs = [`color=0x${hex}:s=360x640:r=30:d=4`, `sine=f=${hertz}:d=4`].flatMap((it) => [
      '-f',
      'lavfi',
      '-i',
      it,
    ])
    await promisify(execFile)(findProgram('ffmpeg'), ['-v', 'error', ...inputs, '-pix_fmt', 'yuv420p', file])
    return file
  })
  await goHome(page)
  await uploadToDrive(page, await Promise.all(files), '蓝')
  await openEmptyTask(page, '三种颜色')
  for (const number of [1, 2, 3]) await cut.addSlot(page, number)
  for (const [index, { name }] of materials.entries()) await cut.dropOnSlot(page, name, index + 1)
  await openVariants(page)
  await exportFilms(page, '三色', [1])

  const [film = ''] = await filmsIn('三色')
  for (const [index, { colour, hertz }] of materials.entries()) {
    const picture = await pictureAt(film, 2 * index + 1, FILM_SIZE)
    expect(countColour(picture, colour) / (FILM_SIZE[0] * FILM_SIZE[1])).toBeGreaterThan(0.99)
    expect(Math.abs((await toneAt(film, 2 * index + 0.7)) - hertz)).toBeLessThan(10)
  }
})
