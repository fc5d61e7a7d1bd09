import { expect, test } from 'vitest'
import {
  advanceProgress,
  followTask,
  type TaskProgressMode,
  type TaskProgressSource,
  takeReport,
} from './task-progress'

/** What a view shows after so many seconds at 60 frames a second. */
function follow(mode: TaskProgressMode, task: TaskProgressSource, remembered?: number) {
  let now = 0
  const progress = followTask(task, mode, remembered, now)
  return {
    after(seconds: number) {
      for (const end = now + seconds * 1000; now < end; now += 1000 / 60) advanceProgress(progress, mode, now)
      return Math.round(progress.shown)
    },
    report: (change: Partial<TaskProgressSource>) => takeReport(progress, { ...task, ...change }, now),
  }
}
const running = { id: 'a', percent: 50, status: 'running' } as const

test('the steady bar waits for the report it ran ahead of, then leads it by 16 points at most', () => {
  const bar = follow('uniform', running)
  expect(bar.after(2.2)).toBe(50)
  expect(bar.after(2.3)).toBeGreaterThan(55)
  expect(bar.after(3.1)).toBe(66)
  expect(bar.after(60)).toBe(66)
})

test('the steady bar keeps up with work that reports every point', () => {
  const bar = follow('uniform', { ...running, percent: 1 })
  for (let percent = 2; percent <= 30; percent++) {
    bar.report({ percent })
    expect(Math.abs(bar.after(0.5) - percent)).toBeLessThan(4)
  }
})

test.each(['uniform', 'smooth'] as const)('%s: never back, never done before the task is', (mode) => {
  const bar = follow(mode, { ...running, percent: 10 })
  const shown = [bar.after(1)]
  for (const percent of [30, 97, 97, 99]) {
    bar.report({ percent })
    shown.push(bar.after(20))
  }
  expect(shown).toEqual(shown.toSorted((one, other) => one - other))
  expect(shown.at(-1)).toBe(98)
  bar.report({ percent: 100, status: 'success' })
  expect(bar.after(0.5)).toBe(100)
})

test('a task that waits for its turn stays where it is', () => {
  const waiting = follow('uniform', { id: 'a', percent: 0, status: 'queued' })
  expect(waiting.after(60)).toBe(0)
  waiting.report({ percent: 1, status: 'running' })
  expect(waiting.after(5)).toBeGreaterThan(1)
})

test('a run-up to the end takes its time, a failure shows what was reported', () => {
  const steady = follow('uniform', { ...running, percent: 10 })
  steady.report({ percent: 100, status: 'success' })
  expect(steady.after(2)).toBe(54)
  expect(steady.after(2.2)).toBe(100)

  const failed = follow('smooth', { ...running, percent: 38 })
  expect(failed.after(10)).toBeGreaterThan(40)
  failed.report({ percent: 38, status: 'error' })
  expect(failed.after(0.02)).toBe(38)
})

test('a view mounted again goes on from what was shown, below the end while the task runs', () => {
  expect(follow('smooth', { ...running, percent: 20 }, 60).after(0)).toBe(60)
  expect(follow('uniform', running, 100).after(0)).toBe(98)
  expect(follow('smooth', { ...running, percent: 100, status: 'success' }).after(0)).toBe(4)
})
