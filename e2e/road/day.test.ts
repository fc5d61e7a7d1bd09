import { afterAll, beforeAll, expect, test } from 'vitest'
import { fakeProgram } from '../../platform/testing/fake-program'
import { Application } from '../testing/application'
import { Day } from './day'
import { logIn } from './road'

/** More by hand: DAY_MINUTES=10 SEED=5 npx vitest run e2e/road/day */
const { DAY_MINUTES } = process.env
const MINUTES = Number(DAY_MINUTES ?? 1 / 3)
const LIMITS = { timeout: DAY_MINUTES ? MINUTES * 60_000 + 900_000 : undefined }
const SEED = Number(process.env.SEED ?? Date.now() % 100_000)

let application: Application
// Links that are clicked go nowhere, and every dialog of the system is cancelled.
const programs = [fakeProgram('xdg-open'), fakeProgram('zenity', 'exit 1')]
beforeAll(async () => {
  application = await Application.start({ sample: true, pace: 0.1 })
  await logIn(application)
  await application.backend.sampleFilled
})
afterAll(async () => {
  await application?.close()
  for (const program of programs) program.remove()
})

test('a day of work without a plan breaks nothing', LIMITS, async () => {
  console.log(`seed ${SEED}`)
  const day = new Day(application, SEED)
  await day.begin()
  const steps = await day.work(MINUTES * 60_000)
  await day.goHome(0)
  const heap = await day.heap()
  console.log(`${steps} steps, ${Math.round(heap)} MB`)
  expect(day.troubles).toEqual([])
  // An empty first page takes about 15, whatever was done before.
  expect(heap).toBeLessThan(40)
})
