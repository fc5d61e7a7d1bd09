import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { AiLoadingOverlay } from '../../../ui/progress/ai-loading-overlay'
import { useStore } from '../../../ui/store'
import type { FilmBatch } from '../variants/film-batch'
import './export-dialogs.css'

/** While films are made, and when they are done. */
export function ExportDialogs({ films }: { films: FilmBatch }) {
  const { t } = useI18n()
  const { exporting, exportStatus, exportProgress, exportFolderPath } = useStore(films, (made) => made)
  return (
    <>
      <PageOverlayPortal>
        <AiLoadingOverlay
          open={exporting}
          label={t(exportStatus)}
          statusText={t(exportStatus)}
          hint={t('easyMixBatch.status.hint')}
          className="easy-mix-exporting"
          uniform={false}
          progress={exportProgress}
          cancelLabel={t('common.cancel')}
          onCancel={films.cancelExport}
          testId="easy-mix-export-loading"
        />
      </PageOverlayPortal>
      {exportFolderPath && (
        <ConfirmDialog
          title={t('easyMix.dialog.exportDone.title')}
          confirmLabel={t('common.ok')}
          onClose={films.clearExportFolderPath}
          onConfirm={films.openExportFolder}
          testId="easy-mix-open-folder-dialog"
        >
          {t('easyMix.dialog.exportDone.body')}
        </ConfirmDialog>
      )}
    </>
  )
}
