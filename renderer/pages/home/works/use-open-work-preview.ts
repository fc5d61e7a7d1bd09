import type { RemixWork } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { useToast } from '../../../ui/toast/toast'
import { failureText } from '../failure-text'

/** Hands the project of a work to the preview of its variants, or says what it lacks. */
export function useOpenWorkPreview() {
  const { t } = useI18n()
  const { toast } = useToast()
  const { tryRunGuarded } = useGuardedAction()
  return (work: RemixWork) =>
    tryRunGuarded(async () => {
      try {
        const { openWorkPreview } = await import('./open-work-preview')
        const refusal = await openWorkPreview(work)
        if (refusal) toast(refusal, { tone: 'warning' })
      } catch (failure) {
        toast(failureText(failure, t('remixWorks.loadFailed')), { tone: 'error' })
      }
    })
}
