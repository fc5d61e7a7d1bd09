import { readdir } from 'node:fs/promises'
import path from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { CompositionItem } from '../../common/records/compose'
import type { ExportVariant } from '../../common/records/variant'
import { countColour, factsOf, pictureAt } from '../testing/films'
import { exportFilms, FILM_SIZE, loadEditorSteps, type RoadResult, walkRoad } from './road'

const KEYWORD_YELLOW = [255, 212, 0] as const
const HEART_BLUE = [24, 117, 209] as const
const SUBTITLE_ROWS = [0.7, 0.95] as const

let road: RoadResult
beforeAll(async () => {
  road = await walkRoad()
}, 180_000)
afterAll(() => road?.application.close(), 30_000)

async function exported(variants: ExportVariant[], folderName: string): Promise<CompositionItem[]> {
  const answer = await exportFilms(road.application, variants, folderName)
  if (!answer.ok) throw new Error(answer.error)
  expect(answer.failures).toEqual([])
  return answer.items
}
const films = async (folderName: string) => {
  const folder = path.join(road.application.folder, 'films', folderName)
  return (await readdir(folder)).sort().map((name) => path.join(folder, name))
}

test('a local video becomes films, and the same films again after a restart', { timeout: 300_000 }, async () => {
  const { application, variants, taskId, project } = road
  expect(variants).toHaveLength(10)
  const chosen = variants.slice(0, 3)
  await exported(chosen, '第一批')
  const first = await films('第一批')
  expect(first).toHaveLength(3)

  const facts = await Promise.all(first.map(factsOf))
  for (const [index, film] of facts.entries()) {
    const seconds = chosen[index]?.durationSeconds ?? 0
    expect([film.width, film.height]).toEqual(FILM_SIZE)
    expect(Math.abs(film.frames / 30 - seconds)).toBeLessThan(0.05)
    expect(Math.abs(film.seconds - seconds)).toBeLessThan(0.1)
    expect(film.loudestDb).toBeGreaterThan(-20)
    expect(film.loudestDb).toBeLessThan(0)
  }
  const withHeart = chosen[0]?.textClips.find(({ text }) => text.includes('💙'))
  const middle = (withHeart?.timelineStart ?? 0) + (withHeart?.timelineDuration ?? 0) / 2
  const picture = await pictureAt(first[0] ?? '', middle, FILM_SIZE)
  for (const colour of [KEYWORD_YELLOW, HEART_BLUE])
    expect(countColour(picture, colour, SUBTITLE_ROWS), String(colour)).toBeGreaterThan(50)

  await application.restart()
  await application.page.getByRole('button', { name: '示例工作室' }).waitFor()
  await loadEditorSteps(application)
  const opened = await application.page.evaluate((id) => window.road.open(id), taskId)
  expect(opened).toEqual(project)
  const again = await application.page.evaluate((saved) => window.road.variants(saved, 10), opened)
  expect(again).toEqual(variants)
  await exported(again.slice(0, 3), '第二批')
  expect((await Promise.all((await films('第二批')).map(factsOf))).map(({ digest }) => digest)).toEqual(
    facts.map(({ digest }) => digest),
  )
})
