import type { Session } from '../browser/connection'
import type { RunningBrowser } from '../browser/start-browser'
import type { MainWindow } from '../desktop'
import type { ConnectedPage } from '../server/connected-page'
import { BOOT_PATH } from '../server/loopback-server'
import { Signal } from '../signal'
import type { SilenceWatch } from './silence-watch'
import type { WindowFrame } from './window-frame'

interface Crash {
  reason: string
  exitCode: number
}
interface DialogOpening {
  type: 'alert' | 'confirm' | 'prompt' | 'beforeunload'
  hasBrowserHandler: boolean
}
interface Parts {
  browser: RunningBrowser
  session: Session
  targetId: string
  frame: WindowFrame
  page: ConnectedPage
  silence: SilenceWatch
  mayClose(): boolean
}

/** The application's window: one browser process with one page. */
export class BrowserWindow implements MainWindow {
  readonly page: ConnectedPage
  readonly session: Session
  /** Resolves when the browser's process has gone. */
  readonly closed: Promise<void>
  #browser: RunningBrowser
  #frame: WindowFrame
  #silence: SilenceWatch
  #closing = false
  #loaded = false
  #mayClose: () => boolean
  #firstLoad = new Signal()
  #crashed = new Signal<Crash>()

  constructor({ browser, session, targetId, frame, page, silence, mayClose }: Parts) {
    this.page = page
    this.session = session
    this.#browser = browser
    this.#frame = frame
    this.#silence = silence
    this.#mayClose = mayClose
    this.#answerDialogs()
    const root = browser.connection.browser
    root.on<{ targetId: string; status: string; errorCode: number }>('Target.targetCrashed', (crash) => {
      if (crash.targetId === targetId) this.#crashed.emit({ reason: crash.status, exitCode: crash.errorCode })
    })
    // On macOS a browser outlives its last window.
    root.on<{ targetId: string }>('Target.targetDestroyed', (gone) => {
      if (gone.targetId === targetId) void browser.close()
    })
    this.closed = browser.ended.then((exitCode) => {
      silence.end()
      if (!this.#closing && exitCode !== 0) this.#crashed.emit({ reason: 'browser-ended', exitCode })
    })
  }

  /** Starts only when the caller has the window, so that the page's first requests find it. */
  load(url: string) {
    const { origin } = new URL(url)
    let isShown = false
    this.session.on<{ frame: { url: string; parentId?: string } }>('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return
      const { origin: from, pathname } = new URL(frame.url)
      // The window may still be busy with the blank page that it starts with.
      isShown = from === origin && pathname !== BOOT_PATH
      // A page that was never used would be closed without asking.
      this.session.evaluate('1', { userGesture: true }).catch(() => undefined)
    })
    this.session.on('Page.loadEventFired', () => {
      if (this.#loaded || !isShown) return
      this.#loaded = true
      // Back would lead to the blank page that the window started with.
      this.session.send('Page.resetNavigationHistory').catch(() => undefined)
      this.#firstLoad.emit()
    })
    setImmediate(() => this.session.send('Page.navigate', { url }).catch(console.error))
  }

  isPageConnected() {
    return this.page.isConnected()
  }
  async bounds() {
    const { left, top, width, height } = await this.#frame.bounds()
    return { x: left, y: top, width, height }
  }
  toggleMaximize() {
    return this.#frame.toggleMaximize()
  }
  /** The system draws the title bar. */
  setCaptionOverlay() {}
  restoreAndFocus() {
    return this.#frame.restoreAndFocus()
  }

  /** The browser keeps hundreds of megabytes of decoded pictures for as long as the machine does not run short. */
  spareMemory() {
    // Only "critical" makes it let go of them all. It would stay as sparing as that until it hears of a milder state.
    for (const level of ['critical', 'moderate'])
      this.#browser.connection.browser.send('Memory.simulatePressureNotification', { level }).catch(() => undefined)
  }

  /** A close that the application may hold back, as the user's. */
  requestClose() {
    if (this.#closing || this.#mayClose()) this.close()
  }
  close() {
    this.#closing = true
    void this.#browser.close()
  }
  onClosed(listener: () => void) {
    void this.closed.then(listener)
  }
  onFirstLoad(listener: () => void) {
    if (this.#loaded) listener()
    else this.#firstLoad.on(listener)
  }
  onSilent(listener: () => void) {
    this.#silence.onSilent(listener)
  }
  onCrash(listener: (crash: Crash) => void) {
    this.#crashed.on(listener)
  }

  /** A page holds every close back; the browser then asks, and the answer comes before the question is drawn. */
  #answerDialogs() {
    this.session.on<DialogOpening>('Page.javascriptDialogOpening', ({ type, hasBrowserHandler }) => {
      if (type !== 'beforeunload' && hasBrowserHandler) return
      if (type === 'beforeunload') this.#closing ||= this.#mayClose()
      const accept = type === 'beforeunload' && this.#closing
      this.session.send('Page.handleJavaScriptDialog', { accept }).catch(() => undefined)
    })
  }
}
