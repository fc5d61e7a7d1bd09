/*
 * Floats a small status box over the page for the clip job being saved, with its percentage, its
 * phase and the number of jobs behind it. It only reads the state of the queue and renders nothing
 * while no job is current.
 */
import { useI18n } from '../../../i18n/locale'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { ProgressBar } from '../../../ui/kit/states'
import type { ClipSaveState } from './clip-save-queue'
import './clip-save-progress.css'

/** Tells how far the saving is, while the user goes on working. */
export function ClipSaveProgress({ current, progress, waiting }: ClipSaveState) {
  const { t } = useI18n()
  if (!current) return null
  // The queue resets `progress` at the start of each job, so until the first report the box shows
  // `downloading` at 0%. `phase` also completes the translation key below.
  const { phase = 'downloading', percent = 0, index = 0, total = 0, sort = 0 } = progress ?? {}
  const title = t('easyMix.clipSave.progress.title')
  return (
    <PageOverlayPortal>
      <div className="easy-mix-clip-progress" role="status" data-testid="remix-clip-save-float">
        <p>
          <b>{title}</b>
          <span className="num">{Math.round(percent)}%</span>
        </p>
        <ProgressBar percent={percent} label={title} />
        <small data-testid="remix-clip-save-float-label">
          {t(`easyMix.clipSave.progress.${phase}`, { index, total, sort })}
          {waiting > 0 && ` · ${t('easyMix.clipSave.tip.queuedCount', { count: waiting })}`}
        </small>
      </div>
    </PageOverlayPortal>
  )
}
