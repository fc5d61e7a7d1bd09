import type { EmbeddedViewElement, EmbeddedViewEvents } from '../../../bridge/embedded-view'
import { isWxCallbackUrl, parseWxCallbackUrl, type WxGrant } from '../../../common/wechat-login'
import { WX_PAGE_PROBE_SCRIPT, type WxPageProbeResult } from './page-scripts'

const PROBE_EVERY_MS = 1000
const CAPTURE_LIMIT_MS = 8000
const RELOAD_PAUSE_MS = 400
const MOST_RELOADS = 2
/** A little less than the provider gives it. */
const QR_LIFETIME_MS = 4 * 60_000
const ABORTED = -3

/** What can be drawn of the provider's page. */
export type WxPageState =
  | { mode: 'loading' }
  | { mode: 'qr-image'; src: string }
  | { mode: 'quick-login'; avatar: string; nickname: string }
  /** Nothing known was found in it: the page itself has to be shown. */
  | { mode: 'revealed' }
  | { mode: 'failed' }

export interface WxPageOwner {
  show(state: WxPageState): void
  take(grant: WxGrant): void
  /** The QR code no longer serves. */
  renew(): void
  /** A grant is being exchanged; until that has ended the page does not matter. */
  isBusy(): boolean
}

/** Loads one address of the provider's login page in an unseen view, and tells what the page shows. */
export class WxPageView {
  #state: WxPageState = { mode: 'loading' }
  #reloads = 0
  #expired = false
  readonly #ended = new AbortController()
  readonly #timers = new Set<number>()

  constructor(
    private readonly view: EmbeddedViewElement,
    private readonly page: { url: string; partition: string },
    private readonly owner: WxPageOwner,
  ) {
    this.#on('navigated', ({ url }) => this.#takeGrant(url))
    this.#on('ready', () => this.#probe())
    this.#on('stopped', () => this.#probe())
    this.#on('failed', (failure) => this.#failed(failure))
    this.#after(PROBE_EVERY_MS, () => this.#keepProbing())
    this.#after(CAPTURE_LIMIT_MS, () => this.#checkCaptured())
    this.#after(QR_LIFETIME_MS, () => !this.owner.isBusy() && this.owner.renew())
    this.#load()
  }

  end(): void {
    this.#ended.abort()
    for (const timer of this.#timers) window.clearTimeout(timer)
  }

  #on<Name extends keyof EmbeddedViewEvents>(name: Name, act: (detail: EmbeddedViewEvents[Name]) => void) {
    const listen = (event: Event) => act((event as CustomEvent<EmbeddedViewEvents[Name]>).detail)
    this.view.addEventListener(name, listen, { signal: this.#ended.signal })
  }

  #after(milliseconds: number, act: () => void) {
    const timer = window.setTimeout(() => {
      this.#timers.delete(timer)
      act()
    }, milliseconds)
    this.#timers.add(timer)
  }

  #load() {
    // The provider's page serves desktop browsers; one without a window calls itself otherwise.
    this.view.open({ ...this.page, userAgent: navigator.userAgent.replace('Headless', '') })
  }

  #show(state: WxPageState) {
    if (JSON.stringify(state) === JSON.stringify(this.#state)) return
    this.#state = state
    if (state.mode === 'revealed') this.view.reveal()
    this.owner.show(state)
  }

  #takeGrant(url: string) {
    const grant = parseWxCallbackUrl(url)
    if (grant) this.owner.take(grant)
  }

  #keepProbing() {
    this.#after(PROBE_EVERY_MS, () => this.#keepProbing())
    this.#probe()
  }

  async #probe() {
    if (this.owner.isBusy()) return
    // Between two pages there is nothing to ask.
    const answer = (await this.view.run(WX_PAGE_PROBE_SCRIPT).catch(() => undefined)) as WxPageProbeResult | undefined
    if (!answer || this.#ended.signal.aborted || this.owner.isBusy()) return
    if (answer.mode === 'button') this.#show({ mode: 'quick-login', avatar: answer.avatar, nickname: answer.nickname })
    if (answer.mode === 'qr') this.#show({ mode: 'qr-image', src: answer.src })
    if (answer.mode === 'expired' && !this.#expired) {
      this.#expired = true
      this.owner.renew()
    }
  }

  #failed({ url, code, mainFrame }: EmbeddedViewEvents['failed']) {
    const own = !url || URL.parse(url)?.href === URL.parse(this.page.url)?.href
    if (!mainFrame || code === ABORTED || isWxCallbackUrl(url) || !own) return
    this.#reloads++
    if (this.#reloads > MOST_RELOADS) this.#show({ mode: 'failed' })
    else this.#after(RELOAD_PAUSE_MS, () => this.#load())
  }

  #checkCaptured() {
    if (this.owner.isBusy() || this.#state.mode !== 'loading') return
    if (this.#reloads >= MOST_RELOADS) return this.#show({ mode: 'revealed' })
    this.#reloads++
    this.#load()
    this.#after(CAPTURE_LIMIT_MS, () => this.#checkCaptured())
  }
}
