import { Download, Maximize2 } from 'lucide-react'
import type { ImageGenResult, ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { PictureTools } from '../results/picture-tools'
import { ResultPicture } from '../results/result-picture'
import { historyResultRatio, isReadyResult } from '../results/task-results'
import { useTaskLabels } from '../results/use-task-labels'
import type { ResultTarget } from './result-target'

export interface HistoryResultProps {
  task: ImageGenTask
  result: ImageGenResult
  /** Which product the picture shows, where one task made pictures of several. */
  productNumber?: number
  saving: boolean
  onView: (target: ResultTarget) => void
  onAdjust: (target: ResultTarget) => void
  onSave: () => void
}

export function HistoryResult({ task, result, productNumber, saving, onView, onAdjust, onSave }: HistoryResultProps) {
  const { t } = useI18n()
  const scene = useTaskLabels().scene(task, result)
  const label = scene || (productNumber ? t('aiImage.productNumber', { n: productNumber }) : '')
  const target = { task, index: result.index }
  return (
    <div className="history-result">
      <div className="history-result__box">
        <ResultPicture result={result} ratio={historyResultRatio(task)} onPress={() => onView(target)} />
        {label && <span className="tag tag--film corner corner--tl">{label}</span>}
        {isReadyResult(result) && (
          <PictureTools
            tools={[
              { label: t('aiImage.viewLarge'), Icon: Maximize2, onClick: () => onView(target) },
              { label: t('common.download'), Icon: Download, disabled: saving, onClick: onSave },
            ]}
          />
        )}
      </div>
      <div className="history-result__foot">
        {isReadyResult(result) && (
          <>
            <span className="cut" title={result.headline}>
              {result.headline}
            </span>
            <button type="button" className="link" title={t('aiImage.adjustTextTip')} onClick={() => onAdjust(target)}>
              {t('aiImage.adjustText')}
            </button>
          </>
        )}
      </div>
    </div>
  )
}
