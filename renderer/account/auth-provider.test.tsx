import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import type { Bridge } from '../../bridge/objects'
import type { AccountInfo, AuthSession } from '../../common/records/account'
import { type FakeBridge, installFakeBridge } from '../testing/fake-bridge'
import { type Mounted, mount, settled } from '../testing/mount'
import { type AuthContextValue, AuthProvider, useAuth } from './auth-provider'
import { account, ok, owner, refused, session } from './testing/records'

let page: Mounted
let bridge: FakeBridge
let auth: AuthContextValue
const onLoggedOut = vi.fn()

function Reader() {
  auth = useAuth()
  return null
}

async function start(members: Partial<Bridge['auth']>) {
  bridge = installFakeBridge({ auth: { getSession: async () => ok(session()), ...members } })
  page = mount(
    <AuthProvider onLoggedOut={onLoggedOut}>
      <Reader />
    </AuthProvider>,
  )
  await settled()
}

afterEach(() => {
  page.unmount()
  bridge.remove()
  onLoggedOut.mockClear()
})

const known = () => [auth.ready, auth.session?.token, auth.account?.currentUserId]
const LOGGED_IN = [true, 't1', 1]
const LOGGED_OUT = [true, undefined, undefined]

/** Answers when the test says so. */
function held<Data>() {
  let answer: (data: Data) => void = () => {}
  const promise = new Promise<Data>((resolve) => {
    answer = resolve
  })
  return { ask: vi.fn(() => promise), answer }
}

test('refreshes asked for together are one; its answer completes the session', async () => {
  const info = held<ReturnType<typeof ok<AccountInfo>>>()
  const getSession = vi.fn(async () => ok(session({ nickname: 'old', phone: '139' })))
  await start({ getSession, getUserInfo: info.ask })
  expect(auth.ready).toBe(false)
  const both = Promise.all([auth.refresh(), auth.refresh()])
  info.answer(ok(account({ members: [owner({ nickname: 'new', phone: undefined })] })))
  await both
  await settled()
  expect([getSession.mock.calls.length, info.ask.mock.calls.length]).toEqual([1, 1])
  expect(auth.session).toMatchObject({ nickname: 'new', phone: '139', enterpriseName: '晨光' })
})

test('a failed refresh logs out only who was not known, or is still held by a step', async () => {
  const getSession = vi.fn<Bridge['auth']['getSession']>(async () => ok(session()))
  const getUserInfo = vi.fn<Bridge['auth']['getUserInfo']>(async () => refused('网络波动，请稍后再试'))
  await start({ getSession, getUserInfo, updateSub: async () => ok(null), wxBind: async () => ok(null) })
  expect(known()).toEqual(LOGGED_OUT)

  getUserInfo.mockResolvedValueOnce(ok(account()))
  await auth.refresh()
  getSession.mockResolvedValueOnce(refused('网络波动，请稍后再试'))
  await auth.refresh()
  await auth.updateSub({ id: 2, status: 0 })
  await settled()
  expect(known()).toEqual(LOGGED_IN)

  getUserInfo.mockResolvedValueOnce(ok(account({ members: [owner({ wechatBound: false })] })))
  await auth.refresh()
  await settled()
  expect(auth.needsWechatBind).toBe(true)
  await auth.wxBind('c', 's')
  await settled()
  expect(known()).toEqual(LOGGED_OUT)
  expect(onLoggedOut).not.toHaveBeenCalled()
})

test('who could not be asked for at the start is logged in once the server answers, unless he logs in himself', async () => {
  const answers = vi.fn<Bridge['auth']['getUserInfo']>(async () => refused('网络波动，请稍后再试'))
  const login = held<ReturnType<typeof ok<AuthSession>>>()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  await start({ getUserInfo: answers, login: login.ask })
  const retry = async () => {
    await vi.advanceTimersByTimeAsync(5000)
    await settled()
  }
  const info = held<ReturnType<typeof ok<AccountInfo>>>()
  answers.mockImplementation(info.ask)
  await retry()
  expect(known()).toEqual(LOGGED_OUT)
  info.answer(ok(account()))
  await settled()
  expect(known()).toEqual(LOGGED_IN)

  answers.mockImplementation(async () => refused('网络波动，请稍后再试'))
  page.unmount()
  await start({ getUserInfo: answers, login: login.ask })
  const own = auth.loginOwner('13800000002', '123456')
  answers.mockImplementation(async () => ok(account()))
  await retry()
  expect(known()).toEqual(LOGGED_OUT)
  login.answer(ok(session({ token: 't2' })))
  await own
  await settled()
  expect(known()).toEqual([true, 't2', 1])
})

test('what an older refresh brings does not undo a login that has ended since', async () => {
  const info = held<ReturnType<typeof ok<AccountInfo>>>()
  await start({ getUserInfo: info.ask })
  bridge.push('auth', 'onSessionInvalid')
  await settled()
  expect(known()).toEqual(LOGGED_OUT)
  expect(document.querySelector('.app-toast')?.textContent).toContain('登录已失效，请重新登录')
  info.answer(ok(account()))
  await settled()
  expect(known()).toEqual(LOGGED_OUT)
  expect(onLoggedOut).toHaveBeenCalledOnce()
})

test('a login stands without the user information; a refused leave changes nothing, a logout always does', async () => {
  const cancelAccount = vi.fn(async () => refused('验证码错误'))
  await start({
    getSession: async () => ok(null),
    login: async () => ok(session({ enterpriseName: '晨光' })),
    getUserInfo: async () => refused('网络波动，请稍后再试'),
    leaveAccount: async () => refused('主账号不能退出企业'),
    cancelAccount,
    logout: () => Promise.reject(new Error('gone')),
  })
  await auth.loginOwner('13800000001', '123456')
  await settled()
  expect(auth.account).toMatchObject({ enterpriseName: '晨光', currentUserType: 1, members: [{ userId: 1 }] })
  await expect(auth.leaveAccount()).rejects.toThrow('主账号不能退出企业')
  await expect(auth.cancelAccount('')).rejects.toThrow('验证码错误')
  await expect(auth.cancelAccount('123')).rejects.toThrow()
  expect(cancelAccount.mock.calls).toEqual([[], [{ code: '123' }]])
  expect(known()).toEqual(LOGGED_IN)
  await auth.logout()
  await settled()
  expect(known()).toEqual(LOGGED_OUT)
})
