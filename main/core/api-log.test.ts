import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { ApiLogEntry } from '../../common/records/core'
import { MemoryDesktop } from '../../platform/memory'
import { emitApiLog } from './api-log'
import { flushAppLogQueue, initAppLog, localDate } from './app-log'
import { installDesktop } from './desktop'

const folder = mkdtempSync(path.join(tmpdir(), 'quorix-api-log-'))
const printed: string[] = []
let desktop: MemoryDesktop

beforeAll(async () => {
  // At midnight another file begins.
  vi.setSystemTime('2027-03-04T12:00')
  vi.spyOn(process, 'cwd').mockReturnValue(folder)
  vi.spyOn(console, 'groupCollapsed').mockImplementation((title) => void printed.push(title))
  vi.spyOn(console, 'log').mockImplementation((text) => void printed.push(text))
  installDesktop(new MemoryDesktop({ folders: { userData: folder } }))
  await initAppLog()
})
beforeEach(() => {
  printed.length = 0
  desktop = new MemoryDesktop({ folders: { userData: folder } })
  installDesktop(desktop)
})
afterAll(() => rmSync(folder, { recursive: true }))

async function record(entry: Partial<ApiLogEntry>) {
  const file = path.join(folder, 'logs', `${localDate()}.log`)
  const read = () => readFileSync(file, { encoding: 'utf8', flag: 'a+' }).split('\n').slice(0, -1)
  const before = read().length
  emitApiLog({ method: 'POST', url: 'https://host/api/x', status: 200, code: 200, ...entry })
  await flushAppLogQueue()
  const [line] = read().slice(before)
  return line && JSON.parse(line)
}

test.each<[string, Partial<ApiLogEntry>, [written: boolean, pushed: boolean]]>([
  ['a read that fails', { method: 'GET', status: undefined, code: undefined }, [false, false]],
  ['a write that works', {}, [true, false]],
  ['a write that is refused', { code: 500 }, [true, true]],
  ['a write without any reply', { status: undefined, code: undefined }, [true, true]],
  ['the autosave', { method: 'PUT', url: 'https://host/api/remix/task/42/edit?x=1', code: 500 }, [false, false]],
  [
    'a path below the autosave',
    { method: 'PUT', url: 'https://host/api/remix/task/42/edit/9', code: 500 },
    [true, true],
  ],
])('%s', async (_name, entry, expected) => {
  const written = (await record(entry)) !== undefined
  expect([written, desktop.payloads('api:log').length > 0]).toEqual(expected)
  expect(printed.length > 0).toBe(expected[1])
})

test('secrets stay out of the file, the console and the pages', async () => {
  const url = 'https://host/api/auth/wx/bind?code=wx-secret&state=s%201&Token=t-secret'
  const login = {
    phone: '138',
    code: '482913',
    nested: [{ Token: 't-secret', password: 'p-secret' }],
    secret: 's-secret',
  }
  const response = { code: 500, data: { uploadUrl: 'https://oss/a.png?Signature=x-secret&e=1' } }
  const line = await record({ url, code: 500, msg: '失败', ms: 12, request: login, response })
  expect(line).toMatchObject({
    path: '/auth/wx/bind?code=wx***&state=s%201&Token=***',
    req: { phone: '138', code: '48***', nested: [{ Token: '***', password: '***' }], secret: '***' },
    res: { code: 500, data: { uploadUrl: 'https://oss/a.png?Signature=***&e=1' } },
  })
  expect(printed[0]).toMatch(
    /^\[.+\] \[API\] POST \/auth\/wx\/bind\?code=wx\*\*\*.* \| HTTP 200 \| code=500 \| msg=失败 \| 12ms$/,
  )
  const everywhere = JSON.stringify([line, printed, desktop.payloads('api:log')])
  expect(everywhere).not.toMatch(/-secret|482913/)
})

const deep = (levels: number): unknown => (levels ? { a: deep(levels - 1) } : 1)
test.each([
  [Array.from({ length: 10 }, (_item, index) => index), [0, 1, 2, '…+7 more']],
  ['长'.repeat(121), `${'长'.repeat(120)}…`],
  [
    { editJson: 'e'.repeat(50_000), frames: [1, 2], images: { a: 1 } },
    {
      editJson: { _omitted: 'editJson', length: 50_000, preview: `${'e'.repeat(120)}…` },
      frames: { _omitted: 'frames', length: 2 },
      images: { _omitted: 'images', length: 7 },
    },
  ],
  [
    Object.fromEntries(Array.from({ length: 30 }, (_item, index) => [`k${index}`, 'v'.repeat(100)])),
    { _truncated: true, length: expect.any(Number), preview: expect.stringMatching(/^.{400}…$/) },
  ],
  [deep(8), { a: { a: { a: { a: { a: { a: { a: '[MaxDepth]' } } } } } } }],
])('payload %# is cut', async (request, kept) => expect((await record({ request })).req).toEqual(kept))
