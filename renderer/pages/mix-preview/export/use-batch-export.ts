import { useState } from 'react'
import { exportFrameSize } from '../../../../common/export-settings'
import type { CompositionItem } from '../../../../common/records/compose'
import type { PreviewVariant } from '../../../../common/records/variant'
import { asUser, currentUserId } from '../../../account/current-user'
import { useI18n } from '../../../i18n/locale'
import { formatExportFailure } from '../../../playback/export-failure'
import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import {
  type BatchExportResult,
  discardRenderedCopies,
  MOST_FILMS_PER_EXPORT,
} from '../../../workbench/export/batch-export'
import { registerExportedWorks, workFile } from '../../../workbench/export/register-works'
import { requestHomeWorksRefresh } from '../../../workbench/home-works-refresh'
import { type VariantNames, variantDisplayName } from '../names/variant-names'
import { cancelExport, exportRuns, finishedExports, runKeyOf } from './export-runs'
import { type ExportSettings, exportVariants } from './run-export'

interface BatchExportOptions {
  pageKey: string
  taskId: number | undefined
  names: VariantNames
}

/** From the chosen variants to films in a folder, and to works of the task. */
export function useBatchExport({ pageKey, taskId, names }: BatchExportOptions) {
  const { t } = useI18n()
  const { toast } = useToast()
  const runKey = runKeyOf(pageKey)
  const run = useStore(exportRuns, (runs) => runs[runKey])
  /** For which the settings are being chosen. */
  const [targets, setTargets] = useState<readonly PreviewVariant[]>()
  const finished = useStore(finishedExports, (results) => results[runKey])

  const request = (chosen: readonly PreviewVariant[]) => {
    if (run) toast(t('mixPreview.toast.exportingWait'))
    else if (!chosen.length) toast(t('mixPreview.toast.pickVariants'))
    else setTargets(chosen)
  }

  const report = (result: BatchExportResult) => {
    const { exported, cancelled, error, failed, failures, directory } = result
    if (failures.length) console.warn('[mix-export] 导出失败明细', failures)
    if (cancelled) toast(t('mixPreview.toast.exportCancelled', { count: exported }))
    else if (error) toast(error, { tone: 'error' })
    else if (failed) toast(formatExportFailure(result), { tone: 'error' })
    else toast(t('mixPreview.toast.exportedTo', { count: exported, directory }))
  }

  const register = async (owner: number | undefined, task: number, items: readonly CompositionItem[]) => {
    const files = items.map(({ filePath, index }) => workFile(filePath, `${variantDisplayName(names, index)}.mp4`))
    const outcome = await registerExportedWorks(owner, task, files)
    if (outcome.ok) {
      requestHomeWorksRefresh()
      toast(t('mixPreview.toast.syncedWorks', { count: outcome.registered }))
      return
    }
    const stage = t(`mixPreview.toast.syncStage${outcome.stage === 'register' ? 'Register' : 'Sync'}`)
    const message = outcome.message && t('mixPreview.toast.syncWorksFailedDetail', { message: outcome.message })
    toast(t('mixPreview.toast.syncWorksFailed', { stage, message }), { tone: 'error' })
  }

  const start = async (settings: ExportSettings) => {
    const owner = currentUserId()
    const variants = targets?.slice(0, MOST_FILMS_PER_EXPORT) ?? []
    setTargets(undefined)
    const text = variants.length < (targets?.length ?? 0) ? 'composeStartedMost' : 'composeStarted'
    const size = exportFrameSize(settings.video)
    toast(t(`mixPreview.toast.${text}`, { count: variants.length, ...size, fps: settings.video.fps }))
    const result = await exportVariants(runKey, variants, names, settings)
    await asUser(owner, () => report(result))
    if (result.exported > 0 && result.directory) finishedExports.set({ [runKey]: result })
    if (taskId && result.items.length) await register(owner, taskId, result.items)
    else if (result.items.length) console.info('[mix-export] 未关联任务，仅本地保存（不登记作品）')
    discardRenderedCopies(result.items)
  }

  return {
    run,
    targets,
    finished,
    request,
    start,
    cancel: () => cancelExport(runKey),
    closeDialog: () => setTargets(undefined),
    closeFinished: () => finishedExports.set({ [runKey]: undefined }),
  }
}
