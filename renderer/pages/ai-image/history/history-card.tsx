import { Download, RefreshCw, Trash2 } from 'lucide-react'
import type { CSSProperties } from 'react'
import type { ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { isReadyResult, isTextAdjustTask, resultSlotsOf } from '../results/task-results'
import type { useSaveResults } from '../results/use-save-results'
import { HistoryCardHead } from './history-card-head'
import type { ResultTarget } from './result-target'
import './history-card.css'
import { HistoryPrompts } from './history-prompts'
import { HistoryResult } from './history-result'

const MOST_COLUMNS = 5

export interface HistoryCardProps {
  /** Created together; at least one. */
  tasks: readonly ImageGenTask[]
  saves: ReturnType<typeof useSaveResults>
  onView: (target: ResultTarget) => void
  onViewReference: (url: string) => void
  onAdjust: (target: ResultTarget) => void
  onReuse: () => void
  onUsePrompt: (text: string, position: number) => void
  onRemove: () => void
}

const shownTime = (time: string): string => {
  const date = new Date(time)
  if (Number.isNaN(date.getTime())) return time
  const parts = { year: 'numeric', month: '2-digit', day: '2-digit', hour: '2-digit', minute: '2-digit' } as const
  return date.toLocaleString('zh-CN', { ...parts, hourCycle: 'h23' })
}

export function HistoryCard({ tasks, saves, ...props }: HistoryCardProps) {
  const { t } = useI18n()
  const [lead] = tasks
  if (!lead) return null
  const slots = tasks.flatMap((task, position) => resultSlotsOf(task).map((result) => ({ task, position, result })))
  const ready = slots.filter(({ result }) => isReadyResult(result))
  const save = (chosen: typeof ready) =>
    void saves.saveResults(chosen.map(({ task, result }) => ({ taskId: task.id, index: result.index })))
  return (
    <article className="card history-card">
      <HistoryCardHead tasks={tasks} lead={lead} saves={saves} onViewReference={props.onViewReference} />
      <HistoryPrompts tasks={tasks} onUse={props.onUsePrompt} />
      <div
        className="history-card__results"
        style={{ '--n': Math.min(MOST_COLUMNS, Math.max(1, slots.length)) } as CSSProperties}
      >
        {slots.map((slot) => (
          <HistoryResult
            key={`${slot.task.id}:${slot.result.index}`}
            task={slot.task}
            result={slot.result}
            productNumber={lead.genType === 1 && tasks.length > 1 ? slot.position + 1 : undefined}
            saving={saves.saving}
            onView={props.onView}
            onAdjust={props.onAdjust}
            onSave={() => save([slot])}
          />
        ))}
      </div>
      <footer className="history-card__foot">
        {!tasks.some(isTextAdjustTask) && (
          <Button variant="ghost" size="sm" onClick={props.onReuse}>
            <RefreshCw className="i i-14" />
            {t('aiImage.regenerate')}
          </Button>
        )}
        <Button
          variant="ghost"
          size="sm"
          busy={saves.saving}
          disabled={!ready.length || saves.saving}
          onClick={() => save(ready)}
        >
          {!saves.saving && <Download className="i i-14" />}
          {t('aiImage.downloadAll')}
        </Button>
        <Button variant="ghost" size="sm" onClick={props.onRemove}>
          <Trash2 className="i i-14" />
          {t('common.delete')}
        </Button>
        <time className="num" dateTime={lead.createTime}>
          {shownTime(lead.createTime)}
        </time>
      </footer>
    </article>
  )
}
