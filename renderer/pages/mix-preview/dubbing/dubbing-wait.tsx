/*
 * Shows how far the dubbing has come and lets the user cancel it. During a retry the text names
 * the failed count and the round instead of the general message, and it also labels the bar. A
 * total of 0 gives 0 percent, which avoids a division by zero.
 */
import { useI18n } from '../../../i18n/locale'
import type { VoiceDubbingProgress } from '../../../shell/preview-tab'
import { Button } from '../../../ui/kit/button'
import { ProgressBar } from '../../../ui/kit/states'
import { cancelDubbingJob } from '../../../workbench/dubbing/dubbing-job'
import './dubbing-wait.css'

/** For a voice-over that takes longer than the window covers the page. */
export function DubbingWait({ progress }: { progress: VoiceDubbingProgress }) {
  const { t } = useI18n()
  const { done, total, retrying } = progress
  const text = retrying
    ? t('mixEdit.toast.ttsRetry', {
        count: retrying.failedCount,
        round: retrying.round,
        total: retrying.totalRounds,
      })
    : t('app.mixDubbing')
  return (
    <div className="dubbing-wait" role="status">
      {text}
      <ProgressBar percent={total > 0 ? (done / total) * 100 : 0} label={text} />
      <Button variant="secondary" onClick={cancelDubbingJob}>
        {t('common.cancel')}
      </Button>
    </div>
  )
}
