import type { CloudItem, RecycleFilter } from '../../../../common/records/cloud'
import { PAGE_SIZE, RemoteList } from './remote-list'

export interface RecycleQuery {
  filter: RecycleFilter
  /** From the top of the bin to the open folder. */
  folders: readonly number[]
  page: number
}

/** The service knows the way to a page only from the one before it. */
export class RecycleBin extends RemoteList<RecycleQuery, CloudItem> {
  /** By page; the first one needs none. */
  #cursors = new Map<number, string>()
  #place = ''

  constructor() {
    super({ filter: 'all', folders: [], page: 1 }, (query) => this.#request(query))
  }

  /** Of what the chosen tab stands for; an open folder says nothing about the rest. */
  get isEmpty(): boolean {
    const { query, total, loading, error } = this.state
    return total === 0 && !loading && !error && query.folders.length === 0
  }

  override forget(): void {
    super.forget()
    this.#cursors = new Map()
  }

  async #request({ filter, folders, page }: RecycleQuery) {
    const folderId = folders.at(-1) ?? 0
    const place = `${filter} ${folderId}`
    if (place !== this.#place) this.#cursors = new Map()
    this.#place = place
    const cursors = this.#cursors
    for (let at = Math.min(page, Math.max(1, ...cursors.keys())); ; at++) {
      const cursor = cursors.get(at)
      const answer = await window.cloud.recycle({
        mediaFilter: filter,
        sortField: 'updateTime',
        sortOrder: 'desc',
        size: PAGE_SIZE,
        ...(cursor && { cursor }),
        ...(folderId > 0 && { folderId }),
      })
      if (!answer.ok) throw new Error(answer.error)
      const { items, fileCount: total, hasMore, nextCursor } = answer.data
      if (nextCursor) cursors.set(at + 1, nextCursor)
      if (at >= page || !hasMore || !nextCursor) return { items, total }
    }
  }
}
