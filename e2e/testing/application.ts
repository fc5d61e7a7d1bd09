// The built application on a data folder and a backend of its own, without a visible window.
import { type ChildProcess, spawn } from 'node:child_process'
import { lstatSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import { type Backend, type BackendOptions, startBackend } from '../../backend/server'

/** Only ends what hangs. Measures, which run without the test runner, have the most. */
export const PATIENCE_MS = Number(process.env.TEST_PATIENCE_MS ?? 120_000)
const END_LIMIT_MS = 5000

/** In the page: keeps every short message, as a busy machine may look only when it is over. */
function keepMessages() {
  if ('messages' in window) return
  const messages: string[] = []
  Object.assign(window, { messages })
  new MutationObserver((changes) => {
    const added = changes.flatMap(({ addedNodes }) => [...addedNodes]).filter((node) => node instanceof Element)
    const shown = added.flatMap((element) => [...element.querySelectorAll('.app-toast__message')])
    messages.push(...shown.map(({ textContent }) => textContent))
  }).observe(document, { childList: true, subtree: true })
}

/** Waits for a short message; one that is over counts as well. */
export async function told(page: Page, text: string | RegExp): Promise<void> {
  const isTold = (text: string) =>
    (window as unknown as { messages: string[] }).messages.some((message) => message.match(text))
  await page.waitForFunction(isTold, new RegExp(text).source)
}

export class Application {
  /** Those that were started and not closed yet. */
  static readonly all = new Set<Application>()
  /** Panes slide and menus rise, as they do for most users. */
  static hasMotion = true
  /** Nobody is logged in before the messages of the window are kept, since some come right after that. */
  static isHeardFromStart = false
  /** The window; another one after a restart. */
  page!: Page
  /** Milliseconds since 1970, as the main process was started. */
  startedAt = 0
  #main!: ChildProcess
  #isBackendGone = false
  readonly #errors: string[] = []

  private constructor(
    public backend: Backend,
    /** Everything that the application and the backend keep. */
    readonly folder: string,
    readonly backendOptions: BackendOptions,
  ) {}

  static async start(options: Partial<BackendOptions> = {}): Promise<Application> {
    const folder = mkdtempSync(path.join(tmpdir(), 'quorix-e2e-'))
    const backendOptions = { folder: path.join(folder, 'backend'), ...options }
    const application = new Application(await startBackend(backendOptions), folder, backendOptions)
    Application.all.add(application)
    try {
      await application.#open()
    } catch (failure) {
      await application.close()
      throw failure
    }
    return application
  }

  /** As the user does it: quit, and start again with what was saved. */
  async restart(): Promise<void> {
    await this.#quit()
    await this.#open()
  }

  /** By the window's own button, with a yes to its questions; then it is started again. */
  async closeWindow(): Promise<void> {
    const ended = this.#ended()
    // Otherwise Playwright answers for the application whether the page may go.
    this.page.on('dialog', () => undefined)
    const session = await this.page.context().newCDPSession(this.page)
    session.send('Page.close').catch(() => undefined)
    const yes = this.page.getByTestId('app-close-confirm-ok')
    await yes.waitFor()
    const agree = async () => {
      while (this.#isRunning) await yes.click()
    }
    // The window may be gone before a click is told of.
    agree().catch(() => undefined)
    await ended
    await this.#startAgain()
  }

  /**
   * The service is gone and comes back with what it kept, under its old address. An application that has ended meanwhile
   * is started again when the service is back.
   */
  async withoutBackend<Value>(work: () => Promise<Value>): Promise<Value> {
    await this.backend.stop()
    this.#isBackendGone = true
    try {
      return await work()
    } finally {
      this.backend = await startBackend(this.backendOptions)
      this.#isBackendGone = false
      if (!this.#isRunning) await this.#open()
    }
  }

  /** Power cut: nothing gets a chance to tidy up. */
  async crash(): Promise<void> {
    const ended = this.#ended()
    this.#main.kill('SIGKILL')
    await ended
    await this.#startAgain()
  }

  /** Only the browser that draws the window breaks off; the application has to end by itself. */
  async crashWindow(): Promise<void> {
    const ended = this.#ended()
    const browser = await this.page.context().browser()?.newBrowserCDPSession()
    browser?.send('Browser.crash').catch(() => undefined)
    await ended
    await this.#startAgain()
  }

  told = (text: string | RegExp): Promise<void> => told(this.page, text)

  /** What the window shows and has complained about, in a few lines. */
  async describe(): Promise<string> {
    const text = await this.page.locator('body').innerText({ timeout: 5000 })
    const inUse = await this.page.evaluate(() => document.activeElement?.outerHTML.slice(0, 200))
    const messages = await this.page.evaluate(() => (window as unknown as { messages: string[] }).messages.slice(-5))
    return [
      text.replace(/\s*\n\s*/g, ' | ').slice(0, 3000),
      `In use: ${inUse}`,
      `Said last: ${messages.join(' | ')}`,
      ...this.#errors.slice(-5),
    ].join('\n')
  }

  async close(): Promise<void> {
    Application.all.delete(this)
    await this.#quit()
    await this.backend.stop()
    await rm(this.folder, { recursive: true, force: true, maxRetries: 10 })
  }

  /** Where films are saved, unless the user chooses another folder: not among those of whoever runs the tests. */
  get downloads(): string {
    return path.join(this.folder, '下载')
  }

  /** Of the main process, which starts all others. */
  get processId(): number {
    return this.#main.pid ?? 0
  }

  get #portFile() {
    return path.join(this.folder, 'browser/DevToolsActivePort')
  }

  async #startAgain() {
    if (!this.#isBackendGone) await this.#open()
  }

  async #open() {
    await rm(this.#portFile, { force: true })
    const settings = path.join(this.folder, 'settings')
    mkdirSync(settings, { recursive: true })
    writeFileSync(path.join(settings, 'user-dirs.dirs'), `XDG_DOWNLOAD_DIR="${this.downloads}"\n`)
    const logIn = Application.isHeardFromStart ? this.backend.hold({ path: '/api/user/info' }) : undefined
    this.startedAt = Date.now()
    this.#main = spawn(process.execPath, [path.resolve('dist/node/main.js')], {
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
      env: {
        ...process.env,
        XDG_CONFIG_HOME: settings,
        QUORIX_DATA_DIR: this.folder,
        QUORIX_SERVER_URL: this.backend.url,
        QUORIX_SAMPLE_MODELS: `${this.backend.url}/api/models`,
        QUORIX_HEADLESS: '1',
        QUORIX_TEST_DEBUG_PORT: '1',
      },
    })
    const browser = await chromium.connectOverCDP(await this.#debugAddress())
    const [context] = browser.contexts()
    const page = context?.pages()[0] ?? (await context?.waitForEvent('page'))
    if (!page) throw new Error('The window has no page')
    page.setDefaultTimeout(PATIENCE_MS)
    page.on('pageerror', ({ stack = '' }) => this.#errors.push(stack))
    if (!Application.hasMotion) await page.emulateMedia({ reducedMotion: 'reduce' })
    await page.addInitScript(keepMessages)
    // The first page may be there already, or give way to the next one this very moment.
    await page.evaluate(keepMessages).catch(() => undefined)
    logIn?.()
    this.page = page
  }

  /** The browser writes its port down as soon as it listens. */
  async #debugAddress(): Promise<string> {
    const deadline = Date.now() + PATIENCE_MS
    while (this.#isRunning && Date.now() < deadline) {
      const [port] = (await readFile(this.#portFile, 'utf8').catch(() => '')).split('\n')
      if (port) return `http://127.0.0.1:${port}`
      await wait(5)
    }
    throw new Error('The window did not open')
  }

  get #isRunning() {
    return this.#main.exitCode === null && this.#main.signalCode === null
  }

  /** To be asked before the application is made to end. */
  #ended() {
    if (!this.#isRunning) throw new Error(`It had ended by itself: ${this.#main.exitCode ?? this.#main.signalCode}`)
    return new Promise((resolve) => this.#main.once('exit', resolve))
  }

  async #quit() {
    if (!this.#isRunning) return
    const ended = this.#ended()
    this.#main.kill()
    await ended
    // The unseen browser of the WeChat page ends a moment later, and writes its profile until then.
    const lock = path.join(this.folder, 'partitions/persist_wechat-login/SingletonLock')
    const deadline = Date.now() + END_LIMIT_MS
    while (lstatSync(lock, { throwIfNoEntry: false }) && Date.now() < deadline) await wait(20)
  }
}
