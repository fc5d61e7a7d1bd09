import { objects } from '../../bridge/objects'
import type { MainWindow } from '../../platform/desktop'
import { listen, sendTo } from './channels'
import { desktop } from './desktop'
import { dialogs } from './dialogs'

const SHOWN_WITHIN_MS = 2000
const ANSWERED_WITHIN_MS = 6000
const QUESTION = {
  title: '确认退出',
  message: '确定要退出Nimbrel吗？',
  detail: '正在进行的导出 / 合成任务会被中断，已保存的项目不受影响。',
  yes: '退出',
  no: '取消',
}

const NO_ANSWER = {
  title: '没有响应',
  message: 'Nimbrel没有响应，要关闭它吗？',
  detail: '最近几秒的修改可能还没有保存。',
  yes: '关闭',
  no: '继续等待',
}

interface Area {
  x: number
  y: number
  width: number
  height: number
}
export const isPointInsideBounds = (point: { x: number; y: number }, { x, y, width, height }: Area): boolean =>
  point.x >= x && point.x < x + width && point.y >= y && point.y < y + height

/**
 * Holds a closing window until its page has saved, and until the user has agreed where a question is due.
 * Asking: the page's dialog, or the system's when the page does not show one in time. Saving: no question, only the page's hooks.
 */
export class CloseHandshake {
  #state: 'open' | 'asking' | 'saving' | 'closing' = 'open'
  #window: MainWindow | undefined
  #shownTimer: NodeJS.Timeout | undefined
  #answerTimer: NodeJS.Timeout | undefined
  readonly #isQuitting: () => boolean

  constructor(isQuitting: () => boolean) {
    this.#isQuitting = isQuitting
  }

  attach(window: MainWindow): void {
    this.#window = window
    const stopListening = [
      listen(objects.api.closeDialogShown, (page) => {
        if (page === window.page) clearTimeout(this.#shownTimer)
      }),
      listen(objects.api.respondClose, (page, confirmed) => {
        if (page === window.page) this.#takeAnswer(confirmed === true)
      }),
    ]
    window.onSilent(() => {
      if (this.#state !== 'open') return
      this.#state = 'asking'
      void this.#askBySystem(NO_ANSWER)
    })
    window.onCrash(() => {
      if (this.#state === 'saving') this.#close()
      // The question went with the page; the next close asks again.
      else if (this.#state === 'asking') this.#reopen()
    })
    window.onClosed(() => {
      this.#stopTimers()
      for (const stop of stopListening) stop()
    })
  }

  /** Answers at once, as the shell needs it; the window closes later by itself when it may. */
  mayClose(): boolean {
    if (this.#state === 'closing' || !this.#window) return true
    void this.#decide(this.#window)
    return false
  }

  /** Closes without a question, once the page's hooks have run. */
  closeUnasked(): void {
    if (this.#state === 'saving' || this.#state === 'closing') return
    this.#state = 'saving'
    this.#stopTimers()
    if (!this.#window?.isPageConnected()) {
      this.#close()
      return
    }
    this.#requestClose({ ask: false }, () => this.#close())
    this.#answerTimer = setTimeout(() => this.#close(), ANSWERED_WITHIN_MS)
  }

  async #decide(window: MainWindow): Promise<void> {
    if (this.#isQuitting() || !(await isPointerInside(window))) this.closeUnasked()
    else if (this.#state === 'open') this.#ask()
  }

  #ask(): void {
    this.#state = 'asking'
    if (!this.#window?.isPageConnected()) void this.#askBySystem()
    else this.#requestClose({ ask: true }, () => void this.#askBySystem())
  }

  async #askBySystem(question = QUESTION): Promise<void> {
    const leaves = await dialogs.confirm(question).catch(() => false)
    // A page that was only slow still gets to save.
    if (leaves) this.closeUnasked()
    else if (this.#state === 'asking') this.#state = 'open'
  }

  #requestClose(request: { ask: boolean }, onSilence: () => void): void {
    if (this.#window) sendTo(this.#window.page, objects.api.onCloseRequest, request)
    this.#shownTimer = setTimeout(onSilence, SHOWN_WITHIN_MS)
  }

  #takeAnswer(confirmed: boolean): void {
    if (confirmed) this.#close()
    else if (this.#state === 'asking') this.#reopen()
  }

  #reopen(): void {
    this.#stopTimers()
    this.#state = 'open'
  }

  #close(): void {
    this.#stopTimers()
    if (this.#state === 'closing') return
    this.#state = 'closing'
    this.#window?.close()
  }

  #stopTimers(): void {
    clearTimeout(this.#shownTimer)
    clearTimeout(this.#answerTimer)
  }
}

/** An unreadable position counts as inside, so that the question is asked. */
async function isPointerInside(window: MainWindow): Promise<boolean> {
  try {
    const pointer = await desktop().pointerPosition()
    return !pointer || isPointInsideBounds(pointer, await window.bounds())
  } catch {
    return true
  }
}
