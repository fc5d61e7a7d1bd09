// What every road begins with.
import type { Locator, Page } from 'playwright-core'
import { type Application, PATIENCE_MS } from '../testing/application'

const PHONE = '13800138000'

/** Wraps each part of a road, so that it can be timed. */
export type Step = <Value>(name: string, work: () => Promise<Value>) => Promise<Value>
export const untimed: Step = (_name, work) => work()

/** Pages that are open stay where they are, so most things are there several times. */
export const shown = (page: Page): Locator => page.locator('.page-keepalive:not([hidden])')

/** By the code that the service sends to the phone. */
export async function logInByPhone({ page, backend }: Application, phone: string): Promise<void> {
  const usedCode = backend.smsCode(phone)
  await page.getByTestId('login-method-phone').click()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByRole('button', { name: '获取' }).click()
  const code = await poll(() => [backend.smsCode(phone)].find((code) => code !== usedCode))
  await page.getByPlaceholder('请输入验证码').fill(code)
  await page.keyboard.press('Enter')
}

/** As the owner of the sample studio. */
export async function logIn(application: Application): Promise<void> {
  await logInByPhone(application, PHONE)
  await application.page.getByRole('button', { name: '示例工作室' }).waitFor()
}

async function poll<Value>(read: () => Value | undefined): Promise<Value> {
  const deadline = Date.now() + PATIENCE_MS
  while (Date.now() < deadline) {
    const value = read()
    if (value !== undefined) return value
    await new Promise((resolve) => setTimeout(resolve, 20))
  }
  throw new Error('The awaited value never came')
}

/** By the WeChat that runs on this machine, until what comes then is seen. */
export async function pressQuickLogin(place: Locator, next: Locator): Promise<void> {
  const quickLogin = place.getByRole('button', { disabled: false })
  // The button comes back when WeChat's page was too slow.
  for (;;) {
    await quickLogin.or(next).first().waitFor()
    if (await next.isVisible()) return
    await quickLogin.click({ timeout: 5000 }).catch(() => undefined)
  }
}

/** Binds WeChat and names the company. */
export async function setUpCompany(page: Page): Promise<void> {
  const name = page.getByTestId('enterprise-name-input')
  await pressQuickLogin(page.getByTestId('wechat-bind-qr-quick-login'), name)
  await name.fill('晨光影像')
  await page.keyboard.press('Enter')
  await page.getByTestId('enterprise-name-modal').waitFor({ state: 'detached' })
}

export async function logOut(page: Page): Promise<void> {
  const entry = page.getByRole('menuitem', { name: '退出登录' })
  // The menu closes again where the page behind it has only just come.
  for (let isOut = false; !isOut; ) {
    await page.getByRole('button', { name: '我的', exact: true }).click()
    isOut = await entry.click({ timeout: 5000 }).then(
      () => true,
      () => false,
    )
  }
}
