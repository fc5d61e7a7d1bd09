import type { Session } from './connection'
import { type RunningBrowser, startBrowser } from './start-browser'

export interface HeadlessPageOptions {
  width: number
  height: number
  scale?: number
  /** Without one the page names itself as an ordinary window would. */
  userAgent?: string
}
export interface HeadlessPage {
  session: Session
  close(): void
}

/** A browser without window, for pages of others. */
export class HeadlessBrowser {
  #startPageTaken = false

  constructor(private readonly running: RunningBrowser) {}

  static async start(profile: string): Promise<HeadlessBrowser> {
    const running = await startBrowser(profile, ['--headless=new', 'about:blank'])
    await running.connection.browser.send('Browser.setDownloadBehavior', { behavior: 'deny' })
    return new HeadlessBrowser(running)
  }

  get root(): Session {
    return this.running.connection.browser
  }
  get ended() {
    return this.running.ended
  }
  close() {
    return this.running.close()
  }

  async openPage({ width, height, scale = 1, userAgent }: HeadlessPageOptions): Promise<HeadlessPage> {
    const targetId = await this.#newTarget()
    const session = await this.running.connection.attach(targetId)
    // Nobody sees the page's dialogs, and it would wait for an answer.
    session.on<{ type: string }>('Page.javascriptDialogOpening', ({ type }) => {
      session.send('Page.handleJavaScriptDialog', { accept: type === 'beforeunload' }).catch(() => undefined)
    })
    await Promise.all([
      session.send('Page.enable'),
      session.send('Network.enable'),
      session.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: scale, mobile: false }),
      session.send('Emulation.setUserAgentOverride', {
        userAgent: userAgent ?? this.running.userAgent.replace('HeadlessChrome', 'Chrome'),
      }),
    ])
    return { session, close: () => void this.root.send('Target.closeTarget', { targetId }).catch(() => undefined) }
  }

  /** The browser comes with a blank page, which the first caller gets. */
  async #newTarget(): Promise<string> {
    if (!this.#startPageTaken) {
      this.#startPageTaken = true
      return (await this.running.connection.findTarget(({ type }) => type === 'page')).targetId
    }
    // In a window of its own a page goes on drawing beside others.
    const options = { url: 'about:blank', newWindow: true }
    return (await this.root.send<{ targetId: string }>('Target.createTarget', options)).targetId
  }
}
