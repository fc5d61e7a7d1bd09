/*
 * Puts the editor's page together: hooks build the session and the features around it, and the
 * cards receive these along with their rectangles from the page layout. The task id leads to the
 * editor, whose phase decides between the timeline and an empty box in its place, and tells the
 * veil about loading and failure. What the timeline reports comes back through one bundle of
 * callbacks gathered from several hooks. The page also hands the window the functions that open
 * its export and its shortcut sheet.
 */
import { type MouseEvent, useEffect, useMemo, useState } from 'react'
import type { MaterialFocusRequest } from '../../shell/material-focus'
import { useStore } from '../../ui/store'
import { useBatchPreview } from './batch-preview/use-batch-preview'
import { useEditor } from './document/use-editor'
import { usePageTask } from './document/use-page-task'
import { useProjectTitle } from './document/use-project-title'
import { useSaving } from './document/use-saving'
import { PageVeil } from './hosts/page-veil'
import { PreviewHost } from './hosts/preview-host'
import { TimelineHost } from './hosts/timeline-host'
import { useArrange } from './hosts/use-arrange'
import { useSettingsResults } from './inspectors/use-settings-results'
import { CardResizers } from './layout/card-resizers'
import { usePageLayout } from './layout/use-page-layout'
import { leaveField, leaveKeys } from './leave-field'
import { LeftCard } from './left-card/left-card'
import type { MixEditCallbacks } from './mix-edit-actions'
import './mix-edit-page.css'
import { ReadingDialogs } from './reading/reading-dialogs'
import { useReadingResults } from './reading/use-reading-results'
import { RightCard } from './right-card/right-card'
import { useScriptImport } from './script/use-script-import'
import { useSelectionHint } from './session/use-selection-hint'
import { ShortcutSheet } from './shortcuts/shortcut-sheet'
import { useSpeedFit } from './speed-fit/use-speed-fit'

/** Without a task it edits the workbench's active one. */
export interface MixEditPageProps extends MixEditCallbacks {
  pageKey: string
  taskId?: number
  /** The resource panel on which it starts. */
  initialTab?: string
  materialFocusRequest?: MaterialFocusRequest
  /** Id of an aspect preset. */
  previewCanvasRatio: string
}

