import { type ComponentType, useCallback, useEffect, useState } from 'react'
import { PageLoading } from '../ui/kit/page-loading'
import { ErrorState } from '../ui/kit/states'

/** The code of a page, fetched once. A failed fetch is tried again at the next call. */
export class PageSource<Props extends object> {
  loaded: ComponentType<Props> | undefined
  #loading: Promise<ComponentType<Props>> | undefined

  constructor(private readonly fetchPage: () => Promise<ComponentType<Props>>) {}

  load(): Promise<ComponentType<Props>> {
    this.#loading ??= this.#fetch()
    return this.#loading
  }

  async #fetch() {
    try {
      this.loaded = await this.fetchPage()
      return this.loaded
    } catch (failure) {
      this.#loading = undefined
      throw failure
    }
  }
}

interface FetchedPageProps<Props extends object> {
  source: PageSource<Props>
  props: Props
}

export function FetchedPage<Props extends object>({ source, props }: FetchedPageProps<Props>) {
  const [Page, setPage] = useState(() => source.loaded)
  const [failed, setFailed] = useState(false)
  const load = useCallback(
    (quietly: boolean) => {
      if (!quietly) setFailed(false)
      source.load().then(
        (page) => setPage(() => page),
        () => setFailed(true),
      )
    },
    [source],
  )
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked for once
  useEffect(() => {
    if (!Page) load(false)
  }, [load])
  if (Page) return <Page {...props} />
  return failed ? <ErrorState className="page-message" onRetry={load} /> : <PageLoading />
}
