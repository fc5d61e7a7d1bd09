import { FileX } from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { REMIX_TASK_STATUS_FAILED, REMIX_TASK_STATUS_RUNNING } from '../saving/task-view'
import type { OpenTaskPage } from '../saving/use-open-task'
import './page-screens.css'

interface PageScreenProps {
  page: OpenTaskPage
  onHome: () => void
}

/** Stands in place of a task that can't be shown, or not yet. */
export function PageScreen({ page, onHome }: PageScreenProps) {
  const { loading, isMissing, error, view, task } = page
  const { t } = useI18n()
  const { openRemixScriptPage } = useWorkbench()
  if (!task) return null
  const isInWork = view?.taskStatus === REMIX_TASK_STATUS_RUNNING && error === undefined && !isMissing
  if (loading || isInWork)
    return (
      <div className="empty page-message easy-mix-screen" role="status" data-testid="easy-mix-loading">
        <DotsSpinner />
        {t('easyMix.loadingShots')}
        <small>{t('easyMix.loadingShotsHint')}</small>
      </div>
    )
  const home = (
    <Button variant={error === undefined ? 'primary' : 'secondary'} className="empty__retry" onClick={onHome}>
      {t('easyMix.backHome')}
    </Button>
  )
  if (isMissing)
    return (
      <div className="empty page-message easy-mix-screen" data-testid="easy-mix-task-missing">
        <FileX className="i i-32" />
        {t('easyMix.taskMissingTitle')}
        <small>{t('easyMix.taskMissingDesc')}</small>
        {home}
      </div>
    )
  if (error !== undefined)
    return (
      <div className="page-message easy-mix-screen">
        <ErrorState title={error || t('easyMix.toast.loadDetailFailed')} onRetry={page.reload} />
        {home}
      </div>
    )
  if (view?.taskStatus !== REMIX_TASK_STATUS_FAILED)
    return (
      <EmptyState className="page-message" title={t('easyMix.emptyShots')}>
        <Button className="empty__retry" onClick={() => openRemixScriptPage(task.taskId)}>
          {t('easyMix.work.script')}
        </Button>
      </EmptyState>
    )
  return (
    <div className="empty page-message easy-mix-screen">
      {t('easyMix.voiceoverFailed')}
      {home}
    </div>
  )
}
