/*
 * Provides the two stages that take the place of a film: one for a failed task, one for a task
 * still in the making. The waiting stage reads a clock that ticks each second and works the
 * remaining time out anew on every render, so no countdown is stored.
 */
import { CircleX } from 'lucide-react'
import { useEffect, useState } from 'react'
import { twoDigits } from '../../../../common/numbers'
import type { CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { taskRemainingMs } from '../tasks/task-facts'
import loading from './loading.mp4'
import './waiting-stage.css'

const CLOCK_MS = 1000

export function FailedStage() {
  const { t } = useI18n()
  return (
    <div className="replicate-stage film-waiting">
      <CircleX className="i i-32 film-waiting__failed" />
      {t('aiFilm.result.failed')}
    </div>
  )
}

/** A film that is being made, with the time it will still take. */
export function WaitingStage({ task }: { task: CloneTask }) {
  const { t } = useI18n()
  const now = useClock()
  // Rounding up keeps the last part of a second visible: 61200 ms gives 62, shown as 1 minute and
  // 2 seconds. Overdue tasks stop at 0, which switches to the busy text.
  const seconds = Math.max(0, Math.ceil(taskRemainingMs(task, now) / 1000))
  const figure = (value: number) => <b className="num">{twoDigits(value)}</b>
  return (
    <div className="replicate-stage film-waiting">
      <video src={loading} width={160} height={160} autoPlay loop muted playsInline />
      {seconds > 0 ? (
        <p>
          {t('aiFilm.result.estimate')}
          {figure(Math.floor(seconds / 60))}
          {t('common.minuteShort')}
          {figure(seconds % 60)}
          {t('aiFilm.result.secondsLeft')}
        </p>
      ) : (
        t('aiFilm.result.busy')
      )}
    </div>
  )
}

function useClock(): number {
  const [now, setNow] = useState(Date.now)
  // One timer per mount, cleared on unmount.
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), CLOCK_MS)
    return () => clearInterval(timer)
  }, [])
  return now
}
