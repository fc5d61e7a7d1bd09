import { formatAppErrorMessage } from '../../../../common/errors'
import { Store } from '../../../ui/store'

export const PAGE_SIZE = 20
export const pageCount = (total: number): number => Math.max(1, Math.ceil(total / PAGE_SIZE))

export interface ListAnswer<Item> {
  items: readonly Item[]
  total: number
}

export interface RemoteListState<Query, Item> extends ListAnswer<Item> {
  /** What the items are the answer to. */
  query: Query
  loading: boolean
  /** Why the last request failed. What is shown may be older then. */
  error: string
  /** Another number whenever something else is shown, so that what was selected can be forgotten. */
  visit: number
  /** When the last request that was answered or failed was sent, by `performance.now()`. */
  askedAt: number
}

export interface LoadOptions {
  /** Changes what is shown without a word: no loading state, and selections stay. */
  silent?: boolean
  /** When it fails, the list that was on screen stays. */
  orStay?: boolean
}

interface Request<Query> extends Required<LoadOptions> {
  query: Query
}

/** One page of a list that the service keeps. Only the answer to the latest request is ever shown. */
export class RemoteList<Query extends { page: number }, Item extends { id: number }> extends Store<
  RemoteListState<Query, Item>
> {
  readonly #ask: (query: Query) => Promise<ListAnswer<Item>>
  readonly #answers = new Map<string, ListAnswer<Item>>()
  #request: Request<Query> | null = null

  constructor(query: Query, ask: (query: Query) => Promise<ListAnswer<Item>>) {
    super({ query, items: [], total: 0, loading: true, error: '', visit: 0, askedAt: 0 })
    this.#ask = ask
  }

  /** Answers why it failed; nothing when it did not, or when a later request has taken its place. */
  async load(change: Partial<Query> = {}, { silent = false, orStay = false }: LoadOptions = {}): Promise<string> {
    const waiting = this.#request
    // A quiet refresh must not swallow the place that the user has just asked for.
    const request: Request<Query> = {
      query: { ...(waiting?.query ?? this.state.query), ...change },
      silent: silent && (waiting?.silent ?? true),
      orStay: orStay || (waiting?.orStay ?? false),
    }
    this.#request = request
    const before = this.state
    const known = this.#answers.get(JSON.stringify(request.query))
    if (known) this.#show(request, known)
    if (!request.silent) this.set({ loading: true })
    const askedAt = performance.now()
    try {
      const answer = await this.#ask(request.query)
      if (this.#request !== request) return ''
      this.#request = null
      if (!answer.items.length && answer.total > 0 && request.query.page > 1)
        return this.load({ ...request.query, page: pageCount(answer.total) }, request)
      this.#answers.set(JSON.stringify(request.query), answer)
      this.set({ askedAt })
      this.#show(known ? { ...request, silent: true } : request, answer)
      return ''
    } catch (failure) {
      if (this.#request !== request) return ''
      this.#request = null
      const error = formatAppErrorMessage(failure)
      this.set({ askedAt })
      this.#fail(request, before, error)
      return error
    }
  }

  #show({ query, silent }: Request<Query>, { items, total }: ListAnswer<Item>): void {
    const visit = this.state.visit + (silent ? 0 : 1)
    this.set({ query, items, total, visit, error: '', loading: false })
  }

  #fail({ query, silent, orStay }: Request<Query>, before: RemoteListState<Query, Item>, error: string): void {
    const isSame = JSON.stringify(query) === JSON.stringify(before.query)
    const { items, total, visit } = before
    if (isSame || orStay)
      this.set({ query: before.query, items, total, error: isSame || silent ? error : before.error, loading: false })
    // The old entries would be wrong under the new heading.
    else this.set({ query, items: [], total: 0, visit: visit + 1, error, loading: false })
  }

  /** Shows a change that the service has made already; the next answer brings the rest. */
  change(edit: (item: Item) => Item | undefined): void {
    const items = this.state.items.flatMap((item) => edit(item) ?? [])
    this.set({ items, total: this.state.total - (this.state.items.length - items.length) })
  }

  /** Earlier answers no longer hold. */
  forget(): void {
    this.#answers.clear()
  }
}
