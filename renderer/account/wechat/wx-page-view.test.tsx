import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { parseWxCallbackUrl } from '../../../common/wechat-login'
import { defineFakeEmbeddedView, FakeEmbeddedView } from '../testing/embedded-view'
import { WX_PAGE_PROBE_SCRIPT, WX_QUICK_LOGIN_SCRIPT } from './page-scripts'
import { WxPageView } from './wx-page-view'

const URL = 'https://wechat.example/login?state=1'
const CALLBACK = 'https://own.example/v1/api/auth/wx/callback'
const owner = { show: vi.fn(), take: vi.fn(), renew: vi.fn(), isBusy: vi.fn(() => false) }
let view: FakeEmbeddedView
let page: WxPageView

beforeEach(() => {
  vi.useFakeTimers()
  defineFakeEmbeddedView()
  view = new FakeEmbeddedView()
  page = new WxPageView(view, { url: URL, partition: 'p' }, owner)
})
afterEach(() => {
  page.end()
  vi.useRealTimers()
  vi.clearAllMocks()
})

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
const failure = { url: URL, code: -2, description: '', mainFrame: true }

test('a callback is the one with a code', () => {
  expect(parseWxCallbackUrl(`${CALLBACK}?code=%20c%20&state=s`)).toEqual({ code: 'c', state: 's' })
  expect(parseWxCallbackUrl(`${CALLBACK}?code=c`)).toEqual({ code: 'c', state: '' })
  for (const other of [`${CALLBACK}?state=s`, `${CALLBACK}/more?code=c`, 'nonsense'])
    expect(parseWxCallbackUrl(other)).toBeUndefined()
})

test('what the page shows is told once, an expiry too', async () => {
  view.shows = { mode: 'qr', src: 'data:,qr' }
  await pass(3)
  expect(owner.show.mock.calls).toEqual([[{ mode: 'qr-image', src: 'data:,qr' }]])
  view.tell('navigated', { url: `${CALLBACK}?code=c&state=s` })
  expect(owner.take).toHaveBeenCalledWith({ code: 'c', state: 's' })
  view.shows = { mode: 'expired' }
  await pass(3)
  expect(owner.renew).toHaveBeenCalledOnce()
})

test('a page in which nothing is known is loaded three times, then shown itself', async () => {
  await pass(20)
  expect([view.opened.length, view.revealed]).toEqual([3, false])
  await pass(10)
  expect([view.opened.length, view.revealed]).toEqual([3, true])
  view.shows = { mode: 'qr', src: 'data:,late' }
  await pass(1)
  expect(owner.show).toHaveBeenLastCalledWith({ mode: 'qr-image', src: 'data:,late' })
})

test('only failures of the page itself count, and the third is told', async () => {
  view.shows = { mode: 'qr', src: 'data:,qr' }
  view.tell('failed', { ...failure, mainFrame: false })
  view.tell('failed', { ...failure, code: -3 })
  view.tell('failed', { ...failure, url: 'https://elsewhere.example/' })
  await pass(1)
  expect(view.opened).toHaveLength(1)
  view.shows = { mode: 'loading' }
  for (const loads of [2, 3, 3]) {
    view.tell('failed', failure)
    await pass(0.5)
    expect(view.opened).toHaveLength(loads)
  }
  expect(owner.show).toHaveBeenLastCalledWith({ mode: 'failed' })
})

test('nothing is asked or told while a grant is exchanged, nor after the end', async () => {
  owner.isBusy.mockReturnValue(true)
  view.shows = { mode: 'expired' }
  await pass(300)
  owner.isBusy.mockReturnValue(false)
  page.end()
  view.tell('navigated', { url: `${CALLBACK}?code=c` })
  await pass(300)
  for (const told of [owner.show, owner.renew, owner.take]) expect(told).not.toHaveBeenCalled()
  expect(view.opened).toHaveLength(1)
})

test.each([
  [
    '<div class="loginPanel"><div class="avatar"><img src="data:,a"></div><b class="nickname"> 小满 </b><a class="weui_btn"></a></div>',
    { mode: 'button', avatar: 'data:,a', nickname: '小满' },
  ],
  ['<a class="btn_wechat_login"></a>', { mode: 'button', avatar: '', nickname: '' }],
  ['<div class="impowerBox"><div class="wrp_code"><img src="data:,qr"></div></div>', { mode: 'qr', src: 'data:,qr' }],
  ['<div class="qrcode"><img src="about:blank"></div>', { mode: 'loading' }],
  ['<div class="qrcode"><canvas></canvas></div>', { mode: 'qr', src: expect.stringMatching(/^data:image\/png/) }],
  ['<div class="qrcode_expired">已过期</div>', { mode: 'expired' }],
  ['<div class="qrcode_expired" hidden>已过期</div>', { mode: 'loading' }],
])('the scripts read the provider’s page: %s', async (html, answer) => {
  vi.useRealTimers()
  const frame = document.createElement('iframe')
  frame.srcdoc = html
  const loaded = new Promise((resolve) => frame.addEventListener('load', resolve))
  document.body.append(frame)
  await loaded
  const run = (script: string): unknown => (frame.contentWindow as unknown as typeof globalThis).eval(script)
  expect({ ...(run(WX_PAGE_PROBE_SCRIPT) as object) }).toEqual(answer)
  expect(run(WX_QUICK_LOGIN_SCRIPT)).toBe(answer.mode === 'button')
  frame.remove()
})
