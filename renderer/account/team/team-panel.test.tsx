import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page as browserPage, userEvent } from 'vitest/browser'
import type { Bridge } from '../../../bridge/objects'
import type { AccountInfo, InviteState } from '../../../common/records/account'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount } from '../../testing/mount'
import { AuthProvider } from '../auth-provider'
import { account, ok, owner, session, sub } from '../testing/records'
import { TeamPanel } from './team-panel'

const auth = {
  getUserInfo: vi.fn<Bridge['auth']['getUserInfo']>(),
  updateSub: vi.fn<Bridge['auth']['updateSub']>(),
  updateOwner: vi.fn<Bridge['auth']['updateOwner']>(),
  deleteSub: vi.fn<Bridge['auth']['deleteSub']>(),
  getSubInviteQrUrl: vi.fn<Bridge['auth']['getSubInviteQrUrl']>(),
  pollSubInvite: vi.fn<Bridge['auth']['pollSubInvite']>(),
}
let bridge: FakeBridge
let page: Mounted

beforeEach(async () => {
  await browserPage.viewport(1280, 800)
  for (const change of [auth.updateSub, auth.updateOwner]) change.mockResolvedValue(ok(null))
  bridge = installFakeBridge({ auth: { getSession: async () => ok(session()), ...auth } })
})
afterEach(() => {
  page.unmount()
  bridge.remove()
  vi.resetAllMocks()
})

async function open(shown: AccountInfo) {
  auth.getUserInfo.mockResolvedValue(ok(shown))
  page = mount(
    <AuthProvider>
      <TeamPanel />
    </AuthProvider>,
  )
  await expect.poll(() => page.container.querySelectorAll('tbody tr').length).toBe(shown.members.length)
}
const switchOf = (row: number) => browserPage.getByRole('switch').nth(row)
const shownToast = (text: string) =>
  expect.poll(() => document.querySelector('.app-toast__message')?.textContent).toBe(text)

test('an eleventh sub-account is not enabled; disabling always works', async () => {
  const subs = Array.from({ length: 10 }, (_, place) => sub(2 + place))
  await open(account({ members: [owner(), ...subs, sub(12, { status: 0 })] }))
  await switchOf(10).click()
  await shownToast('启用中的子账号已达上限（最多10个）')
  expect(auth.updateSub).not.toHaveBeenCalled()
  await switchOf(0).click()
  await shownToast('已禁用（对方需重新登录）')
  expect(auth.updateSub).toHaveBeenCalledWith({ id: 2, status: 0 })
})

test('a name is sent once, and only when it has changed', async () => {
  await open(account({ members: [owner(), sub(2)] }))
  const edit = async (id: number, keys: string) => {
    await browserPage.getByTestId(`edit-nickname-btn-${id}`).click()
    await userEvent.keyboard(keys)
  }
  await edit(2, ' 成员2 {Enter}')
  await edit(2, '别名{Escape}')
  await edit(1, '小满{Tab}')
  await shownToast('昵称已保存')
  await edit(2, '{Backspace}{Enter}')
  await expect.poll(() => auth.updateSub.mock.calls).toEqual([[{ id: 2, nickname: '' }]])
  expect(auth.updateOwner.mock.calls).toEqual([[{ nickname: '小满' }]])
})

test('a removal that is under way cannot be closed as if that stopped it', async () => {
  let answer: (value: ReturnType<typeof ok<null>>) => void = () => undefined
  auth.deleteSub.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  await open(account({ members: [owner(), sub(2)] }))
  await browserPage.getByText('移出').first().click()
  await browserPage.getByTestId('team-dialog-submit').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(browserPage.getByRole('button', { name: '取消' })).toBeDisabled()
  answer(ok(null))
  await expect.poll(() => document.querySelector('[role=dialog]')).toBeNull()
})

test('a sub-account looks but does not touch', async () => {
  await open(account({ members: [owner(), sub(2), sub(3)], currentUserId: 2, currentUserType: 2 }))
  for (const row of [0, 1]) await expect.element(switchOf(row)).toBeDisabled()
  await expect.element(browserPage.getByText('移出').nth(1)).toBeDisabled()
  expect(page.container.querySelector('[data-testid^=edit-nickname], [data-testid$=phone-btn]')).toBeNull()
  await expect.element(browserPage.getByText('退出企业')).toBeEnabled()
})

test('an invitation is followed until it fails or somebody has joined', async () => {
  const questions: { answer: (state: InviteState) => void; fail: (failure: Error) => void }[] = []
  auth.pollSubInvite.mockImplementation(
    () => new Promise((resolve, fail) => questions.push({ answer: (state) => resolve(ok(state)), fail })),
  )
  let codes = 0
  auth.getSubInviteQrUrl.mockImplementation(async () =>
    ok({ qrUrl: 'https://own.example/join', pollUuid: `${++codes}` }),
  )
  const question = async (number: number) => {
    await expect.poll(() => questions.length).toBe(number)
    return questions[number - 1] ?? expect.fail()
  }
  await open(account())
  await browserPage.getByTestId('invite-sub-submit').click()
  ;(await question(1)).answer({ status: 'expired', message: '二维码已过期' })
  await expect.element(browserPage.getByText('二维码已过期')).toBeVisible()
  expect(codes).toBe(1)

  await browserPage.getByText('重新加载').click()
  ;(await question(2)).answer({ status: 'scanned', message: '请在手机上确认' })
  await expect.element(browserPage.getByText('请在手机上确认')).toBeVisible()
  ;(await question(3)).fail(new Error('请求超时，请稍后重试'))
  await expect.element(browserPage.getByText('请求超时，请稍后重试')).toBeVisible()
  ;(await question(4)).answer({ status: 'scanned' })
  await expect.element(browserPage.getByText('请在手机上确认')).toBeVisible()
  auth.getUserInfo.mockResolvedValue(ok(account({ members: [owner(), sub(2, { nickname: '小周' })] })))
  ;(await question(5)).answer({ status: 'success', message: '小周已加入团队' })
  await shownToast('小周已加入团队')
  await expect.element(browserPage.getByText('小周', { exact: true })).toBeVisible()
  await expect.poll(() => document.querySelector('[role=dialog]')).toBeNull()
  expect(questions).toHaveLength(5)
})
