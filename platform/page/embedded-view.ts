import type { ViewEvent } from '../embedded-view-messages'
import type { EmbeddedViewElement, PageBridge } from '../page-bridge'
import { forwardInput } from './view-input'

type OpenOptions = Parameters<EmbeddedViewElement['open']>[0]
const EDGE = 280

/** Defines `<embedded-view>`. The page itself runs on the main side; here are its picture and the user's hands. */
export function defineEmbeddedView({ invoke, send, on }: Pick<PageBridge, 'invoke' | 'send' | 'on'>) {
  const open = new Map<string, (event: ViewEvent) => void>()
  on('platform:view-event', (payload) => {
    const { id, ...event } = payload as ViewEvent & { id: string }
    open.get(id)?.(event)
  })

  class EmbeddedView extends HTMLElement implements EmbeddedViewElement {
    readonly #id = crypto.randomUUID()
    readonly #picture = new Image()
    #size = { width: EDGE, height: EDGE }
    #revealed = false

    constructor() {
      super()
      this.#picture.draggable = false
      this.#picture.hidden = true
      this.#picture.style.cssText = 'width:100%;height:100%'
      this.attachShadow({ mode: 'closed' }).append(this.#picture)
    }

    open({ url, partition, userAgent }: OpenOptions) {
      this.#picture.hidden = true
      this.#size = { width: this.offsetWidth || EDGE, height: this.offsetHeight || EDGE }
      const options = { url, partition, userAgent, ...this.#size, scale: devicePixelRatio }
      open.set(this.#id, (event) => this.#receive(event))
      invoke('platform:view-open', this.#id, options).catch(reportError)
    }
    reload() {
      invoke('platform:view-reload', this.#id).catch(reportError)
    }
    url() {
      return invoke('platform:view-url', this.#id) as Promise<string>
    }
    run(script: string) {
      return invoke('platform:view-run', this.#id, script)
    }

    reveal() {
      invoke('platform:view-reveal', this.#id).catch(reportError)
      if (this.#revealed) return
      this.#revealed = true
      this.tabIndex = 0
      forwardInput(
        this,
        () => this.#size,
        (input) => send('platform:view-input', this.#id, input),
      )
    }

    disconnectedCallback() {
      open.delete(this.#id)
      send('platform:view-close', this.#id)
    }

    #receive(event: ViewEvent) {
      if (event.name !== 'picture')
        return void this.dispatchEvent(new CustomEvent(event.name, { detail: event.detail }))
      this.#picture.src = `data:image/jpeg;base64,${event.detail}`
      this.#picture.hidden = false
    }
  }
  customElements.define('embedded-view', EmbeddedView)
}
