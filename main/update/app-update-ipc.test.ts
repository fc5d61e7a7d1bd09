import { rmSync } from 'node:fs'
import { afterEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../platform/memory'
import { installDesktop } from '../core/desktop'
import { registerAppUpdateIpc } from './app-update-ipc'

const system = Object.getOwnPropertyDescriptor(process, 'platform') as PropertyDescriptor
afterEach(() => {
  Object.defineProperty(process, 'platform', system)
  vi.unstubAllEnvs()
})

const unsupported = { ok: false, error: '当前平台不支持自动更新' }
const nothingNew = (mode: string) => ({
  ok: true,
  data: {
    updateAvailable: false,
    ready: false,
    localVersion: '0.1.0',
    remoteVersion: '0.1.0',
    content: [],
    mode,
    canAutoInstall: true,
  },
})
test.each([
  ['linux', unsupported, unsupported],
  ['win32', nothingNew('nsis'), { ok: false, error: '开发模式不会安装更新' }],
  ['darwin', nothingNew('zip'), { ok: false, error: '开发模式不会安装更新' }],
])('a run from the sources on %s', async (platform, check, install) => {
  Object.defineProperty(process, 'platform', { ...system, value: platform })
  const desktop = new MemoryDesktop()
  installDesktop(desktop)
  registerAppUpdateIpc()
  expect(await desktop.invoke('app-update:getLocalVersion')).toBe('0.1.0')
  expect(await desktop.invoke('app-update:check')).toEqual(check)
  expect(await desktop.invoke('app-update:retry')).toEqual(check)
  expect(await desktop.invoke('app-update:install', { fallback: true })).toEqual(install)
  expect(desktop.sent).toEqual([])
  rmSync(desktop.folders.userData, { recursive: true })
})
