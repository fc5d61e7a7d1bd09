// What may go wrong on the way to a film: the user is told, nothing is lost or half made, and the road goes on.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { Application } from '../testing/application'
import { openInEditor } from '../testing/filled-editor'
import { factsOf } from '../testing/films'
import * as cut from './cut'
import { exportFilms, openVariants, startExport } from './films'
import { logIn, shown } from './road'
import { goHome, scriptFromLink } from './sources'

/** Its film is there already and need not be shot. */
const LINK = 'https://v.douyin.com/inspire-1-product'
/**
 * The work that the tests open again by name after the application has ended.
 */
const TITLE = '换季修护精华'

let application: Application
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(() => application?.close())

/**
 * Callers read application.page anew after this and do not go on with a page they took before.
 */
async function end(how: 'restart' | 'crash' | 'closeWindow'): Promise<void> {
  await application[how]()
}

test('a link is read after all, whatever came between', async () => {
  const { page } = application
  const read = page.getByRole('button', { name: '智能解析' })
  const start = page.getByRole('dialog').getByRole('button', { name: '开始创作' })
  await page.getByPlaceholder('粘贴抖音链接').fill(LINK)
  await read.click()
  // The button is there before it can be used. It becomes enabled when the link has been read.
  await start.and(page.locator(':enabled')).waitFor()
  await application.withoutBackend(async () => {
    await start.click()
    // Awaited while the service is still away, so the message can only come from this failed
    // attempt.
    await application.told('网络波动，请稍后再试')
  })
  const { backend } = application
  const order = { path: '/api/remix/task', method: 'POST' }
  // Listens before the click that causes the request, which could otherwise slip by unnoticed.
  // Later requests change nothing, as a promise resolves only once.
  const isOrdered = new Promise<void>((resolve) =>
    backend.server.on('request', ({ method, url }) => method === order.method && url === order.path && resolve()),
  )
  // It never arrives, so that the run is still under way.
  backend.hold({ ...order, answer: { cutAfterBytes: 0 } })
  await read.click()
  await start.click()
  await page.getByTestId('remake-loading-overlay').waitFor()
  // The overlay alone does not prove that the order has left the program. Only after the server
  // saw it does the crash hit a run that is under way.
  await isOrdered
  await end('crash')
  await scriptFromLink(application.page, LINK)
})

test('what is typed and cut without the service is not lost', async () => {
  const { page } = application
  const line = shown(page).getByTestId('shot-script-line-0').first()
  await line.click()
  await application.withoutBackend(async () => {
    await page.keyboard.press('End')
    await page.keyboard.type('，真的')
    // Leaves the line, upon which the failed saving is reported.
    await page.keyboard.press('Tab')
    await application.told('保存失败')
  })
  await shown(page).getByTestId('easy-mix-go-track-edit').click()
  await shown(page).locator('.timeline-clip--subtitle').first().waitFor()
  // A second change of another kind fails to be saved: first the text, now the cut. Both must be
  // there after the window was closed.
  await application.withoutBackend(async () => {
    await cut.addTransition(page)
    await page.keyboard.press('Control+s')
    await page.getByText('保存失败，将自动重试').waitFor()
  })
  await end('closeWindow')

  await openInEditor(application, TITLE)
  await shown(application.page).getByTestId('mix-edit-tab-transition').click()
  await application.page.getByText('已设转场').waitFor()
  await shown(application.page).getByTestId('mix-edit-tab-script').click()
  // The added words now stand behind the line's old text, which shows that the script kept them
  // too.
  await application.page.getByTestId('mix-script-panel').getByText('两滴就稳住，真的').waitFor()
})

/** Each film that lies there is whole. */
async function expectNothingHalfMade(folderName: string): Promise<void> {
  const folder = path.join(application.downloads, folderName)
  // A folder that was never made counts as empty, so this passes when there is no film at all. It
  // is only about those that exist.
  for (const name of existsSync(folder) ? readdirSync(folder).filter((file) => file.endsWith('.mp4')) : []) {
    const { frames, seconds } = await factsOf(path.join(folder, name))
    // At 30 frames a second, 300 frames belong to 10 seconds. With only 285 the two differ by half
    // a second, and the film is not whole.
    expect(Math.abs(frames / 30 - seconds)).toBeLessThan(0.1)
  }
}

test('without the service no film is made, and the reason is named', async () => {
  // The variants stay open after this test, and the next one exports from them without opening
  // them again.
  await openVariants(application.page)
  await application.withoutBackend(async () => {
    await startExport(application.page, '断网', [1])
    await application.told(/已导出 0 条，1 条失败：.*网络波动/)
  })
  // Not even the folder for the films may be left behind.
  expect(existsSync(path.join(application.downloads, '断网'))).toBe(false)
})

