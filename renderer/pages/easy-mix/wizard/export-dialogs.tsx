import { useI18n } from '../../../i18n/locale'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { AiLoadingOverlay } from '../../../ui/progress/ai-loading-overlay'
import type { EasyMixBatchPreview } from '../mounts'
import { Question } from '../question'

/** While films are made, and when they are done. */
export function ExportDialogs({ preview }: { preview: EasyMixBatchPreview }) {
  const { t } = useI18n()
  return (
    <>
      <PageOverlayPortal>
        <AiLoadingOverlay
          open={preview.exporting}
          label={preview.exportStatusText}
          statusText={preview.exportStatusText}
          uniform={false}
          progress={preview.exportProgress}
          cancelLabel={t('common.cancel')}
          onCancel={preview.handleExportCancel}
          testId="easy-mix-export-loading"
        />
      </PageOverlayPortal>
      {preview.exportFolderPath && (
        <Question
          width="400px"
          title={t('easyMix.dialog.exportDone.title')}
          confirmLabel={t('common.ok')}
          onClose={preview.clearExportFolderPath}
          onConfirm={preview.handleOpenExportFolder}
          data-testid="easy-mix-open-folder-dialog"
        >
          {t('easyMix.dialog.exportDone.body')}
        </Question>
      )}
    </>
  )
}
