import type { BackgroundTask } from '../../common/records/cloud'
import { isTaskActive, taskDisplayTitle } from './background-task'
import { useSmoothedTaskProgress } from './use-smoothed-task-progress'

export interface TaskProgressBarProps {
  task: BackgroundTask
  className?: string
}

export function TaskProgressBar({ task, className = 'task-drawer__progress-bar' }: TaskProgressBarProps) {
  const percent = useSmoothedTaskProgress(task, 'uniform')
  if (!isTaskActive(task)) return null
  return (
    <div className="task-drawer__progress-row">
      <div
        className="task-drawer__progress"
        role="progressbar"
        aria-label={taskDisplayTitle(task)}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
      >
        <div className={className} style={{ width: `${percent}%` }} />
      </div>
      <span className="task-drawer__progress-percent num">{percent}%</span>
    </div>
  )
}
