import { afterEach, expect, test } from 'vitest'
import { page as screen } from 'vitest/browser'
import type { AccountInfo, AuthSession } from '../../common/records/account'
import { AuthProvider } from '../account/auth-provider'
import { isActivePage } from '../shell/active-page'
import { TaskCenterProvider, useTaskCenter } from '../task-center/task-center-provider'
import { type FakeBridge, installFakeBridge } from '../testing/fake-bridge'
import { type Mounted, mount } from '../testing/mount'
import { AppShell } from './app-shell'
import { homeWorkbenchPage } from './page-hosts/page-sources'

const session: AuthSession = { token: 'k', userId: 1, userType: 2 }
const account: AccountInfo = { members: [], currentUserId: 1, currentUserType: 2 }

let bridge: FakeBridge
let page: Mounted
afterEach(() => {
  page.unmount()
  bridge.remove()
})

test('nothing but the login page is there for somebody whose login has ended', async () => {
  homeWorkbenchPage.loaded = () => (
    <button type="button" onClick={useTaskCenter().openDrawer}>
      开始创作
    </button>
  )
  let answer = (_session: AuthSession) => {}
  bridge = installFakeBridge({
    auth: {
      getSession: () => new Promise((resolve) => (answer = (data) => resolve({ ok: true, data }))),
      getUserInfo: async () => ({ ok: true, data: account }),
    },
  })
  page = mount(
    <AuthProvider>
      <TaskCenterProvider>
        <div style={{ height: '100vh' }}>
          <AppShell />
        </div>
      </TaskCenterProvider>
    </AuthProvider>,
  )
  await expect.element(screen.getByTestId('auth-boot')).toBeVisible()
  answer(session)
  await expect.element(screen.getByText('开始创作')).toBeVisible()
  expect(isActivePage('home')).toBe(true)
  await screen.getByText('开始创作').click()
  await expect.element(screen.getByTestId('task-notification-drawer')).toBeVisible()

  bridge.push('auth', 'onSessionInvalid')
  await expect.element(screen.getByTestId('login-page')).toBeVisible()
  expect([isActivePage('home'), page.container.querySelector('.page-keepalive')]).toEqual([false, null])
  await expect.element(screen.getByTestId('task-notification-drawer')).not.toBeInTheDocument()
})
