import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { FramedPicture, PictureModal } from '../results/picture-modal'
import { isReadyResult, resultSlotsOf } from '../results/task-results'
import { useTaskLabels } from '../results/use-task-labels'
import type { ResultTarget } from './ai-image-history'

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
  const label = result && labels.scene(task, result)
  return (
    <PictureModal
      width="760px"
      title={label ? t('aiImage.resultOf', { label }) : t('aiImage.results')}
      onClose={onClose}
      footer={
        <div className="ui-modal__actions">
          <Button variant="secondary" disabled={place <= 0} onClick={() => setPlace(place - 1)}>
            {t('aiImage.previous')}
          </Button>
          <Button variant="secondary" disabled={place >= ready.length - 1} onClick={() => setPlace(place + 1)}>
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
