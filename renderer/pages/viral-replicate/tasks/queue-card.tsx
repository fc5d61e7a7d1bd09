import { CircleX, Download, Trash2, Video } from 'lucide-react'
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { classNames } from '../../../ui/kit/class-names'
import { DotsSpinner } from '../../../ui/kit/dots-spinner'
import './queue-card.css'
import { isTaskRunning, taskCoverImage, taskTimeParts } from './task-facts'

interface QueueCardProps {
  task: CloneTask
  active: boolean
  downloading: boolean
  onOpen: () => void
  onDownload: () => void
  onDelete: () => void
}

export function QueueCard({ task, active, downloading, onOpen, onDownload, onDelete }: QueueCardProps) {
  const { t } = useI18n()
  const running = isTaskRunning(task)
  const failed = task.taskStatus === 3
  const { date, clock } = taskTimeParts(task)
  const time = clock ? `${date} ${clock}` : date
  const status = t(running ? 'aiFilm.status.generating' : failed ? 'aiFilm.status.failed' : 'aiFilm.status.done')
  const cover = running || failed ? undefined : taskCoverImage(task)
  return (
    <div
      className={classNames(
        'queue-card',
        running ? 'is-running' : failed ? 'is-fail' : 'is-success',
        active && 'is-active',
      )}
      data-task-id={task.id}
    >
      <button type="button" className="queue-card__open" aria-label={`${status} ${time}`} onClick={onOpen}>
        {cover ? (
          <img src={cover} alt="" draggable={false} />
        ) : failed ? (
          <CircleX className="i i-24" />
        ) : (
          <Video className="i i-24" />
        )}
        <span className={classNames('tag corner corner--tl', running ? 'tag--run' : !failed && 'tag--film')}>
          {running && <DotsSpinner />}
          {status}
        </span>
        <span className={classNames('tag corner corner--bl num', cover ? 'tag--film' : 'queue-card__time')}>
          {time}
        </span>
      </button>
      {!running && (
        <div className="queue-card__acts">
          {!failed && task.resultFile?.id && (
            <button
              type="button"
              aria-label={t('aiFilm.queue.download')}
              title={t('aiFilm.queue.download')}
              aria-busy={downloading || undefined}
              onClick={onDownload}
            >
              {downloading ? <DotsSpinner /> : <Download className="i i-14" />}
            </button>
          )}
          <button
            type="button"
            aria-label={t('aiFilm.queue.delete')}
            title={t('aiFilm.queue.delete')}
            onClick={onDelete}
          >
            <Trash2 className="i i-14" />
          </button>
        </div>
      )}
    </div>
  )
}
