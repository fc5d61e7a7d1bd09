/*
 * Drives the macOS updater through its desktop channels: a test publishes a feed and a package on
 * a local site, checks and installs as the page would, then reads the installed bundle, the
 * recorded starts and the messages sent. Each test gets a new site, machine, desktop and updater,
 * kept in variables that the helpers share. Publishing has to come before the check, because the
 * updater holds on to an update once found. The swap runs in a script of its own, so its results
 * are awaited with eventually.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import type { ServerResponse } from 'node:http'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { UpdateErrorPayload, UpdateInstallResult } from '../../../common/records/core'
import { MemoryDesktop } from '../../../platform/memory'
import { eventually } from '../../../platform/testing/eventually'
import { fakeProgram } from '../../../platform/testing/fake-program'
import { send } from '../../core/channels'
import { installDesktop } from '../../core/desktop'
import { beginQuitting, createWindow } from '../../core/window'
import { registerAppUpdateIpc } from '../app-update-ipc'
import { type BundleFacts, type MacMachine, openMacMachine } from '../testing/mac-machine'
import { digestOf, openUpdateSite, type UpdateSite } from '../testing/update-site'
import { MacUpdater } from './mac-updater'

let site: UpdateSite
let mac: MacMachine
let desktop: MemoryDesktop
let updater: MacUpdater | undefined
beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  site = await openUpdateSite()
  await open()
})
afterEach(() => {
  updater?.stop()
  mac.remove()
  site.close()
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

async function open(shell?: string): Promise<void> {
  // Undefined on the very first call. Later this is either the machine that afterEach has already
  // removed, so removing has to work twice, or the one from beforeEach, when a test asks for a
  // certain shell.
  mac?.remove()
  mac = openMacMachine(site.url, shell)
  await startApplication()
}

/** The application begins anew, with what it has kept. */
async function startApplication(): Promise<void> {
  updater?.stop()
  // A new updater knows of no update, just as after a real restart, so a check reads the feed
  // again.
  updater = new MacUpdater(mac.machine)
  // The user data folder lies in the machine's home, so the last-install file written by the swap
  // script is still there after a restart.
  desktop = new MemoryDesktop({ packaged: true, folders: { userData: mac.home } })
  installDesktop(desktop)
  registerAppUpdateIpc(send, updater)
  desktop.onQuitting(beginQuitting)
  // Ends the process that plays the running application. Tests read its signalCode, which stays
  // null until then.
  desktop.onAllWindowsClosed(() => mac.running.kill())
  await createWindow()
}

/** Puts a version on the site; the feed tells of it what `feed` says. */
function publish(
  facts: BundleFacts,
  feed: { version?: string; sha512?: string; size?: number; dmg?: boolean } = {},
): void {
  // The facts are what the package really holds, the feed only what is claimed of it. With facts
  // of 0.0.9 and no feed given, the feed says 0.2.0, and the mismatch shows only once the bundle
  // is unpacked.
  const zip = mac.pack(facts)
  const { version = '0.2.0', sha512 = digestOf(zip), size = zip.length, dmg } = feed
  site.files.set(`${version}/mac.zip`, zip)
  // The image can always be fetched, but the updater learns of it only when the feed lists it.
  site.files.set(`${version}/mac.dmg`, 'a disk image')
  const image = dmg ? '  - url: mac.dmg\n' : ''
  site.files.set(
    'latest-mac.yml',
    `version: ${version}\nfiles:\n  - url: mac.zip\n    sha512: ${sha512}\n    size: ${size}\n${image}`,
  )
}

const check = () => desktop.invoke('app-update:check')
const install = (options?: object) => desktop.invoke('app-update:install', options) as Promise<UpdateInstallResult>
/**
 * Finds both the folder for unpacking, .quorix-update-…, and the backup, whose name goes on after
 * .app with .quorix-old- and a process number.
 */
const leftovers = () => readdirSync(mac.applications).filter((name) => !name.endsWith('.app'))

