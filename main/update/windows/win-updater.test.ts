/*
 * Drives the Windows updater through its IPC calls, with a real HTTP site on this machine, real
 * files in a temporary folder and a desktop in memory. Running programs and quitting are mocks, so
 * nothing gets installed. The setup publishes 0.2.0, and a test changes the feed or the stored
 * package before its next call. Downloads go on after a check has answered, so results are awaited
 * with `eventually`.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../../platform/memory'
import { eventually } from '../../../platform/testing/eventually'
import { send } from '../../core/channels'
import { installDesktop } from '../../core/desktop'
import { createWindow } from '../../core/window'
import { registerAppUpdateIpc } from '../app-update-ipc'
import type { Machine } from '../machine'
import { digestOf, openUpdateSite, type UpdateSite } from '../testing/update-site'
import { InstallerClient } from './installer-client'
import { WinUpdater } from './win-updater'

/**
 * These are 12 bytes, the number that the progress test expects.
 */
const INSTALLER = Buffer.from('an installer')
let site: UpdateSite
let desktop: MemoryDesktop
let client: InstallerClient
let updater: WinUpdater
const run = vi.fn(async (_program: string, _args: string[]) => ({ stdout: '', stderr: '' }))
const quit = vi.fn()

beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  run.mockClear()
  quit.mockClear()
  site = await openUpdateSite()
  site.files.set('0.2.0/setup.exe', INSTALLER)
  publish('0.2.0')
  desktop = new MemoryDesktop({ packaged: true })
  // Where the build names its cache.
  Object.assign(desktop.folders, { resources: desktop.folders.userData })
  // The quotes around the name are part of the test: they must be stripped for the package to land
  // in `my-cache`, where `packageFile` looks.
  writeFileSync(
    path.join(desktop.folders.resources, 'app-update.yml'),
    "provider: x\nupdaterCacheDirName: 'my-cache'\n",
  )
  desktop.quit = quit
  installDesktop(desktop)
  // The apostrophe in the path of the executable puts the quoting of the PowerShell script to the
  // test.
  const machine: Machine = {
    platform: 'win32',
    env: { LOCALAPPDATA: desktop.folders.userData },
    home: '',
    executable: "C:\\it's\\Nimbrel.exe",
    feedUrl: site.url,
    run,
    launch: async () => undefined,
    // Pauses end at once, so a failing download uses up its three attempts without real waiting.
    pause: async () => undefined,
  }
  client = new InstallerClient(machine)
  updater = new WinUpdater(machine, client)
  registerAppUpdateIpc(send, updater)
})
afterEach(() => {
  // Stopping comes first, so that closing the site and removing the folder cannot set off messages
  // or rechecks.
  updater.stop()
  vi.useRealTimers()
  vi.restoreAllMocks()
  site.close()
  rmSync(desktop.folders.userData, { recursive: true, maxRetries: 10 })
})

/**
 * With another digest the length still matches, so the digest check is what has to refuse the
 * package.
 */
function publish(version: string, sha512 = digestOf(INSTALLER)): void {
  site.files.set('latest.yml', `version: ${version}\npath: setup.exe\nsha512: ${sha512}\nsize: ${INSTALLER.length}\n`)
}
const check = () => desktop.invoke('app-update:check')
const install = () => desktop.invoke('app-update:install')
const packageFile = () => path.join(desktop.folders.userData, 'my-cache/Nimbrel-setup.exe')
const ready = () => eventually(() => expect(desktop.payloads('app-update:ready')).not.toEqual([]))

test('an installer is fetched by itself, looked at again and run when the application has ended', async () => {
  await createWindow()
  expect(await install()).toEqual({ ok: false, error: '更新包还在下载，请稍候再点「立即更新」', retryable: true })
  expect(await check()).toMatchObject({ data: { updateAvailable: true, ready: false, remoteVersion: '0.2.0' } })
  await ready()
  // Once a package is ready, this answer comes from the updater's own state and not from the feed.
  expect(await check()).toMatchObject({ data: { ready: true, mode: 'nsis', content: ['修复若干BUG'] } })
  expect(readFileSync(packageFile())).toEqual(INSTALLER)
  expect(desktop.payloads('app-update:progress').at(-1)).toEqual({ percent: 100, transferred: 12, total: 12 })

  expect(await install()).toEqual({ ok: true, mode: 'nsis', quitting: true })
  expect(quit).toHaveBeenCalledOnce()
  const [program, args = []] = run.mock.lastCall ?? []
  // PowerShell takes an encoded command as base64 of UTF-16LE, so it is decoded the same way.
  const script = Buffer.from(args.at(-1) ?? '', 'base64').toString('utf16le')
  expect(program).toBe('powershell.exe')
  // A text within the text that starts the next PowerShell.
  expect(script).toContain(`-FilePath ''${packageFile()}'' -ArgumentList ''/S'' -Wait`)
  // The path is quoted twice. The first round turns the apostrophe into two and the second makes
  // them four, while the enclosing quotes become double.
  expect(script).toContain("Start-Process -FilePath ''C:\\it''''s\\Nimbrel.exe''")
})