export function MixEditPage(props: MixEditPageProps) {
  const { pageKey, onRegisterExport, onRegisterOpenShortcuts } = props
  // From here on this id counts and not `props.taskId`, which may be undefined.
  const taskId = usePageTask(pageKey, props.taskId)
  const editor = useEditor(pageKey, taskId, props.onProjectSnapshotChange)
  const { session, desk, script, edited } = editor
  // `timeline` may still be undefined, hence the `?.` below. Its number is the key of the timeline
  // host, so another number mounts a fresh host instead of updating the old one.
  const { phase, task, timeline, retry } = edited
  useProjectTitle(taskId, task, props)
  useSaving(timeline?.draft, taskId, props.onRegisterSaveStatus)
  useSelectionHint(session)

  const batchPreview = useBatchPreview(session, taskId, props.onBatchMixPreview)
  const arrange = useArrange(session)
  const speedFit = useSpeedFit(session)
  const scriptImport = useScriptImport(session, script.rows)
  const settingsResults = useSettingsResults()
  const readingResults = useReadingResults()
  const { onTimelineStateChange } = editor
  const { onSpeedApplyResult } = speedFit
  const { onScriptVoiceImportResult } = scriptImport
  // Memoized so that the timeline host gets the same object as long as its parts are the same. The
  // single functions are taken out of their hooks' results above, so that those whole objects need
  // not be dependencies. In the spreads a later source wins over an earlier one with the same
  // name.
  const timelineCallbacks = useMemo(
    () => ({
      ...settingsResults,
      ...readingResults,
      ...arrange.callbacks,
      onSpeedApplyResult,
      onScriptVoiceImportResult,
      onTimelineStateChange,
    }),
    [
      settingsResults,
      readingResults,
      arrange.callbacks,
      onSpeedApplyResult,
      onScriptVoiceImportResult,
      onTimelineStateChange,
    ],
  )

  const [areShortcutsOpen, setShortcutsOpen] = useState(false)
  // The window only gets a way to open the sheet; closing it stays with the page.
  useEffect(() => onRegisterOpenShortcuts(() => setShortcutsOpen(true)), [onRegisterOpenShortcuts])
  // On unmount, or before another gate is registered, an empty function takes the place of the old
  // one, so that the window cannot open the export of a page that is gone.
  useEffect(() => {
    onRegisterExport(batchPreview.exportGate)
    return () => onRegisterExport(() => {})
  }, [onRegisterExport, batchPreview.exportGate])

  // One layout serves the cards, the preview and the resizers, so a drag on a resizer moves
  // everything that depends on it in the same render.
  const layout = usePageLayout()
  const { rects } = layout
  // One handler serves the links of the whole page. `closest` climbs from the clicked element, so
  // a click on an icon inside a link counts as well. An element with both attributes leads home.
  const navigate = ({ target }: MouseEvent) => {
    const link = (target as Element).closest<HTMLElement>('[data-home-nav="true"], [data-nav-target]')
    if (!link) return
    if (link.dataset.homeNav === 'true') props.onGoHome()
    else props.onNavigate(link.dataset.navTarget ?? '')
  }
  // Only a page with a task waits for this: without a task id a missing snapshot does not count as
  // preparing.
  const hasSnapshot = useStore(session.shown, ({ snapshot }) => snapshot !== undefined)
  // Set by the preview host and read by the veil, which are siblings and share it through the
  // page.
  const [isVideoLoading, setVideoLoading] = useState(false)

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: links inside the page have the keyboard themselves
    <main
      className="mix-edit-page"
      data-testid="mix-edit-page"
      data-remix-task-id={taskId}
      data-timeline-resizing={layout.dragged === 'timeline'}
      onPointerDownCapture={leaveField}
      onClick={(event) => {
        // A button or link used by keyboard arrives here as a click too, with a `detail` of 0: it
        // navigates like any other but keeps the focus.
        navigate(event)
        leaveKeys(event)
      }}
    >
      <LeftCard
        session={session}
        pageKey={pageKey}
        task={task}
        isTaskKnown={phase !== 'loading'}
        script={script}
        scriptImport={scriptImport}
        initialTab={props.initialTab}
        onInitialTabConsumed={props.onInitialTabConsumed}
        onNavigate={props.onNavigate}
        rect={rects.left}
      />
      <div className="mix-edit-page__card" style={rects.centre} />
      <PreviewHost
        session={session}
        layout={layout}
        isDragged={layout.dragged === 'preview'}
        canvasRatio={props.previewCanvasRatio}
        onCanvasRatioChange={props.onPreviewCanvasRatioChange}
        onVideoLoadingChange={setVideoLoading}
      />
      <RightCard
        session={session}
        desk={desk}
        rows={script.rows}
        onOneClickSpeed={speedFit.applyOneClickSpeed}
        style={rects.right}
      />
      {phase === 'loading' || phase === 'failed' ? (
        <div className="mix-edit-page__timeline" style={rects.timeline} />
      ) : (
        <TimelineHost
          key={timeline?.number}
          session={session}
          timeline={timeline}
          pageKey={pageKey}
          materialFocusRequest={props.materialFocusRequest}
          callbacks={timelineCallbacks}
          style={rects.timeline}
        />
      )}
      <CardResizers layout={layout} />
      {arrange.dialogs}
      {speedFit.dialog}
      {batchPreview.dialog}
      <ReadingDialogs readings={desk.readings} />
      <ShortcutSheet open={areShortcutsOpen} onClose={() => setShortcutsOpen(false)} />
      <PageVeil
        isLoading={phase === 'loading'}
        isPreparing={isVideoLoading || (taskId !== undefined && !hasSnapshot)}
        hasFailed={phase === 'failed'}
        onRetry={retry}
      />
    </main>
  )
}
