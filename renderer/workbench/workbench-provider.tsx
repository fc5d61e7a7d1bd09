import { lazy, type ReactNode, Suspense, useContext, useEffect, useMemo, useState } from 'react'
import { useI18n } from '../i18n/locale'
import { useHeldContext } from '../ui/held-context'
import { AiLoadingOverlay } from '../ui/progress/ai-loading-overlay'
import { VIDEO_PARSE_LOADING_STAGES } from '../ui/progress/loading-stages'
import { useStore } from '../ui/store'
import { useToast } from '../ui/toast/toast'
import { useLatest } from '../ui/use-latest'
import { RemakeNotice } from './remake-notice'
import { RemakeRuns } from './remake-runs'
import type { RemixMode } from './remix-modes'
import { useScriptRows } from './use-script-rows'
import { useSmartParse } from './use-smart-parse'
import { useTaskOpening } from './use-task-opening'
import { useUnsavedWorkNews } from './use-unsaved-work-news'
import {
  WorkbenchContext,
  WorkbenchEditorContext,
  type WorkbenchEditorValue,
  type WorkbenchNavigation,
  type WorkbenchValue,
} from './workbench-context'

export interface WorkbenchProviderProps extends WorkbenchNavigation {
  children: ReactNode
  initialRows?: readonly string[]
}

// The login page loads this file too, and has no use for menus and catalogs.
const RemixModeChoiceDialog = lazy(async () => ({
  default: (await import('./remix-mode-choice-dialog')).RemixModeChoiceDialog,
}))

const REMAKE_EXPECTED_MS = 10_000
/** Long enough to see that all is done. */
const REMAKE_DONE_MS = 300
const NO_ROWS: readonly string[] = []

export function WorkbenchProvider({ children, initialRows = NO_ROWS, ...navigation }: WorkbenchProviderProps) {
  const { t } = useI18n()
  const toasts = useToast()
  const latestNavigation = useLatest<WorkbenchNavigation>(navigation)
  const [linkUrl, setLinkUrl] = useState('')
  const latestLink = useLatest(linkUrl)
  /** Waits for its mode and its project. */
  const [source, setSource] = useState<{ url: string } | { localFile: string } | null>(null)

  const [runs] = useState(() => new RemakeRuns(toasts))
  const run = useStore(runs, (state) => state)
  useEffect(() => runs.leave, [runs])

  useUnsavedWorkNews()
  const { activeRemixTaskId, pipelineResult, operations } = useTaskOpening(latestNavigation, runs)
  const { scriptRows, setScriptRows, changes } = useScriptRows(initialRows)
  const { lastResult, parse } = useSmartParse(runs, latestNavigation, setScriptRows)

  const runOperations = useMemo(() => {
    const linkOf = (url?: string) => (url ?? latestLink.current).trim()
    return {
      cancelRemake: runs.cancel,
      async runRemakeFromLink(url?: string) {
        const link = linkOf(url)
        if (link) setSource({ url: link })
        return link !== ''
      },
      async runRemakeFromLocal(filePath: string) {
        if (filePath) setSource({ localFile: filePath })
        return filePath !== ''
      },
      async runSmartParse(url?: string) {
        const link = linkOf(url)
        return link !== '' && parse({ url: link })
      },
      runLocalParse: async (filePath: string) => filePath !== '' && parse({ localFile: filePath }),
    }
  }, [runs, parse, latestLink])

  const startRemake = async (mode: RemixMode, catalogId: number) => {
    setSource(null)
    if (!source) return
    if (catalogId <= 0) return toasts.toast(t('workbench.pickCatalog'))
    const hasWork = await runs.start({ ...source, catalogId }, (result) => operations.openRemakeResult(mode, result))
    // Another link may have been pasted while this one was read.
    if (hasWork && 'url' in source) setLinkUrl((now) => (now.trim() === source.url ? '' : now))
  }

  const editorValue = useMemo<WorkbenchEditorValue>(
    () => ({ ...operations, activeRemixTaskId, pipelineResult }),
    [operations, activeRemixTaskId, pipelineResult],
  )
  const value = useMemo<WorkbenchValue>(
    () => ({
      ...operations,
      ...editorValue,
      ...runOperations,
      ...changes,
      scriptRows,
      lastResult,
      linkUrl,
      setLinkUrl,
      busy: run.busy,
      remakeLoading: run.loading,
      remakeProgress: run.percent,
    }),
    [operations, editorValue, runOperations, changes, scriptRows, lastResult, linkUrl, run],
  )
  const { background } = run
  return (
    <WorkbenchContext.live value={value}>
      <WorkbenchEditorContext value={editorValue}>
        {children}
        {source && (
          <Suspense>
            <RemixModeChoiceDialog open onCancel={() => setSource(null)} onChoose={startRemake} />
          </Suspense>
        )}
        <AiLoadingOverlay
          open={run.loading && background === 'none'}
          label={t('workbench.remakeLoading')}
          stages={VIDEO_PARSE_LOADING_STAGES}
          hint={run.hint}
          completing={run.completing}
          expectedDurationMs={REMAKE_EXPECTED_MS}
          startProgress={run.startPercent}
          completeDelayMs={REMAKE_DONE_MS}
          onCancel={runs.cancel}
          onBackground={runs.sendToBackground}
          onComplete={runs.finish}
          testId="remake-loading-overlay"
        />
        <RemakeNotice
          open={background === 'running' || background === 'done'}
          done={background === 'done'}
          percent={background === 'done' ? 100 : run.percent}
          onView={runs.view}
          onDismiss={runs.dismissNotice}
        />
      </WorkbenchEditorContext>
    </WorkbenchContext.live>
  )
}

export function useWorkbench(): WorkbenchValue {
  const value = useHeldContext(WorkbenchContext)
  if (!value) throw new Error('useWorkbench must be used inside WorkbenchProvider')
  return value
}

export function useWorkbenchEditor(): WorkbenchEditorValue {
  const value = useContext(WorkbenchEditorContext)
  if (!value) throw new Error('useWorkbenchEditor must be used inside WorkbenchProvider')
  return value
}
