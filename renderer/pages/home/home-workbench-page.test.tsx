import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page as screen, userEvent } from 'vitest/browser'
import { AuthProvider } from '../../account/auth-provider'
import { account, ok, session, sub } from '../../account/testing/records'
import { WORKBENCH_NAVIGATE_EVENT } from '../../shell/page-events'
import { TaskCenterProvider } from '../../task-center/task-center-provider'
import { type FakeBridge, installFakeBridge } from '../../testing/fake-bridge'
import { type Mounted, mount } from '../../testing/mount'
import { takeWorkbenchCreateHandoff } from '../../workbench/hand-off'
import { WorkbenchProvider } from '../../workbench/workbench-provider'
import { HomeWorkbenchPage } from './home-workbench-page'

const nothing = () => {}
const navigation = {
  onNavigateToMixEdit: nothing,
  onNavigateToProMix: nothing,
  onNavigateToEasyMix: nothing,
  onNavigateToAiEditor: nothing,
}
const onRouteChange = vi.fn()
const pickLocal = vi.fn(async () => ({ path: '/films/口播.mp4', name: '口播.mp4' }))
let bridge: FakeBridge
let view: Mounted

function open({ navCollapsed = false } = {}) {
  view = mount(
    <AuthProvider>
      <TaskCenterProvider>
        <WorkbenchProvider {...navigation}>
          <HomeWorkbenchPage
            {...{ navCollapsed, onRouteChange }}
            onNavCollapsedChange={nothing}
            pageTabs={[]}
            onSelectPageTab={nothing}
            onClosePageTab={nothing}
            onReorderPageTabs={nothing}
          />
        </WorkbenchProvider>
      </TaskCenterProvider>
    </AuthProvider>,
  )
}
const goTo = (detail: string) => window.dispatchEvent(new CustomEvent(WORKBENCH_NAVIGATE_EVENT, { detail }))

beforeEach(async () => {
  await screen.viewport(1440, 1053)
  const members = [sub(2, { nickname: '小周' })]
  bridge = installFakeBridge({
    auth: {
      getSession: async () => ok(session({ userId: 2, userType: 2 })),
      getUserInfo: async () =>
        ok(account({ members, currentUserId: 2, currentUserType: 2, usedBytes: 1536, quotaBytes: 250 * 1024 ** 3 })),
    },
    tasks: { list: async () => [] },
    remix: { listWorks: async () => ({ items: [], page: 1, total: 0, totalPages: 0 }) },
    smartParse: { pickLocal },
  })
})
afterEach(() => {
  view.unmount()
  bridge.remove()
  vi.clearAllMocks()
})

test('the route follows the rail and the event; what has no page says so', async () => {
  open()
  expect(onRouteChange).toHaveBeenLastCalledWith('home')
  await screen.getByRole('button', { name: '流量学院' }).click()
  expect(onRouteChange).toHaveBeenLastCalledWith('traffic')
  await expect.element(screen.getByRole('button', { name: '切换语言' })).not.toBeInTheDocument()

  for (const [route, title] of [
    ['tasks', '任务中心'],
    ['toString', '未命名页面'],
  ] as const) {
    goTo(route)
    await expect.element(screen.getByRole('heading', { name: title })).toBeVisible()
    await expect.poll(() => onRouteChange.mock.lastCall).toEqual([route])
  }
  goTo('')
  expect(onRouteChange).toHaveBeenLastCalledWith('toString')
  goTo('home')
  await expect.element(screen.getByRole('button', { name: '切换语言' })).toBeVisible()
})

test('the team card tells a member what the account says', async () => {
  open({ navCollapsed: true })
  await screen.getByRole('button', { name: '晨光' }).click()
  const card = screen.getByRole('dialog', { name: '团队信息' })
  for (const text of ['成员', '1 人', '1.5KB / 250GB'])
    await expect.element(card.getByText(text, { exact: true })).toBeVisible()
  await card.getByRole('button', { name: '查看我的团队' }).click()
  expect(onRouteChange).toHaveBeenLastCalledWith('team')
  await expect.element(card).not.toBeInTheDocument()
})

test('the account menu comes with the pointer, stays under it and goes with it; the keyboard opens it too', async () => {
  open()
  const button = screen.getByRole('button', { name: '我的', exact: true })
  const menu = screen.getByRole('menu', { name: '我的' })
  await button.click()
  await menu.getByRole('menuitem', { name: '我的权益' }).hover()
  await new Promise((resolve) => setTimeout(resolve, 250))
  await expect.element(menu).toBeVisible()
  await screen.getByRole('heading', { level: 1 }).hover()
  await expect.element(menu).not.toBeInTheDocument()

  ;(button.element() as HTMLElement).focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(menu.getByRole('menuitem', { name: '我的权益' })).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(onRouteChange).toHaveBeenLastCalledWith('team')
})

test('viral replicate gets the link or the file, and the shared link is emptied', async () => {
  // Before the page itself takes it.
  const left: unknown[] = []
  onRouteChange.mockImplementation((route) => {
    if (route === 'ai-film') left.push(takeWorkbenchCreateHandoff())
  })
  open()
  const link = screen.getByPlaceholder('粘贴抖音链接')
  const choose = () => screen.getByRole('radio', { name: '爆款复刻' }).click()
  await choose()
  await screen.getByRole('button', { name: '智能解析' }).click()
  await expect.element(screen.getByText('请先粘贴视频链接')).toBeVisible()

  await link.fill(' https://v.example/1 ')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => left).toEqual([{ kind: 'link', url: 'https://v.example/1' }])
  expect(takeWorkbenchCreateHandoff()).toBeNull()

  goTo('home')
  await expect.element(link).toHaveValue('')
  await choose()
  await screen.getByRole('button', { name: '上传文件' }).click()
  await expect.poll(() => left[1]).toEqual({ kind: 'local', path: '/films/口播.mp4', name: '口播.mp4' })
  onRouteChange.mockReset()
})
