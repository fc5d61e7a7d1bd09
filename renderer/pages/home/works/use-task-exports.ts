import { useCallback, useEffect, useState } from 'react'
import type { RemixExport } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { failureText } from '../failure-text'

interface Listing {
  exports?: readonly RemixExport[]
  error?: string
}

/** The films that were made from a task; nothing as long as they are on their way. */
export function useTaskExports(taskId: number): Listing & { reload: (quietly: boolean) => void } {
  const { t } = useI18n()
  const [listing, setListing] = useState<Listing>({})
  const [request, setRequest] = useState({})
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request asks once
  useEffect(() => {
    let current = true
    window.remix.listTaskExports(taskId).then(
      (exports) => current && setListing({ exports }),
      (failure) => current && setListing({ error: failureText(failure, t('remixExports.loadFailed')) }),
    )
    return () => {
      current = false
    }
  }, [taskId, request, t])
  const reload = useCallback((quietly: boolean) => {
    if (!quietly) setListing({})
    setRequest({})
  }, [])
  return { ...listing, reload }
}
