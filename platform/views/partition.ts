import { rm } from 'node:fs/promises'
import path from 'node:path'
import { clearBrowsingData } from '../browser/clear-data'
import { HeadlessBrowser } from '../browser/headless-browser'

/**
 * A storage partition is the profile of a second browser, which runs without a window while views use it. So no frame
 * rule refuses a page, its cookies outlive a restart, and clearing it is deleting a folder.
 */
export class Partition {
  readonly intercepts: ((url: URL) => boolean)[] = []
  readonly #profile: string
  #users = 0
  #browser: Promise<HeadlessBrowser> | undefined
  /** Two browsers must never write to one profile. */
  #free: Promise<unknown> = Promise.resolve()

  constructor(folder: string, name: string) {
    this.#profile = path.join(folder, name.replaceAll(/[^\w-]/g, '_'))
  }

  /** To be given back with `release`. */
  acquire(): Promise<HeadlessBrowser> {
    this.#users++
    this.#browser ??= this.#start()
    return this.#browser
  }

  release() {
    this.#users--
    if (this.#users === 0) this.#stop()
  }

  async clear(): Promise<void> {
    if (!this.#browser) {
      this.#free = this.#free.then(() => rm(this.#profile, { recursive: true, force: true, maxRetries: 5 }))
      await this.#free
      return
    }
    const browser = await this.acquire()
    try {
      const { session, close } = await browser.openPage({ width: 1, height: 1 })
      await clearBrowsingData(session)
      close()
    } finally {
      this.release()
    }
  }

  async #start(): Promise<HeadlessBrowser> {
    await this.#free
    const browser = await HeadlessBrowser.start(this.#profile)
    void browser.ended.then(() => this.#forget(browser))
    return browser
  }

  async #forget(browser: HeadlessBrowser) {
    if ((await this.#browser) === browser) this.#browser = undefined
  }

  #stop() {
    const browser = this.#browser
    this.#browser = undefined
    this.#free = Promise.all([this.#free, browser?.then((running) => running.close())]).catch(() => undefined)
  }
}
