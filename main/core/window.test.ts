import { rmSync } from 'node:fs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MainWindow } from '../../platform/desktop'
import { MemoryDesktop } from '../../platform/memory'

let desktop: MemoryDesktop
let crash: () => void
let connected: boolean
const closed = vi.fn()
const confirm = vi.fn<MemoryDesktop['dialogs']['confirm']>()
let application: typeof import('./window')

beforeEach(async () => {
  vi.useFakeTimers()
  vi.resetModules()
  closed.mockReset()
  confirm.mockReset().mockResolvedValue(false)
  desktop = new MemoryDesktop()
  desktop.dialogs.confirm = confirm
  desktop.onAllWindowsClosed(closed)
  const open = desktop.openMainWindow.bind(desktop)
  desktop.openMainWindow = async (settings): Promise<MainWindow> => ({
    ...(await open(settings)),
    isPageConnected: () => connected,
    onCrash: (listener) => {
      const before = crash
      crash = () => {
        connected = false
        before()
        listener({ reason: 'killed', exitCode: 9 })
      }
    },
  })
  crash = () => undefined
  connected = true
  const { installDesktop } = await import('./desktop')
  application = await import('./window')
  installDesktop(desktop)
  application.registerWindowIpc()
  await application.createWindow()
})
afterEach(() => {
  vi.useRealTimers()
  rmSync(desktop.folders.userData, { recursive: true, maxRetries: 10 })
})

/** The user closes the window; time for what follows at once. */
async function userCloses(): Promise<void> {
  if (desktop.windowSettings?.mayClose()) closed()
  await vi.advanceTimersByTimeAsync(0)
}
const requests = () => desktop.payloads('app:close-request')
const pointerAt = (x: number) => {
  desktop.pointerPosition = async () => ({ x, y: 0 }) as never
}

test('a page that shows its question decides, however long it takes', async () => {
  await userCloses()
  await vi.advanceTimersByTimeAsync(1500)
  desktop.message('app:close-shown')
  await userCloses()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([requests(), confirm.mock.calls.length, closed.mock.calls.length]).toEqual([[{ ask: true }], 0, 0])
  desktop.message('app:close-response', false)
  await userCloses()
  expect(requests()).toHaveLength(2)
  desktop.message('app:close-response', true)
  expect(closed).toHaveBeenCalledOnce()
})

test('a silent page leaves the question to the system, and still gets to save', async () => {
  await userCloses()
  await vi.advanceTimersByTimeAsync(2000)
  expect(confirm).toHaveBeenCalledOnce()
  expect(closed).not.toHaveBeenCalled()
  confirm.mockResolvedValue(true)
  await userCloses()
  await vi.advanceTimersByTimeAsync(2000)
  expect(requests().at(-1)).toEqual({ ask: false })
  desktop.message('app:close-response', true)
  expect(closed).toHaveBeenCalledOnce()
})

test.each<[string, (() => void)[], number]>([
  ['a page that does not report', [], 2000],
  ['a page that reports and does not answer', [() => desktop.message('app:close-shown')], 6000],
  ['a page that is gone', [() => crash()], 0],
])('where nobody is asked, %s is not waited for', async (_name, events, waited) => {
  pointerAt(-1)
  await userCloses()
  expect(requests()).toEqual([{ ask: false }])
  for (const happens of events) happens()
  if (waited) {
    await vi.advanceTimersByTimeAsync(waited - 1)
    expect(closed).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1)
  }
  expect(closed).toHaveBeenCalledOnce()
  expect(confirm).not.toHaveBeenCalled()
})

test('quitting overrules an open question; the page saves before the window goes', async () => {
  pointerAt(10)
  await userCloses()
  desktop.message('app:close-shown')
  application.beginQuitting()
  expect(requests()).toEqual([{ ask: true }, { ask: false }])
  expect(closed).not.toHaveBeenCalled()
  desktop.message('app:close-response', true)
  expect(closed).toHaveBeenCalledOnce()
})

test('a crashed page leaves the question to the system at once', async () => {
  crash()
  await userCloses()
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ title: '确认退出', yes: '退出', no: '取消' }))
  expect(requests()).toEqual([])
})

test('the question of the system is asked in the language of the window', async () => {
  desktop.message('app:language', 'en-US')
  crash()
  await userCloses()
  expect(confirm).toHaveBeenCalledWith(expect.objectContaining({ title: 'Quit', yes: 'Quit', no: 'Cancel' }))
})

test('a page that was loaded again after a crash is asked, and saves, as before', async () => {
  await userCloses()
  desktop.message('app:close-shown')
  crash()
  connected = true
  await userCloses()
  expect(requests()).toEqual([{ ask: true }, { ask: true }])
  application.beginQuitting()
  expect(requests().at(-1)).toEqual({ ask: false })
  expect(closed).not.toHaveBeenCalled()
  expect(confirm).not.toHaveBeenCalled()
})

test('without a window, its requests have no effect', async () => {
  expect(await desktop.invoke('window:toggleMaximize')).toEqual({ maximized: true })
  application.beginQuitting()
  desktop.message('app:close-response', true)
  expect(await desktop.invoke('window:toggleMaximize')).toEqual({ maximized: false })
  await desktop.invoke('window:setTitleBarOverlay', { color: '#fff', symbolColor: '#000' })
})

test.each([
  ['http://localhost:5173/a?b=localhost', 'http://127.0.0.1:5173/a?b=localhost'],
  ['http://localhost.example/', 'http://localhost.example/'],
  [' ', undefined],
])('development address %s', (given, loaded) => expect(application.resolveDevelopmentUrl(given)).toBe(loaded))
