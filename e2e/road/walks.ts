// The three roads from nothing to films, each with its parts by name.
import { execFile } from 'node:child_process'
import path from 'node:path'
import { promisify } from 'node:util'
import type { Application } from '../testing/application'
import { findProgram } from '../testing/films'
import * as cut from './cut'
import {
  chooseVoice,
  composeEasyVariants,
  easyFilmsFinished,
  importMaterial,
  startEasyExport,
  startEasyMix,
} from './easy-mix'
import { exportFilms, openVariants } from './films'
import { type Step, shown, untimed } from './road'
import { goHome, openEmptyTask, scriptFromLink, uploadToDrive } from './sources'

/** Pure colours with pure tones, so that films tell which material they show. */
export const MATERIALS = [
  { name: '红', colour: [255, 0, 0], hertz: 330 },
  { name: '绿', colour: [0, 255, 0], hertz: 550 },
  { name: '蓝', colour: [0, 0, 255], hertz: 880 },
] as const

/**
 * Makes a four-second video of each material with ffmpeg, all at the same time, and returns the
 * paths in the order of MATERIALS.
 */
function recordMaterials(folder: string): Promise<string[]> {
  const files = MATERIALS.map(async ({ name, colour, hertz }) => {
    const file = path.join(folder, `${name}.mp4`)
    // Two digits for each part: 0, 255, 0 becomes 00ff00. Without the padding it would be 0ff0,
    // which is no such colour.
    const hex = colour.map((part) => part.toString(16).padStart(2, '0')).join('')
    // Each source needs its own -f lavfi -i in front, first the picture, then the tone. At 360x640
    // the picture has the shape of the 720x1280 film, so it can fill it without bars.
    const inputs = [`color=0x${hex}:s=360x640:r=30:d=4`, `sine=f=${hertz}:d=4`].flatMap((it) => [
      '-f',
      'lavfi',
      '-i',
      it,
    ])
    // The -y lets a second walk in the same folder write over the files of the first; without it
    // ffmpeg would not replace them. Any failure of ffmpeg rejects the whole walk.
    await promisify(execFile)(findProgram('ffmpeg'), ['-v', 'error', '-y', ...inputs, '-pix_fmt', 'yuv420p', file])
    return file
  })
  return Promise.all(files)
}

/** Link, script, timeline, films. */
export async function filmsFromLink({ page }: Application, folderName: string, step: Step = untimed): Promise<void> {
  await step('read-link', () => scriptFromLink(page))
  await step('script', async () => {
    await shown(page).getByTestId('shot-script-line-0').first().click()
    // The click puts the caret somewhere in the line; End makes sure that the words are added
    // after it and not in its middle.
    await page.keyboard.press('End')
    await page.keyboard.type('，今天只要九十九元')
    await shown(page).getByTestId('easy-mix-go-track-edit').click()
    // The timeline must have its subtitles before the next step works on them.
    await shown(page).locator('.timeline-clip--subtitle').first().waitFor()
  })
  await step('read-aloud', () => cut.readAloud(page, '知夏'))
  await step('cut', async () => {
    await cut.dropFolderOnSlot(page, '产品特写', 1)
    await cut.addMusic(page)
    await cut.addSticker(page, '包邮')
    await cut.addTransition(page)
    await cut.highlightFirstLetters(page, 2)
  })
  await step('variants', () => openVariants(page))
  // Both films are asked for by number, counted from 1 as on their cards.
  await step('export', () => exportFilms(page, folderName, [1, 2]))
}

/** Local video, guided steps, films. */
export async function filmsFromVideo({ page, folder }: Application, step: Step = untimed): Promise<void> {
  // All three are recorded, but this road needs only the first, the red one.
  const [video = ''] = await recordMaterials(folder)
  await goHome(page)
  await step('read-video', () => startEasyMix(page, video))
  await step('easy-mix', async () => {
    await importMaterial(page)
    await chooseVoice(page)
    await composeEasyVariants(page, 3)
  })
  await step('easy-export', async () => {
    await startEasyExport(page)
    await easyFilmsFinished(page)
  })
  await page.keyboard.press('Escape')
}

/** Drive, empty timeline, films. */
export async function filmsFromMaterials(
  { page, folder }: Application,
  folderName: string,
  step: Step = untimed,
): Promise<void> {
  const files = await recordMaterials(folder)
  await goHome(page)
  // The upload counts as done when the last of the files is seen in the drive, so the name must be
  // that of the last path in the list.
  await step('upload', () => uploadToDrive(page, files, MATERIALS[2].name))
  await step('cut-by-hand', async () => {
    await openEmptyTask(page, '三种颜色')
    // Slots are counted from 1 and the index from 0. Each slot is added before its material is
    // dropped on it, so the film shows red, green and blue in this order.
    for (const [index, { name }] of MATERIALS.entries()) {
      await cut.addSlot(page, index + 1)
      await cut.dropOnSlot(page, name, index + 1)
    }
  })
  await step('variants-by-hand', () => openVariants(page))
  await step('export-by-hand', () => exportFilms(page, folderName, [1]))
}
