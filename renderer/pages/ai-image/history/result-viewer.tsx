import { useEffect, useRef, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { useLatest } from '../../../ui/use-latest'
import { FramedPicture, PictureModal } from '../results/picture-modal'
import { isReadyResult, resultSlotsOf } from '../results/task-results'
import { useTaskLabels } from '../results/use-task-labels'
import type { ResultTarget } from './result-target'

export interface ResultViewerProps {
  target: ResultTarget
  saving: boolean
  onSave: (target: ResultTarget) => void
  onClose: () => void
}

/** Steps through the finished pictures of a task. */
export function ResultViewer({ target: { task, index: first }, saving, onSave, onClose }: ResultViewerProps) {
  const { t } = useI18n()
  const labels = useTaskLabels()
  const ready = resultSlotsOf(task).filter(isReadyResult)
  const [place, setPlace] = useState(() => ready.findIndex(({ index }) => index === first))
  const result = ready[place]
  const step = useLatest((by: number) => setPlace(clamp(place + by, 0, ready.length - 1)))
  const buttons = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const stepByKey = ({ key }: KeyboardEvent) => {
      if (key === 'ArrowLeft') step.current(-1)
      else if (key === 'ArrowRight') step.current(1)
    }
    window.addEventListener('keydown', stepByKey)
    return () => window.removeEventListener('keydown', stepByKey)
  }, [step])
  // biome-ignore lint/correctness/useExhaustiveDependencies: at either end the pressed button rests, and loses the focus
  useEffect(() => {
    if (document.activeElement?.matches(':disabled')) buttons.current?.querySelector<HTMLElement>(':enabled')?.focus()
  }, [place])
  const label = result && labels.scene(task, result)
  return (
    <PictureModal
      width="760px"
      title={label ? t('aiImage.resultOf', { label }) : t('aiImage.result')}
      onClose={onClose}
      footer={
        <div ref={buttons} className="ui-modal__actions">
          <Button variant="secondary" disabled={place <= 0} onClick={() => step.current(-1)}>
            {t('aiImage.previous')}
          </Button>
          <Button variant="secondary" disabled={place >= ready.length - 1} onClick={() => step.current(1)}>
            {t('aiImage.next')}
          </Button>
          <Button
            busy={saving}
            disabled={!result || saving}
            onClick={() => result && onSave({ task, index: result.index })}
          >
            {t('common.download')}
          </Button>
        </div>
      }
    >
      <FramedPicture url={result?.url} />
    </PictureModal>
  )
}
