import path from 'node:path'
import type { Page, WebViews } from '../desktop'
import type { ViewEvent, ViewInput, ViewOptions } from '../embedded-view-messages'
import type { Handler } from '../server/channels'
import { EmbeddedView } from './embedded-view'
import { Partition } from './partition'

interface OpenView {
  partition: Partition
  view: Promise<EmbeddedView>
}

/** The pages' `<embedded-view>` elements, each under an id that its page chose. */
export class EmbeddedViews implements WebViews {
  #partitions = new Map<string, Partition>()
  #views = new Map<string, OpenView>()

  constructor(private readonly dataFolder: string) {}

  intercept(partition: string, take: (url: URL) => boolean) {
    this.#partition(partition).intercepts.push(take)
  }
  clear(partition: string) {
    return this.#partition(partition).clear()
  }

  readonly services: Record<string, Handler> = {
    'platform:view-open': (page, id: string, options: ViewOptions) => this.#open(page, id, options),
    'platform:view-close': (_page, id: string) => this.#close(id),
    'platform:view-url': async (_page, id: string) => (await this.#views.get(id)?.view)?.url ?? '',
    'platform:view-reload': async (_page, id: string) => (await this.#view(id)).reload(),
    'platform:view-run': async (_page, id: string, script: string) => (await this.#view(id)).run(script),
    'platform:view-reveal': async (_page, id: string) => (await this.#view(id)).reveal(),
    'platform:view-input': async (_page, id: string, input: ViewInput) =>
      (await this.#views.get(id)?.view)?.input(input),
  }

  /** When their page has gone. */
  closeAll() {
    for (const id of this.#views.keys()) this.#close(id)
  }

  #partition(name: string): Partition {
    const known = this.#partitions.get(name) ?? new Partition(path.join(this.dataFolder, 'partitions'), name)
    this.#partitions.set(name, known)
    return known
  }

  #view(id: string): Promise<EmbeddedView> {
    const view = this.#views.get(id)?.view
    if (!view) throw new Error('The view is not open')
    return view
  }

  async #open(page: Page, id: string, options: ViewOptions) {
    const previous = this.#views.get(id)
    const partition = this.#partition(options.partition)
    const emit = (event: ViewEvent) => {
      if (this.#views.get(id)?.view === view) page.send('platform:view-event', { id, ...event })
    }
    const take = (url: URL) => partition.intercepts.some((intercept) => intercept(url))
    const view = partition.acquire().then((browser) => EmbeddedView.open(browser, options, take, emit))
    this.#views.set(id, { partition, view })
    // Not earlier: a browser ends with its last page.
    const ready = view.finally(() => previous && this.#release(previous))
    try {
      await (await ready).load(options.url)
    } catch (error) {
      const detail = { url: options.url, code: -2, description: String(error), mainFrame: true }
      emit({ name: 'failed', detail })
    }
  }

  #close(id: string) {
    const open = this.#views.get(id)
    this.#views.delete(id)
    if (open) this.#release(open)
  }

  async #release({ partition, view }: OpenView) {
    await view.then(
      (opened) => opened.close(),
      () => undefined,
    )
    partition.release()
  }
}