/** Puts a small disk behind a folder; only an administrator of a Linux system may. */
const mountDisk = (folder: string) =>
  spawnSync('mount', ['-t', 'tmpfs', '-o', 'size=64k', 'tmpfs', folder]).status === 0

/**
 * Finds out by trying, on a folder of its own that is removed again. It runs while the tests are
 * being collected, since its answer decides whether one of them is skipped.
 */
function mayMount(): boolean {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-disk-'))
  const mounted = mountDisk(folder)
  if (mounted) execFileSync('umount', [folder])
  rmdirSync(folder)
  return mounted
}

async function withFullDisk(folder: string, work: () => Promise<void>): Promise<void> {
  // A disk can only be mounted on a folder that exists. What the folder held before is hidden
  // meanwhile and comes back with the unmounting.
  mkdirSync(folder, { recursive: true })
  mountDisk(folder)
  try {
    await work()
  } finally {
    // Lazy, so that the disk is detached even if some program still has a file open on it. Being
    // in the finally, it also happens when the work fails, and later tests get their folder back.
    execFileSync('umount', ['--lazy', folder])
  }
}

test.runIf(mayMount())('a full disk is named as the reason', async () => {
  const { page, folder, downloads } = application
  await withFullDisk(downloads, async () => {
    await startExport(page, '满', [1])
    await application.told(/失败：.*磁盘空间不足，请清理磁盘后重试/)
    // Read while the small disk is still mounted, so this is about what the failed export left on
    // it.
    expect(readdirSync(downloads)).toEqual([])
  })
  await goHome(page)
  // Now the folder in which the application works is full and not the one for finished films, so
  // making the script fails in place of the export.
  await withFullDisk(path.join(folder, 'cloud-work'), async () => {
    await page.getByPlaceholder('粘贴抖音链接').fill('https://v.douyin.com/inspire-2-unboxing')
    await page.getByRole('button', { name: '智能解析' }).click()
    await page.getByRole('dialog').getByRole('button', { name: '开始创作' }).click()
    await application.told(/^磁盘空间不足，请清理磁盘后重试/)
  })
  // Back to the variants, from which the next test starts its export at once.
  await page
    .getByTestId(/^editor-page-nav-tab-mix-preview:/)
    .locator('visible=true')
    .first()
    .click()
})

/** Programs that still work on the films of an application. */
const rendersLeft = (folder: string) =>
  execFileSync('ps', ['-A', '-o', 'args='], { encoding: 'utf8' })
    .split('\n')
    .filter((line) => line.includes('ffmpeg') && line.includes(folder))

test.each(['crash', 'closeWindow'] as const)(
  'a %s while films are made leaves no half film, and they can be made again',
  async (how) => {
    const { page, folder } = application
    // Not awaited here, as nothing renders yet. It resolves once some seconds of film are done, so
    // the end comes in the middle of the work and not before it.
    const rendering = page.evaluate(
      () =>
        new Promise<void>((resolve) => {
          window.timeline.onComposeProgress(({ stage, seconds }) => stage === 'rendering' && seconds > 0 && resolve())
        }),
    )
    await Promise.all([rendering, startExport(page, how, [1])])
    await end(how)
    // A program that outlives the application could still write to the film, so the folder is
    // judged only after the last one is gone.
    await expect.poll(() => rendersLeft(folder)).toEqual([])
    // The export was named after the way of ending, so each case looks into a folder of its own.
    await expectNothingHalfMade(how)
    await openInEditor(application, TITLE)
    // Needed for the films made again, and also for the second case, which begins with the
    // variants left open here.
    await openVariants(application.page)
    await exportFilms(application.page, '又一次', [1])
  },
)

// Has to stay the last test, since it deletes all works that the others open.
test('a cut whose work was deleted meanwhile is not called saved', async () => {
  const { page } = application
  await page
    .getByTestId(/^editor-page-nav-tab-mix-edit:/)
    .locator('visible=true')
    .first()
    .click()
  // Deletes past the editor, by calling the program's interface directly, while the cut stays open
  // in its tab.
  await page.evaluate(async () => {
    const { items } = await window.remix.listWorks({})
    await window.remix.batchDeleteTasks(items.map(({ taskId }) => taskId))
  })
  // Makes a change that is not yet saved, so that saving has something to lose.
  await cut.addSlot(page, 5)
  await page.keyboard.press('Control+s')
  await page.getByText('作品已被删除，改动不会保存').waitFor()
})