test.each(['/bin/bash', '/bin/dash'])(
  '%s: the new version takes the place of the old one, after the page has saved',
  async (shell) => {
    await open(shell)
    publish({ version: '0.2.0' })
    expect(await check()).toMatchObject({ ok: true, data: { ready: true, remoteVersion: '0.2.0', mode: 'zip' } })
    expect(await install()).toEqual({ ok: true, mode: 'zip', quitting: true })
    await eventually(() => expect(desktop.payloads('app:close-request')).toEqual([{ ask: false }]))
    desktop.message('app:close-shown')
    // The installation has been answered and the page has been asked, yet nothing may change
    // before the page says that it has saved.
    expect([mac.running.signalCode, mac.installedVersion()]).toEqual([null, '0.1.0'])

    desktop.message('app:close-response', true)
    // The folder for unpacking exists since the installation was answered, so an empty list means
    // that the script has come to its cleaning up.
    await eventually(() => expect(leftovers()).toEqual([]))
    // The second argument of expect is the message for a failure, so the logs of the script are
    // shown when the starts are wrong.
    await eventually(() => expect(mac.starts(), mac.swapLogs()).toEqual(['0.1.0', '0.2.0', 'ended']))
    expect(mac.installedVersion()).toBe('0.2.0')
    expect(desktop.payloads('app-update:progress').at(-1)).toMatchObject({ percent: 100 })
    // What remains is swap.sh and one swap log. The script deletes mac-0.2.0.zip as its last step
    // but one, after the leftovers have gone, hence another wait.
    await eventually(() =>
      expect(
        readdirSync(path.join(mac.home, 'Library/Caches/Quorix-mac-updater'))
          .map((name) => name.slice(0, 4))
          .sort(),
      ).toEqual(['swap', 'swap']),
    )
  },
)

/** Installs, saves and ends the application. */
async function installAndLeave(): Promise<void> {
  await check()
  expect(await install()).toMatchObject({ ok: true })
  // The quit is planned 300 ms after the answer, so a response sent at once would come before
  // there is a request.
  await eventually(() => expect(desktop.payloads('app:close-request')).toHaveLength(1))
  desktop.message('app:close-response', true)
}

/** What the next process says of the installation; once, however often it is asked. */
async function toldNextTime(): Promise<string[]> {
  await startApplication()
  await check()
  // takeFailedInstall deletes the file along with reading a failure from it, so this second check
  // must add no message.
  await check()
  return desktop.payloads('app-update:error').map((error) => (error as UpdateErrorPayload).message)
}

test.each(['/bin/bash', '/bin/dash'])(
  '%s: a version that does not start gives way to the old one, which says so',
  async (shell) => {
    await open(shell)
    publish({ version: '0.2.0', isBroken: true })
    await installAndLeave()
    // The old version, the new one that fails, then the old one again, put back by the script. The
    // script has written "start" as the outcome, which becomes the sentence expected below.
    await eventually(() => expect(mac.starts(), mac.swapLogs()).toEqual(['0.1.0', '0.2.0', '0.1.0', 'ended']))
    expect([mac.installedVersion(), leftovers()]).toEqual(['0.1.0', []])
    expect(await toldNextTime()).toEqual(['新版本无法启动，已恢复原来的版本'])
  },
)

test('a bundle that cannot be moved leaves the old one in its place, which says so', async () => {
  publish({ version: '0.2.0' })
  // Fails only the second of the script's moves. The first takes the old bundle to its backup, and
  // the third brings it back from a path with quorix-old in it; neither has quorix-update in its
  // first argument.
  const mv = fakeProgram('mv', 'case "$1" in *quorix-update*) exit 1 ;; esac\nexec /bin/mv "$@"')
  try {
    await installAndLeave()
    await eventually(() => expect(mac.starts(), mac.swapLogs()).toEqual(['0.1.0', '0.1.0', 'ended']))
  } finally {
    mv.remove()
  }
  expect([mac.installedVersion(), leftovers()]).toEqual(['0.1.0', []])
  expect(await toldNextTime()).toEqual(['更新没有完成：无法替换应用，请检查权限后重试'])
})

test('an application that has gone between two questions is no longer waited for', async () => {
  publish({ version: '0.2.0' })
  const asked = path.join(mac.home, 'asked')
  // The script asks with -o state= -p and the process number, which is therefore the fourth
  // argument. The first answer is Z, which ends the waiting loop. The next question hangs until
  // the process has gone and then gets an empty state, which is no Z; only the second kill -0 in
  // is_running tells that nothing runs, and without it the script would report a timeout.
  const ps = fakeProgram(
    'ps',
    `if [ "$1" = -o ]; then
      mkdir '${asked}' 2>/dev/null && { echo Z; exit; }
      while kill -0 "$4" 2>/dev/null; do sleep 0.02; done
    fi
    exec /bin/ps "$@"`,
  )
  try {
    await installAndLeave()
    await eventually(() => expect(mac.starts(), mac.swapLogs()).toEqual(['0.1.0', '0.2.0', 'ended']))
  } finally {
    ps.remove()
  }
})

