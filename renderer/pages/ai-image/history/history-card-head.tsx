import { ImageOff } from 'lucide-react'
import { useState } from 'react'
import type { ImageGenTask } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { HoverPopover } from '../../../ui/kit/hover-popover'
import { aiImageTaskCode, isTextAdjustTask, TASK_STATUS } from '../results/task-results'
import type { useSaveResults } from '../results/use-save-results'
import { useTaskLabels } from '../results/use-task-labels'

export interface HistoryCardHeadProps {
  tasks: readonly ImageGenTask[]
  lead: ImageGenTask
  saves: ReturnType<typeof useSaveResults>
  onViewReference: (url: string) => void
}

export function HistoryCardHead({ tasks, lead, saves, onViewReference }: HistoryCardHeadProps) {
  const { t } = useI18n()
  const labels = useTaskLabels()
  const code = aiImageTaskCode(lead)
  const { taskStatus } = lead
  return (
    <header className="history-card__head">
      <Reference
        url={lead.inputImages?.[0]}
        saving={saves.saving}
        onView={onViewReference}
        onSave={(url) => void saves.saveInputImage(url, code)}
      />
      <span className="num cut">{code}</span>
      <span className="tag">{tasks.some(isTextAdjustTask) ? t('aiImage.adjustText') : labels.kind(lead)}</span>
      {tasks.length > 1 && <span className="tag">{t('aiImage.batchOf', { n: tasks.length })}</span>}
      {taskStatus !== TASK_STATUS.done && (
        <span
          className={classNames(
            'tag history-card__status',
            taskStatus === TASK_STATUS.failed && 'tag--bad',
            taskStatus === TASK_STATUS.running && 'tag--run',
          )}
        >
          {labels.status(lead)}
        </span>
      )}
    </header>
  )
}

interface ReferenceProps {
  url: string | undefined
  saving: boolean
  onView: (url: string) => void
  onSave: (url: string) => void
}

/** The picture that the task began with. */
function Reference({ url, saving, onView, onSave }: ReferenceProps) {
  const { t } = useI18n()
  const [isBroken, setBroken] = useState(false)
  if (!url || isBroken)
    return (
      <span className="history-card__reference">
        <ImageOff className="i" />
      </span>
    )
  const picture = <img src={url} alt={t('aiImage.reference')} draggable={false} onError={() => setBroken(true)} />
  return (
    <HoverPopover
      label={t('aiImage.reference')}
      align="start"
      className="history-pop history-pop--reference"
      trigger={
        <button type="button" className="history-card__reference" onClick={() => onView(url)}>
          {picture}
        </button>
      }
    >
      <b>{t('aiImage.reference')}</b>
      <img src={url} alt="" draggable={false} />
      <Button variant="secondary" size="sm" onClick={() => onView(url)}>
        {t('aiImage.viewLarge')}
      </Button>
      <Button variant="ghost" size="sm" disabled={saving} onClick={() => onSave(url)}>
        {t('aiImage.downloadReference')}
      </Button>
    </HoverPopover>
  )
}
