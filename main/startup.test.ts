import { existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startBackend } from '../backend/server'
import type { Member } from '../bridge/member'
import { objects } from '../bridge/objects'
import { MemoryDesktop } from '../platform/memory'

const EVENTS = ['uncaughtException', 'unhandledRejection'] as const
const listeners = () => EVENTS.map((event) => process.listeners(event as 'exit'))
const resources = path.resolve('resources')
let folder: string
let before: ReturnType<typeof listeners>
let desktop: MemoryDesktop
let startup: typeof import('./startup')
const errors: string[] = []

beforeEach(async () => {
  before = listeners()
  folder = mkdtempSync(path.join(tmpdir(), 'quorix-start-'))
  errors.length = 0
  vi.spyOn(process, 'cwd').mockReturnValue(folder)
  vi.spyOn(process.stderr, 'write').mockImplementation((text) => errors.push(String(text)) > 0)
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.resetModules()
  desktop = new MemoryDesktop({ folders: { userData: folder, resources } })
  const { installDesktop } = await import('./core/desktop')
  installDesktop(desktop)
  startup = await import('./startup')
})
afterEach(async () => {
  for (const [index, event] of EVENTS.entries())
    for (const listener of process.listeners(event as 'exit'))
      if (!before[index]?.includes(listener)) process.off(event, listener)
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
  // The start opens the log in the background.
  const { initAppLog } = await import('./core/app-log')
  await initAppLog()
  await rm(folder, { recursive: true, force: true, maxRetries: 10 })
})

async function logged() {
  const { flushAppLogQueue, localDate } = await import('./core/app-log')
  const file = path.join(folder, 'logs', `${localDate()}.log`)
  await expect.poll(() => existsSync(file)).toBe(true)
  await flushAppLogQueue()
  const lines = readFileSync(file, 'utf8').trim().split('\n')
  return lines.map((line) => JSON.parse(line))
}

test('a second start says so and does nothing', async () => {
  desktop.claimSingleInstance = async () => false
  expect(await startup.start()).toBe(false)
  expect(errors[0]).toMatch(new RegExp(`^\\[main\\] boot pid=${process.pid} \\w+=`))
  const [first, second] = errors[1]?.split('\n') ?? []
  expect(first).toBe('[main] 已有Nimbrel实例在运行（单实例锁未拿到），本次启动直接退出。')
  expect(second).toMatch(/^ +→ .*Nimbrel/)
  expect(desktop.handledChannels).toEqual([])
})

test('the window opens while the backend still hangs, and everything answers', async () => {
  const backend = await startBackend({ folder: path.join(folder, 'backend') })
  vi.stubEnv('QUORIX_SERVER_URL', backend.url)
  writeFileSync(path.join(folder, 'quorix-session.json'), '{"token":"old"}')
  const answer = backend.hold({ path: '/api/user/info', times: 2, answer: { body: '' } })
  expect(await startup.start()).toBe(true)
  expect(desktop.windowSettings).toMatchObject({ size: [1600, 1050], icon: expect.stringMatching(/icon\.png$/) })
  const session = desktop.invoke('auth:getSession')
  expect(await Promise.race([session, wait(100, 'waits')])).toBe('waits')
  answer()
  expect(await session).toMatchObject({ data: { token: 'old' } })
  const requests = Object.values(objects).flatMap((members) => Object.values<Member>(members))
  const unanswered = requests.filter(
    ({ kind, channel }) => kind === 'request' && !desktop.handledChannels.includes(channel),
  )
  expect(unanswered).toEqual([])
  expect((await logged())[0]).toMatchObject({ kind: 'session', event: 'start', packaged: false })
  await backend.stop()
})

test('the shell starts before the handlers are there, its window opens after them', async () => {
  const steps: string[] = []
  const note = (step: string) => steps.push(`${step}: ${desktop.handledChannels.includes('app-update:check')}`)
  desktop.prepareMainWindow = () => void note('shell')
  const open = desktop.openMainWindow.bind(desktop)
  desktop.openMainWindow = (settings) => {
    note('window')
    return open(settings)
  }
  await startup.start()
  expect(steps).toEqual(['shell: false', 'window: true'])
})

test('crashes are recorded and the process goes on', async () => {
  await startup.start()
  const failure = Object.assign(new Error('坏了'), { stack: 's'.repeat(5000) })
  process.emit('uncaughtException', failure)
  process.emit('unhandledRejection', 'nur Text', Promise.resolve())
  const crashes = (await logged()).filter(({ kind }) => kind === 'error')
  expect(crashes).toMatchObject([{ message: '坏了', stack: 's'.repeat(2000) }, { message: 'nur Text' }])
  expect(crashes[1]).not.toHaveProperty('stack')
})

test('a terminal that closes ends nothing', async () => {
  await startup.start()
  for (const output of [process.stdout, process.stderr]) output.emit('error', new Error('write EPIPE'))
})

test('a second start brings the window back; a quit waits until the page has saved', async () => {
  let secondStart: () => void = () => undefined
  const claim = async (onSecondStart: () => void) => {
    secondStart = onSecondStart
    onSecondStart()
    return true
  }
  Object.assign(desktop, { claimSingleInstance: claim })
  await startup.start()
  const opened = vi.spyOn(desktop, 'openMainWindow')
  secondStart()
  expect(opened).not.toHaveBeenCalled()
  desktop.quit()
  expect(desktop.payloads('app:close-request')).toEqual([{ ask: false }])
  secondStart()
  expect(opened).not.toHaveBeenCalled()
  desktop.message('app:close-response', true)
  secondStart()
  expect(opened).toHaveBeenCalledOnce()
})

test.each([
  [false, '1', false],
  [false, 'yes', true],
  [true, '1', true],
])('packaged %s, QUORIX_CLEAR_LOCAL_CACHE=%s: cookies kept %s', async (packaged, value, kept) => {
  vi.stubEnv('QUORIX_CLEAR_LOCAL_CACHE', value)
  Object.assign(desktop, { packaged })
  mkdirSync(path.join(folder, 'cookies'))
  await startup.start()
  expect(existsSync(path.join(folder, 'cookies'))).toBe(kept)
  expect(desktop.clearedPartitions.length > 0).toBe(!kept)
})

test('cookies are refreshed every half hour, not at the start', async () => {
  vi.useFakeTimers()
  const { startCookieRefresh } = await import('./core/cookie-refresh')
  const refresh = vi.fn(() => Promise.reject(new Error('offline')))
  const stop = startCookieRefresh(refresh)
  await vi.advanceTimersByTimeAsync(30 * 60_000 - 1)
  expect(refresh).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(30 * 60_000 + 1)
  expect(refresh).toHaveBeenCalledTimes(2)
  expect(refresh).toHaveBeenCalledWith({ maxAgeMs: 50 * 60_000, onLog: expect.any(Function) })
  stop()
  await vi.advanceTimersByTimeAsync(60 * 60_000)
  expect(refresh).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
