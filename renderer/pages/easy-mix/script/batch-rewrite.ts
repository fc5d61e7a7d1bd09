import { useEffect, useState } from 'react'
import { extractErrorText } from '../../../../common/errors'
import type { RemixTask, TaskShot } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { MixPrepLayout } from '../document/mix-prep-layout'
import type { ShotEditing } from '../saving/shot-editing'
import type { RewriteCells } from './rewrite/rewrite-cells'
import type { RewriteControls, RewriteDialog } from './rewrite/rewrite-controls'
import { RewriteRun } from './rewrite/rewrite-run'

interface BatchRewriteOptions {
  layout: MixPrepLayout
  editing: ShotEditing
  shots: readonly TaskShot[]
  limits: RemixTask['rewriteLimits']
  /** How often the task was read: after each time a rewrite that still waits is taken up again. */
  loads: number
  /** The script page asks its assistant instead of the dialog. */
  onAskAssistant: () => void
}

export interface BatchRewrite {
  /** A rewrite runs, here or elsewhere. */
  generating: boolean
  /** It is being submitted. */
  starting: boolean
  /** What script cells show instead of their editor. The object never changes; cells subscribe to it. */
  cells: RewriteCells
  /** Ends the typing of new lines; the lines themselves stay. */
  stopStream: () => void
  /** For its own buttons and dialogs. */
  controls: RewriteControls
}

export function useBatchRewrite(options: BatchRewriteOptions): BatchRewrite {
  const { layout, limits, loads } = options
  const { t } = useI18n()
  const { toast } = useToast()
  const [dialog, setDialog] = useState<RewriteDialog>()
  const latest = useLatest({ ...options, toast })
  const [run] = useState(
    () =>
      new RewriteRun({
        taskId: options.editing.taskId,
        editing: () => latest.current.editing,
        tell: (message, tone) => latest.current.toast(message, { tone }),
        onRefused: (draft) => setDialog({ kind: 'form', draft }),
      }),
  )
  const { running, submitting, cancelling, activeId, history } = useStore(run, (state) => state)

  useEffect(() => {
    run.open()
    return () => run.close()
  }, [run])
  // biome-ignore lint/correctness/useExhaustiveDependencies: after every reading of the task
  useEffect(() => {
    void run.resume()
    void run.refresh()
  }, [run, loads])

  const closeDialog = () => setDialog(undefined)
  const openForm: RewriteControls['openForm'] = (draft) => {
    if (running) toast(t('easyMix.toast.rewriteBusy'))
    else setDialog({ kind: 'form', draft })
  }
  const controls: RewriteControls = {
    dialog,
    history,
    limits,
    cancelling,
    canCancel: activeId !== undefined && !cancelling,
    start: () => (layout === 'wizard' ? openForm() : options.onAskAssistant()),
    cancel: () => void run.cancel(),
    openForm,
    async openHistory() {
      setDialog({ kind: 'history', loading: true })
      await run.refresh()
      setDialog((open) => (open?.kind === 'history' ? { ...open, loading: false } : open))
    },
    async openPast(rewriteId) {
      try {
        const { originalShots: results = [] } = await window.remix.getRewrite(rewriteId)
        // He may have closed the history meanwhile.
        setDialog((open) => (open?.kind === 'history' ? { kind: 'apply', results, busy: false } : open))
      } catch (failure) {
        toast(extractErrorText(failure) || t('easyMix.toast.rewriteLoadFailed'), { tone: 'error' })
      }
    },
    closeDialog,
    submit(draft) {
      closeDialog()
      void run.submit(draft)
    },
    async applyPast(results, mode) {
      setDialog({ kind: 'apply', results, busy: true })
      const isApplied = await run.applyPast(results, mode)
      setDialog(isApplied ? undefined : { kind: 'apply', results, busy: false })
    },
  }
  return { generating: running, starting: submitting, cells: run.cells, stopStream: run.cells.clear, controls }
}
