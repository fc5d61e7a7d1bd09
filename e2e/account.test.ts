import { afterAll, beforeAll, expect, test } from 'vitest'
import { logInByPhone, logOut, pressQuickLogin, setUpCompany } from './road/road'
import { Application } from './testing/application'

const PHONE = '13800000001'
const backendLog: string[] = []
let application: Application

beforeAll(async () => {
  application = await Application.start({ log: (line) => backendLog.push(line) })
})
afterAll(() => application.close())

/** What a colleague does with the phone. */
async function joinTeam(nickname: string) {
  const address = backendLog.findLast((line) => line.startsWith('Invitation'))?.match(/http\S+/)?.[0] ?? ''
  const invitation = new URL(address).searchParams.get('invitation')
  await fetch(new URL('/join', address), { method: 'POST', body: JSON.stringify({ invitation, nickname }) })
}

test('a new owner sets up the company and its team, and comes back by WeChat', async () => {
  const { page } = application
  await logInByPhone(application, PHONE)
  await setUpCompany(page)

  await page.getByRole('button', { name: '晨光影像' }).click()
  await page.getByRole('button', { name: '查看我的团队' }).click()
  await page.getByTestId('invite-sub-submit').click()
  await page.getByTestId('invite-sub-qr-image').waitFor()
  await joinTeam('小周')
  const members = page.getByTestId('team-member-table').locator('tbody tr')
  const colleague = members.nth(1)
  await colleague.getByText('小周').waitFor()

  await colleague.locator('[data-testid^=edit-nickname-btn]').click()
  await page.keyboard.type('剪辑小周')
  await page.keyboard.press('Enter')
  await colleague.getByText('剪辑小周').waitFor()
  await colleague.getByRole('switch').click()
  await colleague.getByRole('switch', { checked: true }).waitFor()
  await colleague.getByText('移出').click()
  await page.getByTestId('team-dialog-submit').click()
  await expect.poll(() => members.count()).toBe(1)

  await logOut(page)
  const wechat = page.getByTestId('login-wechat-qr-quick-login')
  await wechat.waitFor()
  await pressQuickLogin(wechat, page.getByRole('button', { name: '晨光影像' }))

  await application.restart()
  await application.page.getByRole('button', { name: '晨光影像' }).waitFor()
})
