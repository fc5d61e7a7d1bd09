import { useState } from 'react'
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { Button } from '../../../ui/kit/button'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../document/ask'
import { QueueCard } from './queue-card'
import './queue-column.css'
import type { CloneQueue } from './use-clone-queue'

interface QueueColumnProps {
  queue: CloneQueue
  selectedId: number
  downloading: readonly number[]
  onOpen: (task: CloneTask) => void
  onDownload: (task: CloneTask) => void
}

/** The user's latest tasks. */
export function QueueColumn({ queue, selectedId, downloading, ...actions }: QueueColumnProps) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [deleting, setDeleting] = useState<CloneTask | null>(null)
  const { tasks, error, load } = queue

  const clear = async () => {
    try {
      await window.clone.clear()
      await load()
      toast(t('aiFilm.toast.clearedQueue'), { tone: 'success' })
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.clearFailed'))
    }
  }
  return (
    <aside className="replicate-queue">
      <header>
        <h2>{t('aiFilm.recent.title')}</h2>
        {tasks && tasks.length > 0 && (
          <Button variant="ghost" size="sm" onClick={() => void clear()}>
            {t('aiFilm.recent.clear')}
          </Button>
        )}
      </header>
      <div className="replicate-queue__list scroll">
        {tasks?.map((task) => (
          <QueueCard
            key={task.id}
            task={task}
            active={task.id === selectedId}
            downloading={downloading.includes(task.id)}
            onOpen={() => actions.onOpen(task)}
            onDownload={() => actions.onDownload(task)}
            onDelete={() => setDeleting(task)}
          />
        ))}
        {tasks?.length === 0 && <EmptyState title={t('aiFilm.recent.empty')} />}
        {!tasks && error && <ErrorState title={error} onRetry={load} />}
        {!tasks && !error && <div className="skel replicate-queue__waiting" />}
      </div>
      {deleting && <DeleteDialog task={deleting} reload={load} onClose={() => setDeleting(null)} />}
    </aside>
  )
}

interface DeleteDialogProps {
  task: CloneTask
  reload: () => Promise<void>
  onClose: () => void
}

function DeleteDialog({ task, reload, onClose }: DeleteDialogProps) {
  const { t } = useI18n()
  const { toastError } = useToast()
  const [busy, setBusy] = useState(false)
  const remove = async () => {
    setBusy(true)
    try {
      await window.clone.delete(task.id)
      await reload()
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.deleteFailed'))
    }
    onClose()
  }
  return (
    <ConfirmDialog
      danger
      busy={busy}
      title={t('aiFilm.delete.title')}
      confirmLabel={t(busy ? 'aiFilm.delete.busy' : 'aiFilm.delete.confirm')}
      onClose={() => busy || onClose()}
      onConfirm={() => void remove()}
    >
      {t('aiFilm.delete.desc')}
    </ConfirmDialog>
  )
}