test('a package that was changed since is never run, and fetched anew', async () => {
  await createWindow()
  await check()
  await ready()
  // This text has 12 bytes like the installer, so the length check passes and the digest must
  // catch the change.
  writeFileSync(packageFile(), 'evil program')
  const error = '更新包 sha512 校验失败'
  expect(await install()).toEqual({ ok: false, error, retryable: true })
  // The cache is cleared before the install call answers, so the file is already gone here.
  expect([run.mock.calls, quit.mock.calls, existsSync(packageFile())]).toEqual([[], [], false])
  expect(desktop.payloads('app-update:error')).toEqual([{ message: error, retryable: true }])
  // The recheck planned one second after the failed install brings the package back.
  await eventually(() => expect(existsSync(packageFile())).toBe(true))
})

// The rows fail at different points: after the bytes have arrived, before any download starts, and
// at the request for the package.
test.each([
  ['a wrong digest', () => publish('0.2.0', digestOf(Buffer.from('other'))), '下载更新包失败：更新包 sha512 校验失败'],
  ['no digest', () => publish('0.2.0', ''), 'latest.yml 没有带校验值的安装包'],
  ['no package', () => site.files.delete('0.2.0/setup.exe'), '下载更新包失败：下载失败 HTTP 404'],
])('%s: nothing becomes ready, and the user is told', async (_name, spoil, message) => {
  await createWindow()
  spoil()
  await check()
  await eventually(() =>
    expect(desktop.payloads('app-update:error')).toContainEqual(expect.objectContaining({ message })),
  )
  expect([desktop.payloads('app-update:ready'), existsSync(packageFile())]).toEqual([[], false])
})

test('the running version is not offered; an older one takes a bad one back', async () => {
  await createWindow()
  publish('0.1.0')
  expect(await check()).toMatchObject({ data: { updateAvailable: false, ready: false, remoteVersion: '0.1.0' } })
  // A version that differs from the running one counts as available, even with a lower number.
  site.files.set('0.0.9/setup.exe', INSTALLER)
  publish('0.0.9')
  expect(await check()).toMatchObject({ data: { updateAvailable: true, remoteVersion: '0.0.9' } })
  await ready()
})

test('passing failures are tried again, later each time; others wait for the next poll', async () => {
  await createWindow()
  // The window is opened before the clock is replaced, so poll timers started with it stay on the
  // real clock and do not add to the counted calls.
  vi.useFakeTimers()
  // The replaced check rejects without emitting `failed`, so the delay grows through the events
  // sent in the loop and nothing else.
  const asked = vi.spyOn(client, 'check').mockRejectedValue(new Error('offline'))
  const delays: number[] = []
  for (let failure = 0; failure < 7; failure++) {
    client.emit('failed', new Error('connect ETIMEDOUT'))
    const before = asked.mock.calls.length
    const since = Date.now()
    while (asked.mock.calls.length === before) await vi.advanceTimersByTimeAsync(1000)
    delays.push((Date.now() - since) / 1000)
  }
  // The delay doubles from 3 seconds; after 48 it would be 96, which the limit cuts to 60.
  expect(delays).toEqual([3, 6, 12, 24, 48, 60, 60])

  asked.mockClear()
  // The second text names a digest too, but the words about a signature outweigh it, so neither a
  // retry nor a clearing follows.
  for (const text of ['EACCES: permission denied', 'sha512: code signature did not pass validation'])
    client.emit('failed', new Error(text))
  // One minute is the longest recheck delay, so a planned recheck would have shown by now.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(asked).not.toHaveBeenCalled()
  expect(desktop.payloads('app-update:error').map((error) => (error as { retryable: boolean }).retryable)).toEqual([
    ...Array(7).fill(true),
    false,
    false,
  ])
})

test('a damaged download takes the whole cache with it; a retry too', async () => {
  await createWindow()
  const cache = path.dirname(packageFile())
  for (const clear of [
    async () => void client.emit('failed', new Error('sha512 checksum mismatch')),
    () => desktop.invoke('app-update:retry'),
  ]) {
    mkdirSync(cache, { recursive: true })
    // A file that the updater does not know shows that the folder is removed as a whole.
    writeFileSync(path.join(cache, 'old'), '')
    await clear()
    await eventually(() => expect(existsSync(path.join(cache, 'old'))).toBe(false))
  }
  await ready()
})

test('polls begin two seconds after the first page and come once a minute', async () => {
  // The clock is replaced before the window opens, so that the poll timers run on it.
  vi.useFakeTimers()
  const asked = vi.spyOn(client, 'check').mockResolvedValue({ version: '0.1.0', isAvailable: false })
  await createWindow()
  const counts: number[] = []
  // The steps add up to 1999, 2000, 59,999, 60,000 and 120,000 ms, just before and at the moments
  // when polls are due.
  for (const ms of [1999, 1, 57_999, 1, 60_000]) {
    await vi.advanceTimersByTimeAsync(ms)
    counts.push(asked.mock.calls.length)
  }
  expect(counts).toEqual([0, 1, 1, 2, 3])
})