test('an application that does not end stays as it is', async () => {
  publish({ version: '0.2.0' })
  desktop.quit = () => undefined
  // Set before the installation launches the script, which as written waits 900 times 0.2 seconds,
  // three minutes, for the application to end.
  mac.isImpatient = true
  await check()
  await install()
  await eventually(() => expect(existsSync(path.join(mac.home, 'last-install'))).toBe(true))
  await eventually(() => expect(leftovers()).toEqual([]))
  expect([mac.running.signalCode, mac.installedVersion()]).toEqual([null, '0.1.0'])
  expect(await toldNextTime()).toEqual(['更新没有完成：应用没有及时退出，请重试'])
})

const cut = (bytes: Buffer) => (response: ServerResponse) => {
  response.writeHead(200, { 'content-length': bytes.length })
  // The header promises the whole length, but the connection is broken after 100 bytes, and only
  // once these have been written.
  response.write(bytes.subarray(0, 100), () => response.destroy())
}

// Each row brings about one fault that is found before the swap script starts: four in the
// download, two in the unpacked bundle.
test.each<[string, () => void, string]>([
  [
    'a wrong digest',
    () => publish({ version: '0.2.0' }, { sha512: digestOf(Buffer.from('other')) }),
    '下载更新包失败：更新包 sha512 校验失败',
  ],
  ['a wrong length', () => publish({ version: '0.2.0' }, { size: 7 }), '下载更新包失败：更新包大小校验失败'],
  [
    'a way over plain HTTP',
    () => {
      publish({ version: '0.2.0' })
      // The feed stays correct; only the package's address now leads to plain HTTP.
      site.files.set('0.2.0/mac.zip', (response) =>
        response.writeHead(302, { location: 'http://packages.invalid/mac.zip' }).end(),
      )
    },
    '下载更新包失败：更新地址没有加密，已停止下载',
  ],
  [
    'a line that breaks',
    () => {
      publish({ version: '0.2.0' })
      site.files.set('0.2.0/mac.zip', cut(mac.pack({ version: '0.2.0' })))
    },
    '下载更新包失败：网络波动，请稍后再试',
  ],
  ['an older version in the package', () => publish({ version: '0.0.9' }), '更新包版本不匹配：0.0.9 != 0.2.0'],
  [
    'another application',
    () => publish({ version: '0.2.0', id: 'com.other' }),
    '更新包 bundle id 不匹配：com.other != com.nimbrel',
  ],
])('%s: the old version stays, and the user is told', async (_name, prepare, reason) => {
  prepare()
  await check()
  const answer = await install()
  expect(answer).toMatchObject({
    ok: false,
    error: expect.stringContaining(reason),
    retryable: true,
    fallbackAvailable: false,
  })
  // The page is told exactly once, in the same words as the answer.
  expect(desktop.payloads('app-update:error')).toEqual([{ message: !answer.ok && answer.error, retryable: true }])
  expect([mac.installedVersion(), mac.running.signalCode, leftovers()]).toEqual(['0.1.0', null, []])
  // Only partial downloads must be gone. In the last two rows the package itself passed its checks
  // and may stay for another try.
  expect(
    readdirSync(path.join(mac.home, 'Library/Caches/Quorix-mac-updater')).filter((name) => name.endsWith('.part')),
  ).toEqual([])
  // Nothing is under way any more.
  publish({ version: '0.3.0' }, { version: '0.3.0' })
  // Were the installation still marked as running, retry would reject. The version 0.3.0 shows
  // that the earlier find was forgotten too.
  expect(await desktop.invoke('app-update:retry')).toMatchObject({ data: { remoteVersion: '0.3.0' } })
})

const mountDisk = (folder: string) => spawnSync('mount', ['-t', 'tmpfs', '-o', 'size=4k', 'tmpfs', folder]).status === 0

