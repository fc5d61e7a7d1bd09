import { createHash } from 'node:crypto'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../platform/memory'
import { quotePowerShell } from './powershell'
import type { WindowsSystem } from './shortcut-icons'
import { patchWindowsConsoleOutput } from './windows-console'

test('programs that take the output get GBK, whatever writes to it', () => {
  const written: [string, unknown][] = []
  const stream = (name: string) => ({
    write: (data: unknown, ...rest: unknown[]) =>
      written.push([name, data], ...rest.map((item): [string, unknown] => [name, item])) > 0,
  })
  const outputs = { stdout: stream('out'), stderr: stream('err'), console: { ...console } }
  patchWindowsConsoleOutput('linux', outputs)
  outputs.stdout.write('中')
  patchWindowsConsoleOutput('win32', outputs)
  patchWindowsConsoleOutput('win32', outputs)
  const done = () => undefined
  outputs.stdout.write('中', done)
  outputs.stdout.write(Buffer.from([0xe9]), 'latin1')
  outputs.stdout.write(7)
  outputs.console.log('%s 秒', 3)
  outputs.console.groupCollapsed('组')
  outputs.console.error('错\n')
  const gbk = (...bytes: number[]) => Buffer.from(bytes)
  expect(written.filter(([, data]) => data !== undefined)).toEqual([
    ['out', '中'],
    ['out', gbk(0xd6, 0xd0)],
    ['out', done],
    ['out', gbk(0xa8, 0xa6)],
    ['out', 7],
    ['out', gbk(0x33, 0x20, 0xc3, 0xeb, 0x0a)],
    ['out', gbk(0xd7, 0xe9, 0x0a)],
    ['err', gbk(0xb4, 0xed, 0x0a)],
  ])
})

test('a console is left alone, since it shows what Node writes', () => {
  const write = vi.fn((_text: unknown) => true)
  const stream = { write, isTTY: true }
  patchWindowsConsoleOutput('win32', { stdout: stream, stderr: stream, console: { ...console } })
  stream.write('中')
  expect(write).toHaveBeenCalledWith('中')
})

test('by itself, it takes the console of this process', () => {
  const written: unknown[] = []
  const stream = { write: (data: unknown) => written.push(data) > 0 } as never
  vi.spyOn(process, 'stdout', 'get').mockReturnValue(stream)
  vi.spyOn(process, 'stderr', 'get').mockReturnValue(stream)
  vi.stubGlobal('console', { ...console })
  patchWindowsConsoleOutput('win32')
  console.log('中')
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  expect(written).toEqual([Buffer.from([0xd6, 0xd0, 0x0a])])
})

test('a quoted path ends no PowerShell text', () =>
  expect(quotePowerShell("C:\\O'Brien\u2019s \u201eApp\u201b")).toBe(
    "'C:\\O''Brien\u2019\u2019s \u201eApp\u201b\u201b'",
  ))

const PROGRAM = 'C:\\Apps\\Quorix\\quorix.exe'
let folder: string
let records: Record<string, unknown>[]
let ensure: typeof import('./shortcut-icons').ensureWindowsShortcutIcon
beforeEach(async () => {
  folder = mkdtempSync(path.join(tmpdir(), 'quorix-icons-'))
  mkdirSync(path.join(folder, 'app-icons'))
  vi.resetModules()
  records = []
  vi.doMock('./app-log', () => ({ writeAppLog: (record: Record<string, unknown>) => records.push(record) }))
  const { installDesktop } = await import('./desktop')
  installDesktop(new MemoryDesktop({ packaged: true, folders: { userData: folder, resources: folder } }))
  ensure = (await import('./shortcut-icons')).ensureWindowsShortcutIcon
})
afterEach(() => {
  vi.doUnmock('./app-log')
  rmSync(folder, { recursive: true })
})

const shipIcon = (text = 'new icon') => {
  writeFileSync(path.join(folder, 'app-icons/shortcut.ico'), text)
  return createHash('md5').update(text).digest('hex')
}
function windows(shortcuts: [name: string, target: string, icon: string][]) {
  const encode = (text: string) => Buffer.from(text).toString('base64')
  const rows = shortcuts.map(([p, t, i]) => ({ p: encode(p), t: encode(t), i: encode(i) }))
  const run = vi.fn<WindowsSystem['run']>().mockResolvedValueOnce(JSON.stringify(rows.length === 1 ? rows[0] : rows))
  return {
    platform: 'win32',
    executable: PROGRAM,
    env: { APPDATA: 'C:\\Users\\林\\AppData\\Roaming' },
    run: run.mockResolvedValue(''),
  } as const
}

test('shortcuts with an old picture get the current one, the others stay', async () => {
  const md5 = shipIcon()
  const copy = path.join(folder, 'shortcut-icons', `${md5}.ico`)
  const same = path.join(folder, 'same.ico')
  writeFileSync(same, 'new icon')
  const system = windows([
    ['D:\\桌面\\Nimbrel.lnk', PROGRAM.toUpperCase(), ''],
    ['C:\\old.lnk', PROGRAM, `${PROGRAM},0`],
    ['C:\\current.lnk', PROGRAM, `${copy},0`],
    ['C:\\same.lnk', PROGRAM, `"${same}", -1`],
    ['C:\\other.lnk', 'C:\\Other\\quorix.exe', ''],
  ])
  await ensure(system)
  await ensure(system)
  expect(records).toEqual([{ kind: 'shortcut-icon', event: 'updated', matched: 4, changed: 2, md5, icon: copy }])
  expect(readFileSync(copy, 'utf8')).toBe('new icon')
  expect(system.run).toHaveBeenCalledTimes(2)
  expect(system.run.mock.calls[0]?.[0]).toContain(
    "'C:\\Users\\林\\AppData\\Roaming\\Microsoft\\Windows\\Start Menu\\Programs'",
  )
  expect(system.run.mock.calls[1]?.[0]).toContain("@('D:\\桌面\\Nimbrel.lnk', 'C:\\old.lnk')")
})

test.each<[string, ReturnType<typeof windows>, object]>([
  ['none starts this program', windows([['C:\\a.lnk', 'C:\\b.exe', '']]), { event: 'ok', matched: 0 }],
  ['a listing that cannot be read', { ...windows([]), run: vi.fn(async () => 'Oops') }, { event: 'ok', matched: 0 }],
  [
    'a run that takes too long',
    { ...windows([]), run: vi.fn(() => Promise.reject(new Error('timed out'))) },
    { event: 'failed', message: 'timed out' },
  ],
])('%s', async (_name, system, record) => {
  shipIcon()
  await ensure(system)
  expect(records).toMatchObject([record])
})

test('without a shipped icon nothing is touched', async () => {
  const system = windows([])
  await ensure(system)
  expect(records).toMatchObject([{ event: 'skipped', reason: 'bundled icon missing' }])
  expect(system.run).not.toHaveBeenCalled()
  expect(readdirSync(folder)).toEqual(['app-icons'])
})
