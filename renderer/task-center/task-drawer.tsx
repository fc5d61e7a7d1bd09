import { X } from 'lucide-react'
import type { BackgroundTask, BackgroundTaskStatus } from '../../common/records/cloud'
import { useI18n } from '../i18n/locale'
import { Button, IconButton } from '../ui/kit/button'
import { classNames } from '../ui/kit/class-names'
import { EmptyState } from '../ui/kit/states'
import { useEscape } from '../ui/kit/use-escape'
import { useOpeningFocus } from '../ui/kit/use-opening-focus'
import { isTaskActive, TASK_BUSINESS_LABELS, taskDisplayTitle, taskKind } from './background-task'
import './task-drawer.css'
import { TaskProgressBar } from './task-progress-bar'

export interface TaskDrawerProps {
  open: boolean
  tasks: readonly BackgroundTask[]
  onClose: () => void
  onDismissFinished: () => void
}

/** Over every page, whichever is on screen. */
export function TaskDrawer({ open, ...content }: TaskDrawerProps) {
  return open ? <OpenTaskDrawer {...content} /> : null
}

function OpenTaskDrawer({ tasks, onClose, onDismissFinished }: Omit<TaskDrawerProps, 'open'>) {
  const { t } = useI18n()
  const panel = useOpeningFocus<HTMLElement>()
  useEscape(onClose)
  const shown = tasks.filter(({ dismissed }) => !dismissed)
  return (
    <>
      <button type="button" className="task-drawer-backdrop" aria-label={t('notification.close')} onClick={onClose} />
      <aside
        ref={panel}
        className="task-drawer"
        data-testid="task-notification-drawer"
        aria-label={t('notification.title')}
        tabIndex={-1}
      >
        <header className="task-drawer__head">
          <h2>{t('notification.title')}</h2>
          {shown.some((task) => !isTaskActive(task)) && (
            <Button
              variant="ghost"
              size="sm"
              onClick={() => {
                onDismissFinished()
                // The button goes with the tasks.
                panel.current?.focus()
              }}
            >
              {t('notification.clearAll')}
            </Button>
          )}
          <IconButton label={t('common.close')} onClick={onClose}>
            <X className="i" />
          </IconButton>
        </header>
        <div className="task-drawer__body scroll">
          {shown.length ? <TaskGroups tasks={shown} /> : <EmptyState title={t('notification.empty')} />}
        </div>
      </aside>
    </>
  )
}

/** From below to the top. What failed would go unseen among hundreds of others. */
const ABOVE_OTHERS: readonly BackgroundTaskStatus[] = ['error', 'running']
const rankOf = ({ status }: BackgroundTask) => ABOVE_OTHERS.indexOf(status)

function TaskGroups({ tasks }: { tasks: readonly BackgroundTask[] }) {
  const { fromChinese } = useI18n()
  const groups = new Map<string, BackgroundTask[]>()
  for (const task of tasks) groups.set(task.business, [...(groups.get(task.business) ?? []), task])
  return [...groups].map(([business, members]) => (
    <section key={business} className="task-drawer__group">
      <h3>{fromChinese(TASK_BUSINESS_LABELS[business] ?? business)}</h3>
      <ul>
        {members
          .sort((one, other) => rankOf(other) - rankOf(one) || other.createdAt - one.createdAt)
          .map((task) => (
            <TaskItem key={task.id} task={task} />
          ))}
      </ul>
    </section>
  ))
}

function TaskItem({ task }: { task: BackgroundTask }) {
  const { t, fromChinese } = useI18n()
  const title = fromChinese(taskDisplayTitle(task))
  const error = task.status === 'error' && task.error && fromChinese(task.error)
  return (
    <li className={`task-drawer__item task-drawer__item--${task.status}`}>
      <span className="tag">{t(taskKind(task))}</span>
      <span className="task-drawer__item-title cut" title={title}>
        {title}
      </span>
      <TaskStatusTag task={task} />
      {isTaskActive(task) && <TaskProgressBar task={task} />}
      {error && (
        <p className="task-drawer__error" title={error}>
          {error}
        </p>
      )}
    </li>
  )
}

const STATUS_TAGS = {
  success: { modifier: 'success', look: 'tag--ok', text: 'notification.status.success' },
  error: { modifier: 'error', look: 'tag--bad', text: 'notification.status.error' },
  cancelled: { modifier: 'muted', look: undefined, text: 'notification.status.cancelled' },
  queued: { modifier: 'running', look: 'tag--run', text: 'notification.status.running' },
  running: { modifier: 'running', look: 'tag--run', text: 'notification.status.running' },
} as const

export function TaskStatusTag({ task }: { task: BackgroundTask }) {
  const { t } = useI18n()
  const { modifier, look, text } = STATUS_TAGS[task.status]
  return (
    <span className={classNames('tag', look, 'task-drawer__status-tag', `task-drawer__status-tag--${modifier}`)}>
      {t(text)}
    </span>
  )
}
