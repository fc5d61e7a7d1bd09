import { useEffect, useState } from 'react'
import type { RemixExport } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { failureText } from '../failure-text'

/** The films that were made from a task; nothing as long as they are on their way. */
export function useTaskExports(taskId: number): { exports?: readonly RemixExport[]; error?: string } {
  const { t } = useI18n()
  const [state, setState] = useState<{ exports?: readonly RemixExport[]; error?: string }>({})
  useEffect(() => {
    let current = true
    setState({})
    window.remix.listTaskExports(taskId).then(
      (exports) => current && setState({ exports }),
      (failure) => current && setState({ error: failureText(failure, t('remixExports.loadFailed')) }),
    )
    return () => {
      current = false
    }
  }, [taskId, t])
  return state
}
