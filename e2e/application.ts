// The built application on a data folder and a backend of its own, without a visible window.
import { spawn } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import { type Backend, startBackend } from '../backend/server'

export interface Application {
  backend: Backend
  /** The window. */
  page: Page
  /** Milliseconds since 1970, as the main process was started. */
  startedAt: number
}

const START_LIMIT_MS = 30_000

/** The browser writes its port down as soon as it listens. */
async function debugAddress(folder: string): Promise<string> {
  const deadline = Date.now() + START_LIMIT_MS
  while (Date.now() < deadline) {
    const [port] = (await readFile(path.join(folder, 'browser/DevToolsActivePort'), 'utf8').catch(() => '')).split('\n')
    if (port) return `http://127.0.0.1:${port}`
    await wait(5)
  }
  throw new Error('The window did not open')
}

export async function withApplication<Result>(work: (application: Application) => Promise<Result>): Promise<Result> {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-e2e-'))
  const backend = await startBackend({ folder: path.join(folder, 'backend') })
  const startedAt = Date.now()
  const main = spawn(process.execPath, [path.resolve('dist/node/main.js')], {
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    env: {
      ...process.env,
      QUORIX_DATA_DIR: folder,
      QUORIX_SERVER_URL: backend.url,
      QUORIX_HEADLESS: '1',
      QUORIX_TEST_DEBUG_PORT: '1',
    },
  })
  const ended = new Promise((resolve) => main.once('exit', resolve))
  try {
    const browser = await chromium.connectOverCDP(await debugAddress(folder))
    const [context] = browser.contexts()
    const page = context?.pages()[0] ?? (await context?.waitForEvent('page'))
    if (!page) throw new Error('The window has no page')
    return await work({ backend, page, startedAt })
  } finally {
    main.kill()
    await ended
    await backend.stop()
    await rm(folder, { recursive: true, force: true, maxRetries: 10 })
  }
}

/** As an owner with nothing left to bind, past the login page. */
export async function logIn({ backend, page }: Application): Promise<void> {
  const phone = '13800000001'
  await page.waitForFunction(() => 'auth' in window)
  await page.evaluate((number) => window.auth.sendSms({ scene: 'login', phone: number }), phone)
  const wechatPage = await (await fetch(`${backend.url}/wechat`)).text()
  const codes = { sms: backend.smsCode(phone) ?? '', wechat: /code=([^&"]+)/.exec(wechatPage)?.[1] ?? '' }
  const replies = await page.evaluate(
    async ({ sms, wechat, phone }) => [
      await window.auth.login({ loginType: 1, phone, code: sms }),
      await window.auth.wxBind({ code: wechat, state: 'local' }),
      await window.auth.updateOwner({ enterpriseName: '素序护肤' }),
    ],
    { ...codes, phone },
  )
  for (const reply of replies) if (!reply.ok) throw new Error(reply.error)
  await page.evaluate(() => location.reload())
}
