import { BrushCleaning } from 'lucide-react'
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react'
import type { ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { PictureLightbox } from '../../../ui/kit/picture-lightbox'
import { ResultsMessage } from '../results/results-message'
import { groupTasks } from '../results/task-results'
import { useImageTasks } from '../results/use-image-tasks'
import { useSaveResults } from '../results/use-save-results'
import type { AiImageSubmitRequest } from '../submit-request'
import './ai-image-history.css'
import { HistoryCard } from './history-card'
import { type Removal, RemovalDialog } from './removal-dialog'
import type { ResultTarget } from './result-target'
import { ResultViewer } from './result-viewer'
import { TextAdjustDrawer } from './text-adjust-drawer'

const PAGE_SIZE = 50

export interface AiImageHistoryProps {
  genType: 1 | 2 | 3
  refreshKey: number
  /** Fills the form as it was for these tasks. */
  onReuse: (tasks: readonly ImageGenTask[]) => void
  /** Puts a text into the form; for several products, to the one at this place. */
  onUsePrompt: (text: string, position: number) => void
  onRequestSubmit: (request: AiImageSubmitRequest) => void
  onTextEdited: () => void
  /** A way to begin, shown while there are no results. */
  example: ReactNode
}

export function AiImageHistory(props: AiImageHistoryProps) {
  const { genType, refreshKey, onReuse, onUsePrompt, onRequestSubmit, onTextEdited, example } = props
  const { t } = useI18n()
  const { list, error, reload } = useImageTasks({ genType, page: 1, pageSize: PAGE_SIZE, refreshKey })
  const groups = useMemo(() => groupTasks(list?.tasks ?? []), [list])
  const saves = useSaveResults()
  const [viewed, setViewed] = useState<ResultTarget>()
  const [reference, setReference] = useState<string>()
  const [adjusted, setAdjusted] = useState<ResultTarget>()
  const [removal, setRemoval] = useState<Removal>()
  const scroller = useScrollToTop(refreshKey)

  return (
    <section className="ai-results" aria-label={t('aiImage.results')}>
      <header className="ai-results__head">
        {groups.length > 0 && (
          <Button
            variant="ghost"
            size="sm"
            className="ai-results__end"
            onClick={() => setRemoval({ kind: 'all', genType })}
          >
            <BrushCleaning className="i i-14" />
            {t('aiImage.clear')}
          </Button>
        )}
      </header>
      <div className="ai-history scroll" ref={scroller}>
        {groups.length ? (
          groups.map(({ key, tasks }) => (
            <HistoryCard
              key={key}
              tasks={tasks}
              saves={saves}
              onView={setViewed}
              onViewReference={setReference}
              onAdjust={setAdjusted}
              onReuse={() => onReuse(tasks)}
              onUsePrompt={onUsePrompt}
              onRemove={() => setRemoval({ kind: 'tasks', taskIds: tasks.map(({ id }) => id) })}
            />
          ))
        ) : (
          <ResultsMessage
            loading={!list}
            error={list ? '' : error}
            title={t('aiImage.history.empty')}
            hint={t('aiImage.history.emptyHint')}
            onRetry={reload}
            example={example}
          />
        )}
      </div>
      {viewed && (
        <ResultViewer
          target={viewed}
          saving={saves.saving}
          onSave={({ task, index }) => void saves.saveResults([{ taskId: task.id, index }])}
          onClose={() => setViewed(undefined)}
        />
      )}
      <PictureLightbox src={reference} name={t('aiImage.reference')} onClose={() => setReference(undefined)} />
      {adjusted && (
        <TextAdjustDrawer
          target={adjusted}
          onClose={() => setAdjusted(undefined)}
          onRequestSubmit={onRequestSubmit}
          onDone={() => {
            setAdjusted(undefined)
            onTextEdited()
          }}
        />
      )}
      {removal && <RemovalDialog removal={removal} onClose={() => setRemoval(undefined)} onRemoved={reload} />}
    </section>
  )
}

/** Shows what was just created. */
function useScrollToTop(refreshKey: number) {
  const scroller = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (refreshKey) scroller.current?.scrollTo({ top: 0, behavior: 'smooth' })
  }, [refreshKey])
  return scroller
}
