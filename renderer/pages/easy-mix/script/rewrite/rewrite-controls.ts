// What the buttons and dialogs of rewriting share.
import type { RemixTask, RewriteRecord } from '../../../../../common/records/remix'
import type { RewriteImportMode, RewriteResults } from './merge-rewrite'
import type { BatchRewriteDraft } from './rewrite-request'

/** One at a time. */
export type RewriteDialog =
  | { kind: 'form'; draft?: BatchRewriteDraft }
  | { kind: 'history'; loading: boolean }
  | { kind: 'apply'; results: RewriteResults; busy: boolean }

export interface RewriteControls {
  dialog?: RewriteDialog
  history: readonly RewriteRecord[]
  limits: RemixTask['rewriteLimits']
  cancelling: boolean
  canCancel: boolean
  /** The form, or the assistant on the page that has one. */
  start: () => void
  cancel: () => void
  openForm: (draft?: BatchRewriteDraft) => void
  openHistory: () => void
  openPast: (rewriteId: number) => void
  closeDialog: () => void
  submit: (draft: BatchRewriteDraft) => void
  applyPast: (results: RewriteResults, mode: RewriteImportMode) => void
}
