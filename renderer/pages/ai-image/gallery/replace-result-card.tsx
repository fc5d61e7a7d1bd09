import { Download, Maximize2, PencilLine } from 'lucide-react'
import { memo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { Checkbox } from '../../../ui/kit/choices'
import { PictureTools } from '../results/picture-tools'
import { ResultPicture } from '../results/result-picture'
import { isFailedResult, isModifyTask, isReadyResult, replaceResultRatio } from '../results/task-results'
import type { ReplaceResultEntry } from './result-entries'

export type CardAction = 'view' | 'download' | 'compare' | 'modify' | 'reuse' | 'remove' | 'select'

export interface ReplaceResultCardProps {
  entry: ReplaceResultEntry
  isFirst: boolean
  /** Given only while results are being chosen. */
  selected?: boolean
  onAction: (action: CardAction, entry: ReplaceResultEntry) => void
}

export const ReplaceResultCard = memo(function ReplaceResultCard(props: ReplaceResultCardProps) {
  const { entry, isFirst, selected, onAction } = props
  const { t } = useI18n()
  const { task, result } = entry
  const isReady = isReadyResult(result)
  const isEnded = isReady || isFailedResult(result)
  const isModified = isModifyTask(task)
  const isSelecting = selected !== undefined
  const act = (action: CardAction) => () => onAction(action, entry)
  return (
    <article className="replace-card">
      <div className="replace-card__box">
        <ResultPicture
          result={result}
          ratio={replaceResultRatio(task) ?? '1 / 1'}
          title={isSelecting ? t(selected ? 'aiImage.unselect' : 'aiImage.select') : undefined}
          isFirst={isFirst}
          pressed={selected}
          onPress={act(isSelecting ? 'select' : 'view')}
        />
        {isSelecting && (
          <Checkbox
            className="corner corner--tr"
            aria-label={t('aiImage.select')}
            checked={selected}
            disabled={!isReady}
            onCheckedChange={act('select')}
          />
        )}
        {!isSelecting && isReady && isModified && (
          <span className="tag tag--film corner corner--tl">{t('aiImage.modify')}</span>
        )}
        {!isSelecting && isReady && (
          <PictureTools
            tools={[
              { label: t('aiImage.enlarge'), Icon: Maximize2, onClick: act('view') },
              { label: t('common.download'), Icon: Download, onClick: act('download') },
              { label: t('aiImage.modify'), Icon: PencilLine, onClick: act('modify') },
            ]}
          />
        )}
      </div>
      {!isSelecting && (
        <footer>
          {isEnded && !isModified && <CardButton label={t('aiImage.reuse')} onClick={act('reuse')} />}
          {isReady && <CardButton label={t('common.download')} onClick={act('download')} />}
          {isReady && <CardButton label={t('aiImage.compare')} onClick={act('compare')} />}
          {isEnded && <CardButton label={t('common.delete')} className="is-danger" onClick={act('remove')} />}
        </footer>
      )}
    </article>
  )
})

const CardButton = ({ label, ...rest }: { label: string; className?: string; onClick: () => void }) => (
  <Button variant="ghost" size="sm" {...rest}>
    {label}
  </Button>
)
