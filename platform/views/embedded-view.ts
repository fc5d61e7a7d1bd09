import { setTimeout as wait } from 'node:timers/promises'
import type { Session } from '../browser/connection'
import type { HeadlessBrowser, HeadlessPage } from '../browser/headless-browser'
import type { ViewEvent, ViewInput, ViewOptions } from '../embedded-view-messages'

type Emit = (event: ViewEvent) => void
type Take = (url: URL) => boolean

const ABORTED = -3
const FAILED = -2
const PICTURE_TRIES = 20
const PICTURE_RETRY_MS = 100
// "Quick login" asks a program on this machine, which browsers refuse to public pages.
const PERMISSIONS = ['local-network-access', 'loopback-network']

interface Paused {
  requestId: string
  frameId: string
  request: { url: string }
}

/** One page of someone else's, in the browser of its partition. */
export class EmbeddedView {
  /** Address of the page that shows now. */
  url = ''
  #mainRequest = { id: '', url: '' }

  private constructor(
    private readonly browser: HeadlessBrowser,
    private readonly page: HeadlessPage,
    private readonly frameId: string,
    private readonly emit: Emit,
    private readonly options: ViewOptions,
  ) {}

  static async open(browser: HeadlessBrowser, options: ViewOptions, take: Take, emit: Emit): Promise<EmbeddedView> {
    const page = await browser.openPage(options)
    const { frameTree } = await page.session.send<{ frameTree: { frame: { id: string } } }>('Page.getFrameTree')
    const view = new EmbeddedView(browser, page, frameTree.frame.id, emit, options)
    view.#reportPageChanges()
    view.#reportFailures()
    await view.#interceptPageLoads(take)
    return view
  }

  get #session(): Session {
    return this.page.session
  }

  async load(address: string): Promise<void> {
    const url = new URL(address)
    if (url.protocol !== 'http:' && url.protocol !== 'https:') throw new Error('Only web pages can be embedded')
    const grant = (name: string) =>
      this.browser.root.send('Browser.setPermission', {
        permission: { name },
        setting: 'granted',
        origin: url.origin,
      })
    // Older browsers do not know them, nor do they refuse.
    await Promise.allSettled(PERMISSIONS.map(grant))
    await this.#session.send('Page.navigate', { url: url.href })
  }

  reload() {
    return this.#session.send('Page.reload')
  }

  run(script: string): Promise<unknown> {
    return this.#session.evaluate(script, { userGesture: true })
  }

  close() {
    this.page.close()
  }

  /** From now on sends a picture of the page whenever it changes. */
  async reveal(): Promise<void> {
    this.#session.on<{ data: string; sessionId: number }>('Page.screencastFrame', ({ data, sessionId }) => {
      this.emit({ name: 'picture', detail: data })
      this.#session.send('Page.screencastFrameAck', { sessionId }).catch(() => undefined)
    })
    const { width, height, scale } = this.options
    const format = { format: 'jpeg', quality: 85, maxWidth: width * scale, maxHeight: height * scale }
    for (let attempt = 1; ; attempt++) {
      try {
        return void (await this.#session.send('Page.startScreencast', format))
      } catch (error) {
        // Refused while a page change is under way.
        if (attempt === PICTURE_TRIES) throw error
        await wait(PICTURE_RETRY_MS)
      }
    }
  }

  async input({ kind, ...input }: ViewInput): Promise<void> {
    if ('keyCode' in input) {
      const { keyCode, ...key } = input
      await this.#session.send('Input.dispatchKeyEvent', { type: kind, windowsVirtualKeyCode: keyCode, ...key })
    } else {
      const button = kind === 'mousePressed' || kind === 'mouseReleased' ? 'left' : 'none'
      await this.#session.send('Input.dispatchMouseEvent', { type: kind, button, ...input })
    }
  }

  #reportPageChanges() {
    const changed = (frameId: string, url: string) => {
      if (frameId !== this.frameId) return
      this.url = url
      this.emit({ name: 'navigated', detail: { url } })
    }
    this.#session.on<{ frame: { id: string; url: string } }>('Page.frameNavigated', ({ frame }) =>
      changed(frame.id, frame.url),
    )
    this.#session.on<{ frameId: string; url: string }>('Page.navigatedWithinDocument', ({ frameId, url }) =>
      changed(frameId, url),
    )
    this.#session.on('Page.domContentEventFired', () => this.emit({ name: 'ready', detail: { url: this.url } }))
    this.#session.on<{ frameId: string }>('Page.frameStoppedLoading', ({ frameId }) => {
      if (frameId === this.frameId) this.emit({ name: 'stopped', detail: { url: this.url } })
    })
  }

  #reportFailures() {
    const fail = (url: string, error: string) =>
      this.emit({
        name: 'failed',
        detail: { url, code: error === 'net::ERR_ABORTED' ? ABORTED : FAILED, description: error, mainFrame: true },
      })
    this.#session.on<Paused & { type: string }>(
      'Network.requestWillBeSent',
      ({ requestId, frameId, type, request }) => {
        if (type === 'Document' && frameId === this.frameId) this.#mainRequest = { id: requestId, url: request.url }
      },
    )
    this.#session.on<{ requestId: string; errorText: string }>('Network.loadingFailed', ({ requestId, errorText }) => {
      if (requestId === this.#mainRequest.id) fail(this.#mainRequest.url, errorText)
    })
    void this.browser.ended.then(() => {
      const lost = this.url
      this.url = ''
      fail(lost, 'The browser of the view has ended')
    })
  }

  /** Redirects come by here as well; frames and pictures pass. */
  #interceptPageLoads(take: Take) {
    this.#session.on<Paused>('Fetch.requestPaused', ({ requestId, frameId, request }) => {
      const main = frameId === this.frameId
      if (main) this.emit({ name: 'navigated', detail: { url: request.url } })
      const taken = main && take(new URL(request.url))
      const [method, reason] = taken ? ['failRequest', { errorReason: 'Aborted' }] : ['continueRequest', {}]
      this.#session.send(`Fetch.${method}`, { requestId, ...reason }).catch(() => undefined)
    })
    return this.#session.send('Fetch.enable', { patterns: [{ urlPattern: '*', resourceType: 'Document' }] })
  }
}
