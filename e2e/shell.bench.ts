/*
 * Measures how soon the login page is there, how much script has been loaded by then, and how long
 * a switch between tabs takes to be seen. Each run gets a fresh application from withApplication,
 * which closes it whether the work succeeds or not. Only the tab measure logs in; it does so
 * through the functions of the page instead of by clicks, then opens two previews by event and
 * switches between them and the home page.
 */
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import { gzipSync } from 'node:zlib'
import type { Page } from 'playwright-core'
import { Application } from './testing/application'

const LOGIN_PAGE = '[data-testid="login-page"]'
/**
 * Seven switches to each of the three tabs, and an odd number, so that the median is a time that
 * was really measured.
 */
const SWITCHES = 21

/**
 * Sorts a copy, so the caller's list keeps its order. With an even count it takes the upper of the
 * two middle values: 1, 2, 3, 4 gives 3. An empty list gives NaN.
 */
const median = (numbers: number[]) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)] ?? Number.NaN

async function withApplication<Result>(work: (application: Application) => Promise<Result>): Promise<Result> {
  const application = await Application.start()
  try {
    return await work(application)
  } finally {
    await application.close()
  }
}

/** As an owner with nothing left to bind, past the login page. */
async function logIn({ backend, page }: Application): Promise<void> {
  const phone = '13800000001'
  // The page may not have its auth functions yet when the application has just started.
  await page.waitForFunction(() => 'auth' in window)
  await page.evaluate((number) => window.auth.sendSms({ scene: 'login', phone: number }), phone)
  const wechatPage = await (await fetch(`${backend.url}/wechat`)).text()
  // The code ends at the next ampersand or quote: from code=ab12&state=x the pattern takes ab12. A
  // code that is not found becomes an empty string, and the login or the binding then has to
  // answer for it.
  const codes = { sms: backend.smsCode(phone) ?? '', wechat: /code=([^&"]+)/.exec(wechatPage)?.[1] ?? '' }
  const replies = await page.evaluate(
    async ({ sms, wechat, phone }) => [
      await window.auth.login({ loginType: 1, phone, code: sms }),
      await window.auth.wxBind({ code: wechat, state: 'local' }),
      await window.auth.updateOwner({ enterpriseName: '素序护肤' }),
    ],
    { ...codes, phone },
  )
  // The three calls ran one after the other, so the first failure in this order is the one thrown.
  for (const reply of replies) if (!reply.ok) throw new Error(reply.error)
  // Loaded anew, the page starts with the owner logged in.
  await page.evaluate(() => location.reload())
}

/** When the login page was first there, by the clock of the page. */
async function loginPageAt(page: Page): Promise<number> {
  // The time is taken in the page at the moment the element is found, so the way back to the test
  // does not count.
  const found = await page.waitForFunction((selector) => document.querySelector(selector) && Date.now(), LOGIN_PAGE)
  return Number(await found.jsonValue())
}

async function scriptBytes(page: Page): Promise<number> {
  const addresses = await page.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name))
  const scripts = addresses.map((address) => new URL(address).pathname).filter((name) => name.endsWith('.js'))
  // A script that was requested twice counts once. The files are read from the build on the disk,
  // where their names must match the paths in the addresses.
  const files = await Promise.all([...new Set(scripts)].map((name) => readFile(path.join('dist/pages', name))))
  return files.reduce((sum, file) => sum + gzipSync(file).length, 0)
}

function openPreview(id: string) {
  // Runs inside the page, so it can use nothing from this module but its argument. A project
  // without tracks is enough to open a tab.
  const project = { id, duration: 0, frameRate: { numerator: 30, denominator: 1 }, tracks: [] }
  const detail = { taskId: 1, project, title: id, variantCount: 3 }
  window.dispatchEvent(new CustomEvent('lumivast:open-task-preview', { detail }))
}

/** From the next click to the frame that shows what it did. */
const nextClickToPicture = () =>
  new Promise<number>((resolve) => {
    // A frame callback runs before its frame is drawn. The message posted from it is handled as a
    // task of its own afterwards, so the time includes the drawing. The time stamp of the click
    // and performance.now share one clock.
    const painted = (clickedAt: number) => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => resolve(performance.now() - clickedAt)
      port2.postMessage(null)
    }
    // Capture lets this listener hear the click before the handlers of the tab do, and once
    // removes it, so each measurement needs a new one.
    const options = { capture: true, once: true }
    window.addEventListener('click', ({ timeStamp }) => requestAnimationFrame(() => painted(timeStamp)), options)
  })

async function switchTime(page: Page, key: string): Promise<number> {
  // Not awaited here: the promise resolves only after the click, so waiting for it first would
  // never end. The listener has to be in place before the click is sent.
  const time = page.evaluate(nextClickToPicture)
  await page.getByTestId(`editor-page-nav-tab-${key}`).locator('visible=true').first().click()
  return time
}

export const measures = [
  {
    name: 'login-ms',
    unit: 'ms',
    // Both times are milliseconds since 1970 on the same machine, so the main process and the page
    // can be compared.
    run: () => withApplication(async ({ page, startedAt }) => (await loginPageAt(page)) - startedAt),
  },
  {
    name: 'first-script-kb',
    unit: 'kB',
    run: () =>
      withApplication(async ({ page }) => {
        await loginPageAt(page)
        return (await scriptBytes(page)) / 1000
      }),
  },
  {
    name: 'tab-switch-ms',
    unit: 'ms',
    run: () =>
      withApplication(async (application) => {
        const { page } = application
        await logIn(application)
        await page.locator('[data-page="home"] nav').first().waitFor()
        for (const id of ['a', 'b']) await page.evaluate(openPreview, id)
        // Taken in turn: round 0 goes home, 1 to a, 2 to b, 3 home again. Two rounds in a row
        // never name the same tab.
        const keys = ['home', 'mix-preview:a', 'mix-preview:b']
        const times: number[] = []
        for (let round = 0; round < SWITCHES; round++)
          times.push(await switchTime(page, keys[round % keys.length] ?? 'home'))
        return median(times)
      }),
  },
]
