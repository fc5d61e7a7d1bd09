import { useCallback, useEffect, useRef, useState } from 'react'
import { useWorkbenchEditor } from '../../workbench/workbench-provider'
import './easy-mix-page.css'
import { useCompare } from './compare/use-compare'
import type { MixPrepLayout } from './document/mix-prep-layout'
import { REMIX_TASK_STATUS_SUCCESS } from './saving/task-view'
import { useOpenTask } from './saving/use-open-task'
import { EasyMixContent } from './wizard/easy-mix-content'
import { PageScreen } from './wizard/page-screens'
import { toWizardStep } from './wizard/steps'
import { usePageTitleBar } from './wizard/use-page-title-bar'
import { useShownTaskId } from './wizard/use-shown-task'

export interface EasyMixPageProps {
  pageKey: string
  taskId?: number
  layout: MixPrepLayout
  /** 1 by default. */
  initialWizardStep?: number
  onNavigateHome: () => void
  /** Once everything that was pending is saved. */
  onNavigateTrackEdit: (taskId?: number) => void
  onRegisterProjectTitle: (title: string) => void
}

export function EasyMixPage({ pageKey, taskId, layout, initialWizardStep = 1, ...callbacks }: EasyMixPageProps) {
  const { onNavigateHome, onNavigateTrackEdit, onRegisterProjectTitle } = callbacks
  const root = useRef<HTMLElement>(null)
  const shownTaskId = useShownTaskId(taskId)
  const page = useOpenTask({ taskId: shownTaskId, pageKey, page: root, showsMaterials: layout === 'wizard' })
  const { setActiveRemixTaskId, markMixTouched } = useWorkbenchEditor()
  const { view, loads, flush } = page

  const title = view?.title.trim() ?? ''
  useEffect(() => onRegisterProjectTitle(title), [title, onRegisterProjectTitle])
  useEffect(() => {
    if (!taskId && loads > 0) setActiveRemixTaskId(shownTaskId)
  }, [taskId, loads, shownTaskId, setActiveRemixTaskId])

  const goHome = useCallback(async () => {
    if (await flush()) onNavigateHome()
  }, [flush, onNavigateHome])
  const enterTrackEdit = useCallback(async () => {
    if (!(await flush())) return
    markMixTouched(shownTaskId)
    setActiveRemixTaskId(shownTaskId)
    onNavigateTrackEdit(shownTaskId)
  }, [flush, markMixTouched, setActiveRemixTaskId, shownTaskId, onNavigateTrackEdit])

  const compare = useCompare()
  /** The script page has only the first one. */
  const [step, setStep] = useState(() => toWizardStep(initialWizardStep))
  usePageTitleBar({ pageKey, compare, flush, goHome })

  // A task without a source video begins with an empty script, which only the script page can fill.
  const hasScript = page.shots.length > 0 || layout === 'pro-prep'
  const isReady = view?.taskStatus === REMIX_TASK_STATUS_SUCCESS && hasScript && loads > 0
  // What was read once stays on screen, also when it can't be read again.
  const isShown = isReady && !page.isMissing
  return (
    <main ref={root} className="easy-mix-page" data-testid={layout === 'wizard' ? 'easy-mix-page' : 'pro-mix-page'}>
      {isShown ? (
        <EasyMixContent
          {...{ pageKey, layout, page, view, compare, enterTrackEdit, step, setStep }}
          key={shownTaskId}
        />
      ) : (
        <PageScreen page={page} onHome={goHome} />
      )}
    </main>
  )
}
