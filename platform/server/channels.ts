import type { Channels, Page } from '../desktop'

export type Handler = (page: Page, ...args: never[]) => unknown

/** The application's named requests, one-way messages and pushes. */
export class ChannelTable implements Channels {
  readonly pages = new Set<Page>()
  #handlers = new Map<string, Handler>()
  #listeners = new Map<string, Set<Handler>>()

  handle(channel: string, handler: Handler) {
    if (this.#handlers.has(channel)) throw new Error(`'${channel}' has a handler already`)
    this.#handlers.set(channel, handler)
  }

  listen(channel: string, listener: Handler) {
    const listeners = this.#listeners.get(channel) ?? new Set()
    this.#listeners.set(channel, listeners.add(listener))
    return () => void listeners.delete(listener)
  }

  broadcast(event: string, payload?: unknown) {
    for (const page of this.pages) page.send(event, payload)
  }

  request(page: Page, channel: string, args: unknown[]): unknown {
    const handler = this.#handlers.get(channel)
    if (!handler) throw new Error(`No handler registered for '${channel}'`)
    return handler(page, ...(args as never[]))
  }

  message(page: Page, channel: string, args: unknown[]) {
    for (const listener of [...(this.#listeners.get(channel) ?? [])]) listener(page, ...(args as never[]))
  }
}
