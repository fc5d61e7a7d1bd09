// From an empty start to films on the disk, by clicks alone.
import { readdir } from 'node:fs/promises'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Application } from '../testing/application'
import { openInEditor } from '../testing/filled-editor'
import { countColour, factsOf, meanDifference, pictureAt, toneAt } from '../testing/films'
import { exportFilms, openVariants, previewPicture, seekPreview } from './films'
import { logIn } from './road'
import { filmsFromLink, filmsFromMaterials, MATERIALS } from './walks'

const FILM_SIZE = [720, 1280] as const
const SUBTITLE_ROWS = [0.7, 0.95] as const
const KEYWORD_YELLOW = [255, 212, 0] as const
/**
 * These two colours are looked for in the finished film, which shows that keywords and sticker
 * were drawn into it and not only over the preview.
 */
const STICKER_TEAL = [0, 180, 180] as const

let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await application.page.setViewportSize({ width: 1600, height: 1078 })
  await logIn(application)
  await application.backend.sampleFilled
})
// The application is still undefined when its start failed, and that failure should be the one
// that is told.
afterAll(() => application?.close())

async function restart(): Promise<void> {
  await application.restart()
  // A restart brings another page, so the size has to be set again. A page taken from the
  // application earlier is of no use after this.
  await application.page.setViewportSize({ width: 1600, height: 1078 })
}

async function filmsIn(folderName: string): Promise<string[]> {
  const folder = path.join(application.downloads, folderName)
  // The order of readdir is not promised. Sorted, film 1 stands at index 0 and film 2 at index 1,
  // which the tests rely on.
  return (await readdir(folder)).sort().map((name) => path.join(folder, name))
}

/**
 * Carries the digest of film 2 from the first test to the second, so the two must run in this
 * order.
 */
let firstDigest = ''
test('a shared link becomes films that look like their preview', async () => {
  const { page, folder } = application
  await filmsFromLink(application, '第一批')
  const films = await filmsIn('第一批')
  expect(films.map((film) => path.basename(film))).toEqual(['混剪成片 1.mp4', '混剪成片 2.mp4'])
  const facts = await Promise.all(films.map(factsOf))
  for (const film of facts) {
    expect([film.width, film.height]).toEqual(FILM_SIZE)
    // The films run at 30 frames a second; a tenth of a second allows less than three frames of
    // difference.
    expect(Math.abs(film.frames / 30 - film.seconds)).toBeLessThan(0.1)
    expect(film.loudestDb).toBeGreaterThan(-20)
    expect(film.loudestDb).toBeLessThan(0)
  }
  // Film 2 at one second, the same place that is read from films[1] below.
  await seekPreview(page, 2, 1)
  const unlikeness = async () => {
    const seen = await previewPicture(page, folder)
    // The frame is read at the size of the screenshot, so that the two can be compared point by
    // point.
    return meanDifference(seen, await pictureAt(films[1] ?? '', 1, [seen.width, seen.height]))
  }
  // Takes a new screenshot at each try, as the player may need a moment to draw the place it was
  // sent to.
  await expect.poll(unlikeness).toBeLessThan(3)
  const start = await pictureAt(films[1] ?? '', 0.3, FILM_SIZE)
  expect(countColour(start, KEYWORD_YELLOW, SUBTITLE_ROWS)).toBeGreaterThan(50)
  expect(countColour(start, STICKER_TEAL)).toBeGreaterThan(1000)
  firstDigest = facts[1]?.digest ?? ''
})

test('the same film is made again after a restart', async () => {
  await restart()
  await openInEditor(application, '夏日香水怎么选')
  await openVariants(application.page)
  // Only film 2 is made, the one whose digest was kept, so it is the first and only file of its
  // folder.
  await exportFilms(application.page, '第二批', [2])
  const [again = ''] = await filmsIn('第二批')
  expect((await factsOf(again)).digest).toBe(firstDigest)
})

test('material of the drive becomes films on an empty timeline', async () => {
  await filmsFromMaterials(application, '三色')
  const [film = ''] = await filmsIn('三色')
  for (const [index, { colour, hertz }] of MATERIALS.entries()) {
    // Each material fills two seconds of the film: the pictures are read at 1, 3 and 5 seconds,
    // the tones at 0.7, 2.7 and 4.7.
    const picture = await pictureAt(film, 2 * index + 1, FILM_SIZE)
    expect(countColour(picture, colour) / (FILM_SIZE[0] * FILM_SIZE[1])).toBeGreaterThan(0.99)
    // The tones lie at least 220 Hz apart, so within 10 Hz one cannot pass for another.
    expect(Math.abs((await toneAt(film, 2 * index + 0.7)) - hertz)).toBeLessThan(10)
  }
})
