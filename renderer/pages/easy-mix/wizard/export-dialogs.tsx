import { useI18n } from '../../../i18n/locale'
import { ConfirmDialog } from '../../../library/dialogs/confirm-dialog'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { AiLoadingOverlay } from '../../../ui/progress/ai-loading-overlay'
import { useStore } from '../../../ui/store'
import type { TaskVariants } from '../variants/task-variants'
import './export-dialogs.css'

/** While films are made, and when they are done. */
export function ExportDialogs({ variants }: { variants: TaskVariants }) {
  const { t } = useI18n()
  const { exporting, exportStatus, exportProgress, exportFolderPath } = useStore(variants, (made) => made)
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
          onCancel={variants.cancelExport}
          testId="easy-mix-export-loading"
        />
      </PageOverlayPortal>
      {exportFolderPath && (
        <ConfirmDialog
          title={t('easyMix.dialog.exportDone.title')}
          confirmLabel={t('common.ok')}
          onClose={variants.clearExportFolderPath}
          onConfirm={variants.openExportFolder}
          testId="easy-mix-open-folder-dialog"
        >
          {t('easyMix.dialog.exportDone.body')}
        </ConfirmDialog>
      )}
    </>
  )
}
