import { rmSync } from 'node:fs'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../platform/memory'
import { send } from '../core/channels'
import { installDesktop } from '../core/desktop'
import { createWindow } from '../core/window'
import { platformUpdater, registerAppUpdateIpc } from './app-update-ipc'
import { noUpdateResult, type PlatformUpdater } from './platform-updater'

let desktop: MemoryDesktop
const start = (updater?: PlatformUpdater, packaged = false) => {
  desktop = new MemoryDesktop({ packaged })
  installDesktop(desktop)
  registerAppUpdateIpc(send, updater)
  return createWindow()
}
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue())
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(desktop.folders.userData, { recursive: true, maxRetries: 10 })
})

const unsupported = { ok: false, error: '当前平台不支持自动更新' }
const development = { ok: false, error: '开发模式不会安装更新' }
const nothingNew = (mode: 'zip' | 'nsis') => ({ ok: true, data: noUpdateResult('0.1.0', mode) })

test.each([
  ['linux', false, unsupported, unsupported],
  ['linux', true, unsupported, unsupported],
  ['win32', false, nothingNew('nsis'), development],
  ['darwin', false, nothingNew('zip'), development],
] as const)('%s, packaged %s', async (platform, packaged, check, install) => {
  await start(platformUpdater(platform), packaged)
  expect(await desktop.invoke('app-update:getLocalVersion')).toBe('0.1.0')
  expect(await desktop.invoke('app-update:check')).toEqual(check)
  expect(await desktop.invoke('app-update:retry')).toEqual(check)
  expect(await desktop.invoke('app-update:install', { fallback: true })).toEqual(install)
  expect(desktop.sent).toEqual([])
})

const updater = {
  register: vi.fn(),
  check: vi.fn(async () => noUpdateResult('0.1.0', 'zip')),
  retry: vi.fn(),
  install: vi.fn<PlatformUpdater['install']>(async () => ({ ok: true, mode: 'zip', quitting: true })),
  startPolling: vi.fn(),
  stop: vi.fn(),
} satisfies PlatformUpdater

test('a packaged application polls from its first page on, until it quits', async () => {
  await start(updater)
  expect(updater.startPolling).not.toHaveBeenCalled()
  rmSync(desktop.folders.userData, { recursive: true, maxRetries: 10 })
  await start(updater, true)
  expect(updater.startPolling).toHaveBeenCalledOnce()
  expect(updater.stop).not.toHaveBeenCalled()
  desktop.quit()
  expect(updater.stop).toHaveBeenCalledOnce()
})

test('only a plain yes asks for the disk image; a failed check is told to the page', async () => {
  await start(updater)
  for (const options of [undefined, { fallback: 'yes' }, { fallback: 1 }, { fallback: true }])
    await desktop.invoke('app-update:install', options)
  expect(updater.install.mock.calls.map(([{ fallback }]) => fallback)).toEqual([false, false, false, true])
  updater.check.mockRejectedValueOnce(new TypeError('fetch failed'))
  const message = '网络波动，请稍后再试'
  expect(await desktop.invoke('app-update:check')).toEqual({ ok: false, error: message })
  expect(desktop.payloads('app-update:error')).toEqual([{ message, retryable: true }])
})
