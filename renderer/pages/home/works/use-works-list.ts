import { useCallback, useEffect, useRef, useState } from 'react'
import type { RemixWork } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { HOME_WORKS_REFRESH_EVENT } from '../../../workbench/home-works-refresh'
import { failureText } from '../failure-text'
import { sortWorksByUpdateTime } from './sort-works'

const PAGE_SIZE = 20
/** The service may need a moment to list what was just made. */
const REFRESH_DELAYS_MS = [300, 1000, 2500, 5000]

export interface WorksFilter {
  /** 0 for the works of every project. */
  catalogId: number
  keyword: string
}

interface Listing {
  /** Newest first, from the first one on. */
  items: readonly RemixWork[]
  total: number
  loading: boolean
  error: string
}
const NOTHING: Listing = { items: [], total: 0, loading: true, error: '' }

export interface WorksList extends Listing {
  reload: (quietly?: boolean) => Promise<void>
  loadMore: () => Promise<void>
  /** Shows a change that the service has made already. */
  change: (work: RemixWork, next?: RemixWork) => void
}

/**
 * The works that the service lists. Every request asks for all that is shown, so that neither a deleted work stays on
 * screen nor one between two pages gets lost. Without a filter nothing is asked for.
 */
export function useWorksList(filter: WorksFilter | null): WorksList {
  const { t } = useI18n()
  const { toast } = useToast()
  const [listing, setListing] = useState(NOTHING)
  const shown = useRef(PAGE_SIZE)
  const lastRequest = useRef(0)
  const loading = useRef(false)
  const { catalogId, keyword } = filter ?? {}

  const ask = useCallback(
    async (size: number, { silent = false, anew = false } = {}) => {
      if (catalogId === undefined) return
      const turn = ++lastRequest.current
      const isLatest = () => turn === lastRequest.current
      if (!silent) {
        loading.current = true
        setListing((now) => ({ ...now, loading: true, error: '' }))
      }
      try {
        const { items, total } = await window.remix.listWorks({ catalogId, keyword, page: 1, size })
        if (!isLatest()) return
        shown.current = size
        setListing({ items: sortWorksByUpdateTime(items), total, loading: false, error: '' })
      } catch (failure) {
        if (silent || !isLatest()) return
        const error = failureText(failure, t('remixWorks.loadFailed'))
        toast(error, { tone: 'error' })
        // What another filter had found must not stand under this one.
        setListing((now) => ({ ...now, ...(anew && { items: [], total: 0 }), loading: false, error }))
      }
      loading.current = false
    },
    [catalogId, keyword, t, toast],
  )

  // biome-ignore lint/correctness/useExhaustiveDependencies: the works of one project never show under another
  useEffect(() => setListing(NOTHING), [catalogId])
  useEffect(() => {
    void ask(PAGE_SIZE, { anew: true })
    return () => void lastRequest.current++
  }, [ask])
  useRefreshes(
    useCallback(() => {
      // A load that runs brings the same.
      if (!loading.current) void ask(shown.current, { silent: true })
    }, [ask]),
  )

  return {
    ...listing,
    reload: (quietly = false) => ask(shown.current, { silent: quietly }),
    loadMore: () => ask(shown.current + PAGE_SIZE),
    change: (work, next) =>
      setListing((now) => ({
        ...now,
        items: now.items.flatMap((item) => (item.taskId === work.taskId ? (next ?? []) : item)),
        total: now.total - (next ? 0 : 1),
      })),
  }
}

/** Asks again when a task was made or opened, and when the user comes back to the window. */
function useRefreshes(refresh: () => void): void {
  useEffect(() => {
    let timers: number[] = []
    const cancel = () => timers.forEach(clearTimeout)
    const refreshOften = () => {
      cancel()
      refresh()
      timers = REFRESH_DELAYS_MS.map((delay) => window.setTimeout(refresh, delay))
    }
    window.addEventListener(HOME_WORKS_REFRESH_EVENT, refreshOften)
    window.addEventListener('focus', refresh)
    return () => {
      cancel()
      window.removeEventListener(HOME_WORKS_REFRESH_EVENT, refreshOften)
      window.removeEventListener('focus', refresh)
    }
  }, [refresh])
}
