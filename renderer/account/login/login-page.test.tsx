import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page as browserPage, userEvent } from 'vitest/browser'
import type { Bridge } from '../../../bridge/objects'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount } from '../../testing/mount'
import { AuthProvider } from '../auth-provider'
import { defineFakeEmbeddedView, FakeEmbeddedView } from '../testing/embedded-view'
import { account, ok, refused, session } from '../testing/records'
import { LoginPage } from './login-page'

const onLoggedIn = vi.fn()
const auth = {
  getSession: vi.fn<Bridge['auth']['getSession']>(),
  getUserInfo: vi.fn<Bridge['auth']['getUserInfo']>(),
  getWxQrcodeUrl: vi.fn<Bridge['auth']['getWxQrcodeUrl']>(),
  completeWxLogin: vi.fn<Bridge['auth']['completeWxLogin']>(),
  login: vi.fn<Bridge['auth']['login']>(),
  loginByUserId: vi.fn<Bridge['auth']['loginByUserId']>(),
  sendSms: vi.fn<Bridge['auth']['sendSms']>(),
}
let bridge: FakeBridge
let page: Mounted

beforeEach(async () => {
  defineFakeEmbeddedView()
  await browserPage.viewport(1280, 800)
  auth.getSession.mockResolvedValue(ok(null))
  auth.getUserInfo.mockResolvedValue(ok(account()))
  auth.getWxQrcodeUrl.mockResolvedValue(ok('https://wechat.example/'))
  auth.sendSms.mockResolvedValue(ok(null))
  bridge = installFakeBridge({ auth })
  page = mount(
    <AuthProvider>
      <LoginPage onLoggedIn={onLoggedIn} />
    </AuthProvider>,
  )
  page.container.style.height = '100vh'
})
afterEach(() => {
  page.unmount()
  bridge.remove()
  vi.resetAllMocks()
})

const toast = () => document.querySelector('.app-toast__message')?.textContent
const shownToast = (text: string) => expect.poll(toast).toBe(text)
const CALLBACK = { url: 'https://own.example/api/auth/wx/callback?code=c&state=s' }
const opened = () => FakeEmbeddedView.last?.opened.length

test('a scan that both the box and the main process report logs in once; after a failure it counts again', async () => {
  await expect.poll(opened).toBe(1)
  const scan = () => {
    FakeEmbeddedView.last.tell('navigated', CALLBACK)
    bridge.push('auth', 'onWxCallback', { code: 'c', state: 's' })
  }
  auth.completeWxLogin.mockResolvedValueOnce(refused('授权已失效'))
  scan()
  await shownToast('授权已失效，请重新扫码')
  expect(auth.completeWxLogin).toHaveBeenCalledOnce()
  // The address is the same, the page must start anew all the same.
  await expect.poll(opened).toBe(2)

  auth.completeWxLogin.mockResolvedValueOnce(refused('微信授权已失效，请重新扫码'))
  scan()
  await shownToast('微信授权已失效，请重新扫码')
  await expect.poll(opened).toBe(3)

  const consent = browserPage.getByTestId('login-agreement')
  await consent.click()
  scan()
  await shownToast('请先阅读并同意用户协议与隐私政策')
  expect(auth.completeWxLogin).toHaveBeenCalledTimes(2)

  await consent.click()
  auth.completeWxLogin.mockResolvedValueOnce(ok(session()))
  scan()
  await shownToast('登录成功')
  expect(auth.completeWxLogin).toHaveBeenCalledTimes(3)
  expect(onLoggedIn).toHaveBeenCalledOnce()
})

test('by phone: what is missing is said, a sub-account is led to WeChat', async () => {
  await browserPage.getByTestId('login-method-phone').click()
  const phone = browserPage.getByPlaceholder('请输入手机号')
  const submit = browserPage.getByRole('button', { name: '登录', exact: true })
  for (const wrong of ['1380000000', '12800000000', '11800000000']) {
    await phone.fill(wrong)
    await browserPage.getByText('获取', { exact: true }).click()
    await shownToast('请先输入正确手机号')
    await submit.click()
    await shownToast('请输入正确的手机号')
  }
  await phone.fill('138 0000 0001 9')
  await submit.click()
  await shownToast('请输入验证码')
  expect(auth.sendSms).not.toHaveBeenCalled()

  auth.sendSms.mockResolvedValueOnce(refused('发送过于频繁'))
  const send = browserPage.getByText('获取', { exact: true })
  await send.click()
  await shownToast('发送过于频繁')
  await send.click()
  await shownToast('验证码已发送')
  await expect.element(browserPage.getByText(/^\d\ds$/)).toBeDisabled()

  auth.login.mockResolvedValueOnce(refused('子账号请使用微信扫码登录'))
  await browserPage.getByPlaceholder('请输入验证码').fill('123456')
  await userEvent.keyboard('{Enter}')
  await expect.element(browserPage.getByTestId('login-wechat-qr')).toBeVisible()
  expect(auth.login).toHaveBeenCalledWith({ loginType: 1, phone: '13800000001', code: '123456' })
})

test('five quick clicks on the unseen spot ask for id and secret, slower ones do not', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const spot = page.container.querySelector<HTMLElement>('.login__hotspot')
  const click = (times: number, apartMs: number) => {
    for (let count = 0; count < times; count++) {
      vi.advanceTimersByTime(apartMs)
      spot?.click()
    }
  }
  const dialog = () => document.querySelector('[role=dialog]')
  click(7, 800)
  await vi.waitFor(() => expect(dialog()).toBeNull(), { timeout: 60_000 })
  click(5, 100)
  vi.useRealTimers()
  await expect.poll(dialog).not.toBeNull()
  await userEvent.keyboard('0{Tab}secret{Enter}')
  await shownToast('用户不存在或不可登录')
  expect(auth.loginByUserId).not.toHaveBeenCalled()
})
