import type { Session } from '../browser/connection'

interface Property {
  name: string
  value?: { objectId?: string }
}

/** Reaches the functions of `page/door.ts`, which no other script can. */
export class PageDoor {
  #batches = 0

  constructor(
    private readonly page: Session,
    private readonly event: string,
  ) {}

  /** The browser's own dialog; the paths that were chosen. */
  pickFiles(accept: string, multiple: boolean): Promise<string[]> {
    return this.page.evaluate(this.#inside(`door.pickFiles(${JSON.stringify(accept)}, ${multiple})`), {
      userGesture: true,
    })
  }

  /** PNG, as Base64. */
  clipboardImage(): Promise<string | undefined> {
    return this.page.evaluate(this.#inside('door.clipboardImage()'))
  }

  /** Real paths of files that the page holds under `batch`; "" where there is none. */
  async filePaths(batch: number): Promise<string[]> {
    const objectGroup = `paths-${++this.#batches}`
    try {
      const objectId = await this.page.evaluateHandle(this.#inside(`door.files(${Number(batch)})`), objectGroup)
      const { result } = await this.page.send<{ result: Property[] }>('Runtime.getProperties', {
        objectId,
        ownProperties: true,
      })
      const files = result.filter(({ name }) => /^\d+$/.test(name))
      return await Promise.all(files.map(({ value }) => this.#pathOf(value?.objectId)))
    } finally {
      this.page.send('Runtime.releaseObjectGroup', { objectGroup }).catch(() => undefined)
    }
  }

  async #pathOf(objectId: string | undefined): Promise<string> {
    try {
      return (await this.page.send<{ path: string }>('DOM.getFileInfo', { objectId })).path
    } catch {
      return ''
    }
  }

  #inside(call: string) {
    return `(() => { const door = {}; dispatchEvent(new CustomEvent(${JSON.stringify(this.event)}, { detail: door })); return ${call} })()`
  }
}
