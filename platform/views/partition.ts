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
      const cleared = this.#free.then(() => rm(this.#profile, { recursive: true, force: true, maxRetries: 5 }))
      this.#free = cleared.catch(() => undefined)
      return cleared
    }
    const acquired = this.acquire()
    try {
      const browser = await acquired
      const { session, close } = await browser.openPage({ width: 1, height: 1 })
      await clearBrowsingData(session)
      close()
    } finally {
      this.release()
    }
  }

  #start(): Promise<HeadlessBrowser> {
    const starting = this.#free.then(() => HeadlessBrowser.start(this.#profile))
    const forget = () => {
      if (this.#browser === starting) this.#browser = undefined
    }
    // One that could not be started must not keep the next view from trying again.
    starting.then((browser) => browser.ended).then(forget, forget)
    return starting
  }

  #stop() {
    const browser = this.#browser
    this.#browser = undefined
    this.#free = Promise.all([this.#free, browser?.then((running) => running.close())]).catch(() => undefined)
  }
}