test('a full disk is named as the reason', async ({ skip }) => {
  const disk = path.join(mac.home, 'Library/Caches/Quorix-mac-updater')
  mkdirSync(disk, { recursive: true })
  if (!mountDisk(disk)) return skip('only an administrator may mount a small disk')
  try {
    publish({ version: '0.2.0' })
    // These bytes match neither the length nor the digest in the feed, but 100,000 of them don't
    // fit on a disk of 4 KB, and that is the reason to be named.
    site.files.set('0.2.0/mac.zip', Buffer.alloc(100_000))
    await check()
    expect(await install()).toMatchObject({ ok: false, error: '下载更新包失败：磁盘空间不足，请清理磁盘后重试' })
    expect([mac.installedVersion(), readdirSync(disk)]).toEqual(['0.1.0', []])
  } finally {
    // Has to happen before afterEach removes the machine, since a folder can't be deleted while a
    // disk is mounted on it.
    execFileSync('umount', [disk])
  }
})

test('a verified package is not fetched twice; one that was changed is', async () => {
  publish({ version: '0.2.0' })
  // No bundle at this place can be replaced, so each installation fails after its download and
  // leaves the package in the cache.
  mac.machine.executable = '/tmp/Nimbrel.app/Contents/MacOS/Nimbrel'
  await check()
  const refused = { ok: false, error: '当前应用不在可写的 .app 目录（可能从 DMG 运行），请改用安装包' }
  const fetched = () => site.asked.filter((place) => place === '0.2.0/mac.zip').length
  // The elements are awaited from left to right, so the count is taken after both installations.
  expect([await install(), await install(), fetched()]).toMatchObject([refused, refused, 1])
  execFileSync('truncate', ['-s', '9', path.join(mac.home, 'Library/Caches/Quorix-mac-updater/mac-0.2.0.zip')])
  expect([await install(), fetched()]).toMatchObject([refused, 2])
})

test('the disk image is fetched anew when nothing proves what lies there', async () => {
  publish({ version: '0.2.0' }, { dmg: true })
  await check()
  const image = path.join(mac.home, 'Nimbrel-0.2.0.dmg')
  // An empty file already has the right name. The feed gives no digest for the image, so the file
  // can't be taken for a finished download.
  execFileSync('touch', [image])
  expect(await install({ fallback: true })).toEqual({ ok: true, mode: 'dmg', quitting: true })
  expect([desktop.opened, site.asked.at(-1)]).toEqual([[image], '0.2.0/mac.dmg'])
  // After a success the updater stays busy until the process ends, so a second installation is
  // refused.
  expect(await install()).toEqual({ ok: false, error: '正在下载/安装更新，请稍候', retryable: true })
})

test('the release notes come from the backend, without blank lines', async () => {
  vi.stubEnv('QUORIX_SERVER_URL', site.url)
  site.files.set('api/app/version', JSON.stringify({ code: 200, data: { content: [' 更快 ', '', '更稳'] } }))
  publish({ version: '0.2.0' })
  expect(await check()).toMatchObject({ data: { content: ['更快', '更稳'] } })
})

test('without a newer version there is nothing to install, and nobody is told', async () => {
  publish({ version: '0.0.9' }, { version: '0.0.9' })
  // The remote version repeats the local 0.1.0, not the 0.0.9 of the feed.
  expect(await check()).toMatchObject({ ok: true, data: { updateAvailable: false, remoteVersion: '0.1.0' } })
  expect(await install()).toEqual({ ok: false, error: '更新尚未就绪，请先检查更新', retryable: true })
  // The end of an earlier update may still be on its way.
  expect(desktop.sent.filter(({ event }) => event !== 'app:close-request')).toEqual([])
})

test('checks at the same time read the feed once; a feed without a package fails them all', async () => {
  // A zip without a digest doesn't count, and there is no disk image, so nothing is left to
  // install.
  site.files.set('latest-mac.yml', 'version: 0.2.0\nfiles:\n  - url: mac.zip\n')
  const failed = { ok: false, error: 'latest-mac.yml 没有可用的 zip/dmg' }
  expect(await Promise.all([check(), check()])).toEqual([failed, failed])
  expect(site.asked).toEqual(['latest-mac.yml'])
  site.close()
  // The failed check is not kept: this one asks again and meets the closed site.
  expect(await check()).toEqual({ ok: false, error: '检查更新失败：网络波动，请稍后再试' })
})
