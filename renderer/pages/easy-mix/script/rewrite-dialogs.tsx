import type { TaskShot } from '../../../../common/records/remix'
import type { BatchRewrite } from './batch-rewrite'
import { BatchRewriteModal } from './rewrite/batch-rewrite-modal'
import { RewriteApplyModal } from './rewrite/rewrite-apply-modal'
import { RewriteHistoryDrawer } from './rewrite/rewrite-history-drawer'
import { rewriteRecordToDraft } from './rewrite/rewrite-record'

interface RewriteDialogsProps {
  rewrite: BatchRewrite
  shots: readonly TaskShot[]
}

export function RewriteDialogs({ rewrite, shots }: RewriteDialogsProps) {
  const { controls, starting } = rewrite
  const { dialog, closeDialog } = controls
  if (dialog?.kind === 'form')
    return (
      <BatchRewriteModal
        shots={shots}
        initialDraft={dialog.draft}
        rewriteLimits={controls.limits}
        busy={starting}
        onClose={closeDialog}
        onConfirm={controls.submit}
        onOpenHistory={controls.openHistory}
      />
    )
  if (dialog?.kind === 'history')
    return (
      <RewriteHistoryDrawer
        items={controls.history}
        loading={dialog.loading}
        onClose={closeDialog}
        onApply={controls.openPast}
        onRetry={(record) => {
          const allShots = shots.map(({ shotId }) => shotId)
          closeDialog()
          controls.openForm(rewriteRecordToDraft(record, allShots))
        }}
      />
    )
  if (dialog?.kind === 'apply')
    return (
      <RewriteApplyModal
        shots={shots}
        rewriteShots={dialog.results}
        busy={dialog.busy}
        onClose={closeDialog}
        onConfirm={({ mode }) => controls.applyPast(dialog.results, mode)}
      />
    )
  return null
}
