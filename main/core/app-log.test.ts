import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryDesktop } from '../../platform/memory'

let folder: string
let desktop: MemoryDesktop
let log: typeof import('./app-log')
const logs = () => path.join(folder, 'logs')
const lines = () =>
  readFileSync(path.join(logs(), `${log.localDate()}.log`), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line))

beforeEach(async () => {
  // At midnight another file begins.
  vi.setSystemTime('2027-03-04T12:00')
  folder = mkdtempSync(path.join(tmpdir(), 'quorix-log-'))
  vi.spyOn(process, 'cwd').mockReturnValue(folder)
  vi.resetModules()
  desktop = new MemoryDesktop({ folders: { userData: folder } })
  const { installDesktop } = await import('./desktop')
  installDesktop(desktop)
  log = await import('./app-log')
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

test('what is written before the folder stands waits, the newest 200 lines of it', async () => {
  const cyclic: Record<string, unknown> = {}
  cyclic.self = cyclic
  for (let n = 1; n <= 200; n++) log.writeAppLog({ kind: 'early', n, absent: undefined })
  log.writeAppLog(cyclic)
  await log.initAppLog()
  const written = lines()
  expect(written).toHaveLength(200)
  expect(written[0]).toEqual({
    ts: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\.\d{3}$/),
    kind: 'early',
    n: 2,
  })
  expect(written[199]).toMatchObject({ kind: 'error', message: 'log serialize failed' })
})

test('three days are kept, other files are left alone', async () => {
  mkdirSync(logs())
  const day = (ago: number) => `${log.localDate(new Date(Date.now() - ago * 24 * 3600_000))}.log`
  const kept = [day(0), day(1), day(2), 'notes.log', `${day(9)}.log`]
  for (const name of [...kept, day(4), day(5)]) writeFileSync(path.join(logs(), name), '')
  await log.initAppLog()
  expect(readdirSync(logs()).sort()).toEqual(kept.sort())
})

test.each([
  [
    { '01': 20, '02': 10, '03': 5 },
    150,
    ['===== 2025-03-01.log =====', '===== 2025-03-02.log =====', '===== 2025-03-03.log ====='],
  ],
  [{ '01': 200, '02': 10, '03': 5 }, 150, ['===== 2025-03-02.log =====', '===== 2025-03-03.log =====']],
  [{ '01': 40 }, 30, ['===== truncated 2025-03-01.log (tail) =====']],
])('files %o merged into %i bytes', async (sizes, limit, headers) => {
  const { mergeAppLogsToTempFile } = await import('./merge-app-logs')
  mkdirSync(logs())
  for (const [date, size] of Object.entries(sizes))
    writeFileSync(path.join(logs(), `2025-03-${date}.log`), 'x'.repeat(size))
  const merged = await mergeAppLogsToTempFile(limit)
  const text = readFileSync(merged ?? '', 'utf8')
  rmSync(path.dirname(merged ?? ''), { recursive: true })
  expect(text.match(/=====.*=====/g)).toEqual(headers)
  expect(text.endsWith('x'.repeat(5))).toBe(true)
})

test('pages report their errors and open the folder', async () => {
  const { registerAppLogIpc } = await import('./app-log-ipc')
  registerAppLogIpc()
  expect(await desktop.invoke('app-log:openDir')).toEqual({ ok: true })
  expect(desktop.opened).toEqual([logs()])
  desktop.message('app-log:renderer-error', { message: 42, line: '7' })
  desktop.message('app-log:renderer-error', { message: 'm'.repeat(600), stack: 's'.repeat(3000), line: 7, col: 1 })
  desktop.message('app-log:renderer-error')
  await log.flushAppLogQueue()
  const ts = expect.any(String)
  const empty = { ts, kind: 'renderer-error', message: 'renderer error' }
  const cut = { message: 'm'.repeat(500), stack: 's'.repeat(2000), line: 7, col: 1 }
  expect(lines()).toEqual([empty, { ...empty, ...cut }, empty])
  desktop.openPath = () => Promise.reject(new Error('没有文件管理器'))
  expect(await desktop.invoke('app-log:openDir')).toEqual({ ok: false, error: '没有文件管理器' })
})

test('an FFmpeg run leaves its end only when it had issues', async () => {
  const { beginFfmpegLog } = await import('./ffmpeg-log')
  await log.initAppLog()
  const run = { cmd: 'ffmpeg', executable: '/x/ffmpeg' } as const
  beginFfmpegLog({ ...run, args: ['-i', 'f'.repeat(5000)] }).finish({ code: 0 })
  const many = Array.from({ length: 3000 }, () => '-an')
  beginFfmpegLog({ ...run, args: many }).finish({ code: null, error: 'ENOENT', hasIssues: true })
  await log.flushAppLogQueue()
  const [quiet, started, ended] = lines()
  expect(quiet.args).toEqual(['-i', `${'f'.repeat(200)}…(5000 chars)`])
  expect([started.args.length, started.args.at(-1)]).toEqual([668, '…+2333 more'])
  expect(ended).toMatchObject({ event: 'exit', code: null, error: 'ENOENT', ms: expect.any(Number) })
  expect(lines()).toHaveLength(3)
})
