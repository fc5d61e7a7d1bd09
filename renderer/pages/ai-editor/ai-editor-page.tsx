/*
 * Shows the script editor, a line that tells the current pane and row count, and the import dialog
 * while a choice is awaited. The rows come from the workbench, and the session found through it
 * holds the pane. The screen gets actions that read the rows and start an import; useScriptImport
 * then tells through isAsking whether the dialog stands, and choose or cancel ends it.
 */
import { type MouseEvent, useContext, useLayoutEffect, useMemo, useRef } from 'react'
import { useI18n } from '../../i18n/locale'
import { DesignScaleContext, DesignScaleProvider } from '../../ui/design-scale'
import { useStore } from '../../ui/store'
import { useLatest } from '../../ui/use-latest'
import { useWorkbench } from '../../workbench/workbench-provider'
import './ai-editor-page.css'
import type { AiChatComposerHandle } from './chat/ai-chat-composer'
import { DESIGN_HEIGHT, TAB_BAR_HEIGHT } from './design/editor-tree'
import { TABLE_BODY_ID } from './design/script-content'
import { EditorScreen } from './editor-screen'
import { sessionOf, shownRowCount } from './editor-session'
import { ImportDialog } from './table/import-dialog'
import { useScriptImport } from './table/use-script-import'

export interface AiEditorPageProps {
  onGoHome: () => void
  /** Takes a page key or tab key. */
  onNavigate: (key: string) => void
}

/** A script, shot by shot, with an assistant beside it. */
export function AiEditorPage({ onGoHome, onNavigate }: AiEditorPageProps) {
  const { t } = useI18n()
  const { sx, sy } = useContext(DesignScaleContext)
  const workbench = useWorkbench()
  const { scriptRows } = workbench
  const session = sessionOf(workbench)
  const pane = useStore(session, (state) => state.pane)
  const { isAsking, importShots, choose, cancel } = useScriptImport(session, workbench)
  const page = useRef<HTMLDivElement>(null)
  const composer = useRef<AiChatComposerHandle>(null)
  // The actions look up the rows and the import at the moment of the call. The object itself can
  // thus stay the same between renders and still never work with old rows.
  const latest = useLatest({ scriptRows, importShots })
  const actions = useMemo(
    () => ({
      readLines: () => latest.current.scriptRows,
      importShots: (...shots: Parameters<typeof importShots>) => latest.current.importShots(...shots),
    }),
    [latest],
  )
  useEndShownWhenLonger(page, scriptRows.length)

  // One listener serves the links of the whole page. It looks upward from the clicked element, so
  // a click on an icon inside a link counts too. The home link is tried first and ends the search.
  const followLink = ({ target }: MouseEvent) => {
    if (!(target instanceof Element)) return
    if (target.closest('[data-home-nav="true"]')) return onGoHome()
    const link = target.closest<HTMLElement>('[data-nav-target]')
    if (link) onNavigate(link.dataset.navTarget ?? '')
  }
  const rowCount = shownRowCount(scriptRows)
  // The design's place for browser tabs is left out, and the rest fills the page.
  const scale = { sx, sy: (sy * DESIGN_HEIGHT) / (DESIGN_HEIGHT - TAB_BAR_HEIGHT) }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: hears the clicks on links inside
    <div ref={page} className="ai-editor" onClick={followLink}>
      <DesignScaleProvider {...scale}>
        <EditorScreen
          session={session}
          rowCount={rowCount}
          actions={actions}
          composer={composer}
          onAddRow={workbench.addScriptRow}
        />
      </DesignScaleProvider>
      <p className="ai-editor__pane num">
        {t('aiEditor.currentPane', {
          pane: t(pane === 'table' ? 'aiEditor.paneTable' : 'aiEditor.paneVoice'),
          rows: rowCount,
        })}
      </p>
      {isAsking && <ImportDialog onChoose={choose} onClose={cancel} />}
    </div>
  )
}

function useEndShownWhenLonger(page: React.RefObject<HTMLElement | null>, length: number) {
  const last = useRef(length)
  // Runs before the browser paints, so the table is not seen at its old place first. Going from 4
  // rows to 5 scrolls to the end; going from 5 to 4 does not, nor does the first render, as the
  // remembered length starts out equal.
  useLayoutEffect(() => {
    const isLonger = length > last.current
    last.current = length
    const table = isLonger && page.current?.querySelector(`[data-tresk-id="${TABLE_BODY_ID}"]`)
    if (table) table.scrollTop = table.scrollHeight
  }, [page, length])
}
