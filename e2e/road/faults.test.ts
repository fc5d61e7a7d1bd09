// What may go wrong on the way to a film: the user is told, nothing half-made lies under a film's name, and the project opens again.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmdirSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { factsOf } from '../testing/films'
import { exportFilms, loadEditorSteps, type RoadResult, walkRoad } from './road'

let road: RoadResult
beforeAll(async () => {
  road = await walkRoad()
}, 180_000)
afterAll(() => road?.application.close(), 30_000)

const filmsIn = (folderName: string): string[] => {
  const folder = path.join(road.application.folder, 'films', folderName)
  return existsSync(folder) ? readdirSync(folder) : []
}
const exportTwo = (folderName: string) => exportFilms(road.application, road.variants.slice(0, 2), folderName)

async function expectProjectOpens() {
  await road.application.page.getByRole('button', { name: '示例工作室' }).waitFor()
  await loadEditorSteps(road.application)
  expect(await road.application.page.evaluate((id) => window.road.open(id), road.taskId)).toEqual(road.project)
}

/** Each film failed for a reason that a user can read, and nothing was left behind. */
function expectNothingMade(answer: Awaited<ReturnType<typeof exportTwo>>, folderName: string) {
  expect(answer).toMatchObject({ ok: true, exported: 0 })
  const reasons = answer.ok ? answer.failures.map(({ error }) => error) : []
  expect(reasons).toHaveLength(2)
  for (const reason of reasons) expect(reason).toMatch(/^[^<>{}]*\p{Script=Han}/u)
  expect(filmsIn(folderName)).toEqual([])
}

test('without network the films fail, and the timeline is still there afterwards', { timeout: 90_000 }, async () => {
  const { application } = road
  const answer = await application.withoutBackend(() => exportTwo('断网'))
  expectNothingMade(answer, '断网')
  await application.restart()
  await expectProjectOpens()
})

/** Programs that still work on the films of an application. */
const rendersLeft = (folder: string) =>
  execFileSync('ps', ['-A', '-o', 'args='], { encoding: 'utf8' })
    .split('\n')
    .filter((line) => line.includes('ffmpeg') && line.includes(folder))

test.each(['crash', 'restart'] as const)(
  'a %s while films are made leaves no half film',
  { timeout: 90_000 },
  async (end) => {
    const { application } = road
    const rendering = application.page.evaluate(
      () =>
        new Promise<void>((resolve) => {
          window.timeline.onComposeProgress(({ stage, seconds }) => stage === 'rendering' && seconds > 0 && resolve())
        }),
    )
    void exportTwo(end).catch(() => undefined)
    await rendering
    await application[end]()
    expect(rendersLeft(application.folder)).toEqual([])
    for (const name of filmsIn(end).filter((file) => file.endsWith('.mp4'))) {
      const { seconds } = await factsOf(path.join(application.folder, 'films', end, name))
      const variant = road.variants.find(({ index }) => name.endsWith(` ${index}.mp4`))
      expect(Math.abs(seconds - (variant?.durationSeconds ?? 0))).toBeLessThan(0.2)
    }
    await expectProjectOpens()
  },
)

/** Puts a small disk behind a folder; only an administrator of a Linux system may. */
const mountDisk = (folder: string) =>
  spawnSync('mount', ['-t', 'tmpfs', '-o', 'size=64k', 'tmpfs', folder]).status === 0

function mayMount(): boolean {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-disk-'))
  const mounted = mountDisk(folder)
  if (mounted) execFileSync('umount', [folder])
  rmdirSync(folder)
  return mounted
}

test.runIf(mayMount())('a full disk is named as the reason', { timeout: 90_000 }, async () => {
  const disk = path.join(road.application.folder, 'films')
  mkdirSync(disk, { recursive: true })
  mountDisk(disk)
  try {
    const answer = await exportTwo('满')
    expectNothingMade(answer, '满')
    expect(answer).toHaveProperty('failures.0.error', '磁盘空间不足，请清理磁盘后重试')
  } finally {
    execFileSync('umount', [disk])
  }
})
