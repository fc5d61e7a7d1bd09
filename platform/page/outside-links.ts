import type { PageBridge } from '../page-bridge'

const INSIDE = /^(blob|data|javascript):/i

function followsInPlace(link: HTMLAnchorElement, event: MouseEvent): boolean {
  const plainClick = event.button === 0 && !event.ctrlKey && !event.metaKey && !event.shiftKey
  return plainClick && (!link.target || link.target === '_self') && new URL(link.href).origin === location.origin
}

/** New windows and pages of others open in the system's browser, never in the application. */
export function sendLinksOutside(send: PageBridge['send']) {
  const open = (address: string | URL) => {
    const url = URL.parse(address, location.href)
    if (url && !INSIDE.test(url.protocol)) send('platform:open-outside', url.href)
  }
  window.open = (address) => {
    if (address) open(address)
    return null
  }
  const follow = (event: MouseEvent) => {
    if (event.defaultPrevented) return
    const link = event.composedPath().find((node) => node instanceof HTMLAnchorElement)
    if (!link?.href || INSIDE.test(link.href) || link.hasAttribute('download') || followsInPlace(link, event)) return
    event.preventDefault()
    open(link.href)
  }
  // Scripts and forms that would lead the window away.
  navigation.addEventListener('navigate', (event) => {
    const url = new URL(event.destination.url)
    if (url.origin === location.origin || INSIDE.test(url.protocol) || event.downloadRequest !== null) return
    event.preventDefault()
    open(url)
  })
  addEventListener('click', follow)
  addEventListener('auxclick', (event) => {
    if (event.button === 1) follow(event)
  })
}
