import type { EmbeddedViewElement, EmbeddedViewEvents } from '../../../bridge/embedded-view'
import type { WxPageProbeResult } from '../wechat/page-scripts'
import { WX_QUICK_LOGIN_SCRIPT } from '../wechat/page-scripts'

/** Stands in for the element that the platform defines. The test says what the page in it shows. */
export class FakeEmbeddedView extends HTMLElement implements EmbeddedViewElement {
  /** The last one that a page has opened. */
  static last: FakeEmbeddedView
  opened: string[] = []
  revealed = false
  shows: WxPageProbeResult = { mode: 'loading' }
  hasQuickLogin = true

  open({ url }: { url: string }) {
    FakeEmbeddedView.last = this
    this.opened.push(url)
  }
  reload() {}
  url = async () => this.opened.at(-1) ?? ''
  run = async (script: string) => (script === WX_QUICK_LOGIN_SCRIPT ? this.hasQuickLogin : this.shows)
  reveal() {
    this.revealed = true
  }
  tell<Name extends keyof EmbeddedViewEvents>(name: Name, detail: EmbeddedViewEvents[Name]) {
    this.dispatchEvent(new CustomEvent(name, { detail }))
  }
}

export function defineFakeEmbeddedView(): void {
  if (!customElements.get('embedded-view')) customElements.define('embedded-view', FakeEmbeddedView)
}
