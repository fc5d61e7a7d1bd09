// What a browser does by habit and an application's window must not, and what the main side must hear of the window.
import type { PageBridge } from '../page-bridge'

const FUNCTION_KEYS = /^f(1|3|5|6|7|12)$/
const COMMAND_KEYS = '+-=0_rpfgnthjuows'
const SHIFTED_COMMAND_KEYS = 'icn'
const RESIZE_PAUSE_MS = 150

/** Reload, zoom, print, find, new window, developer tools. */
export function silenceBrowserKeys() {
  const mac = /^Mac/.test(navigator.platform)
  addEventListener('keydown', (event) => {
    const key = event.key.toLowerCase()
    const keys = event.shiftKey ? COMMAND_KEYS + SHIFTED_COMMAND_KEYS : COMMAND_KEYS
    const command = (mac ? event.metaKey : event.ctrlKey) && key.length === 1 && keys.includes(key)
    // Clearing of browsing data, and the browser's task manager.
    const ownWindow = event.shiftKey && (key === 'escape' || ((event.ctrlKey || event.metaKey) && key === 'delete'))
    const history = event.altKey && /^arrow(left|right)$/.test(key)
    if (command || history || ownWindow || FUNCTION_KEYS.test(key)) event.preventDefault()
  })
}

/** Texts keep their menu with copy and paste; everything else would offer reload and "open in new tab". */
export function silenceBrowserMenu() {
  addEventListener('contextmenu', (event) => {
    const [target] = event.composedPath()
    const editable = target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'))
    if (!editable && !getSelection()?.toString()) event.preventDefault()
  })
}

export function preventZoom() {
  const prevent = (event: WheelEvent) => {
    if (event.ctrlKey) event.preventDefault()
  }
  addEventListener('wheel', prevent, { passive: false })
}

/** Makes the browser ask before it closes the window; the main side answers. The page's own reload goes through. */
export function holdBackClose() {
  let leaving = false
  navigation.addEventListener('navigate', () => {
    leaving = true
    setTimeout(() => {
      leaving = false
    })
  })
  addEventListener('beforeunload', (event) => {
    if (!leaving) event.preventDefault()
  })
}

/** Chromium's browsers tell where the usable part of the screen begins as well. */
type WholeScreen = Screen & { availLeft: number; availTop: number }

export function reportWindow(send: PageBridge['send']) {
  const { availLeft: left, availTop: top, availWidth: width, availHeight: height } = screen as WholeScreen
  send('platform:opened', { left, top, width, height })
  addEventListener('fullscreenchange', () => send('platform:full-screen', Boolean(document.fullscreenElement)))
  let pause: ReturnType<typeof setTimeout> | undefined
  addEventListener('resize', () => {
    clearTimeout(pause)
    pause = setTimeout(() => {
      send('platform:resized', { width: screen.availWidth, height: screen.availHeight })
    }, RESIZE_PAUSE_MS)
  })
}
