import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { ForcedAnswer } from '../../backend/base/faults'
import { type Backend, startBackend } from '../../backend/server'
import type { ImageBytes } from '../../common/records/core'
import { MemoryDesktop } from '../../platform/memory'
import { flushAppLogQueue, getAppLogDir, initAppLog, localDate, writeAppLog } from './app-log'
import { registerAuthIpc } from './auth-ipc'
import { installDesktop } from './desktop'
import { registerFeedbackIpc } from './feedback'
import { checkTexts } from './moderation'

const PHONE = '13800000001'
const MIB = 1024 * 1024
const folder = mkdtempSync(path.join(tmpdir(), 'quorix-feedback-'))
const desktop = new MemoryDesktop({ folders: { userData: folder } })
let backend: Backend

beforeAll(async () => {
  vi.spyOn(process, 'cwd').mockReturnValue(folder)
  for (const method of ['groupCollapsed', 'log'] as const) vi.spyOn(console, method).mockReturnValue()
  vi.stubEnv('TMPDIR', folder)
  backend = await startBackend({ folder: path.join(folder, 'backend') })
  vi.stubEnv('QUORIX_SERVER_URL', backend.url)
  installDesktop(desktop)
  registerAuthIpc()
  registerFeedbackIpc()
  await desktop.invoke('auth:sendSms', { scene: 'login', phone: PHONE })
  await desktop.invoke('auth:login', { phone: PHONE, code: backend.smsCode(PHONE) })
  await initAppLog()
})
beforeEach(() => flushAppLogQueue())
afterAll(async () => {
  await backend.stop()
  rmSync(folder, { recursive: true })
})

const submit = (content: string, images: unknown = []) => desktop.invoke('feedback:submit', { content, images })
const image = (fields: Partial<ImageBytes> = {}): ImageBytes => ({
  name: 'a.png',
  mime: 'image/png',
  bytes: new Uint8Array([1, 2, 3]),
  ...fields,
})
const leftovers = () => readdirSync(folder).filter((name) => name.startsWith('lumivast-feedback'))
async function lastReport() {
  await flushAppLogQueue()
  const lines = readFileSync(path.join(getAppLogDir(), `${localDate()}.log`), 'utf8')
    .trim()
    .split('\n')
  return JSON.parse(lines.at(-1) ?? '')
}

test('a report carries the log and the pictures', async () => {
  writeAppLog({ kind: 'error', message: '导出失败' })
  const bytes = new Uint8Array(MIB).fill(7)
  const images = [image({ bytes }), image({ name: 'B.JPEG', mime: '' }), image({ mime: 'image/x-ms-bmp' })]
  expect(await submit(`  ${'字'.repeat(2000)} `, images)).toEqual({ ok: true, data: { id: expect.any(Number) } })
  const { prefix, ...report } = await lastReport()
  expect(report).toMatchObject({ kind: 'feedback', event: 'submitted', hasLog: true, imageCount: 3 })
  const stored = (name: string) => fetch(`${backend.url}/${prefix}${name}`)
  expect(await (await stored('app.log')).text()).toContain('导出失败')
  expect((await (await stored('1.png')).arrayBuffer()).byteLength).toBe(MIB)
  expect([(await stored('2.jpg')).status, (await stored('3.bmp')).status]).toEqual([200, 200])
  expect(leftovers()).toEqual([])
})

test.each<[string, string, unknown, string]>([
  ['nothing written', '  ', [], '请填写问题描述'],
  ['too long', '字'.repeat(2001), [], '问题描述不能超过2000字'],
  [
    'refused text before too many pictures',
    '违规测试',
    Array(7).fill(image()),
    '内容包含违规信息（色情/暴力/涉政等），请修改后重试',
  ],
  ['too many pictures', '好', Array(7).fill(image()), '最多上传6张图片'],
  ['an empty picture', '好', [image({ bytes: undefined })], '图片内容为空'],
  ['a large picture', '好', [image({ bytes: new Uint8Array(8 * MIB + 1) })], '单张图片不能超过8MB'],
  ['another type', '好', [image({ name: 'a.heic', mime: 'image/heic' })], '不支持的图片格式'],
])('%s', async (_name, content, images, error) => expect(await submit(content, images)).toEqual({ ok: false, error }))

const credential = '/api/feedback/upload/credential'
test.each<[string, string | RegExp, ForcedAnswer, string]>([
  ['no place for the log', credential, { change: (data) => ({ ...data, log: null }) }, '上传凭证无效'],
  ['too few places', credential, { change: (data) => ({ ...data, images: [] }) }, '图片上传凭证数量不匹配'],
  ['a place without address', credential, { change: (data) => ({ ...data, images: [{}] }) }, '图片上传凭证无效'],
  ['a storage that refuses', /1\.png$/, { status: 403, body: '签名已过期' }, '上传失败 HTTP 403：签名已过期'],
])('%s ends the report, and nothing stays behind', async (_name, path, answer, error) => {
  backend.force({ path, answer })
  expect(await submit('画面卡顿', [image()])).toEqual({ ok: false, error })
  expect(leftovers()).toEqual([])
})

test('a moderation without verdicts does not pass; many texts go in batches', async () => {
  const path = '/api/moderation/text'
  backend.force({ path, answer: { change: () => ({}) } })
  expect(await submit('画面卡顿')).toEqual({ ok: false, error: '内容审核未完成，请稍后重试' })
  backend.force({ path, answer: { change: () => [{ pass: true }, { message: '含广告' }] } })
  expect(await submit('画面卡顿')).toEqual({ ok: false, error: '含广告' })
  const texts = Array.from({ length: 120 }, (_item, index) => ({ dataId: String(index), text: index ? '好' : ' ' }))
  expect(await checkTexts('remix.tts', texts)).toHaveLength(119)
})

test('pictures are chosen in a dialog of the system, and never read much further than a report may hold', async () => {
  const files = Array.from({ length: 9 }, (_item, index) => path.join(folder, `屏幕 ${index}.png`))
  for (const [index, file] of files.entries()) writeFileSync(file, new Uint8Array(index ? 3 : 9 * MIB))
  desktop.answers.openFiles = files
  const { data } = (await desktop.invoke('feedback:pickImages')) as { data: ImageBytes[] }
  expect(data).toHaveLength(7)
  expect(data.slice(0, 2).map(({ name, bytes }) => [name, bytes.length])).toEqual([
    ['屏幕 0.png', 8 * MIB + 1],
    ['屏幕 1.png', 3],
  ])
})

test('the clipboard gives its picture, or null', async () => {
  expect(await desktop.invoke('feedback:readClipboardImage')).toEqual({ ok: true, data: null })
  desktop.clipboardImage = new Uint8Array([137, 80])
  const data = { name: expect.stringMatching(/^clipboard-\d+\.png$/), mime: 'image/png', bytes: desktop.clipboardImage }
  expect(await desktop.invoke('feedback:readClipboardImage')).toEqual({ ok: true, data })
})
