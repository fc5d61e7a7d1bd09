/*
 * Draws one table row with its three editable cells: name, line and scene note. Names and notes
 * live in the editor session, while the line lives in the workbench, where it is stored without
 * its leading number. Each change is written to its source, and the new value comes back through
 * the hooks.
 */
import { memo, useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { LayoutNode } from '../../../ui/layout-tree/layout-node'
import { LayoutNodeView } from '../../../ui/layout-tree/layout-node-view'
import { useStore } from '../../../ui/store'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { type EditorSession, shotNameOf, withText } from '../editor-session'
import { numberedLine, stripLeadingNumber } from './line-number'
import { rowIds } from './row-copies'

interface ScriptRowProps {
  node: LayoutNode
  index: number
  session: EditorSession
}

/** One shot of the table. Typing in one row draws no other. */
export const ScriptRow = memo(function ScriptRow({ node, index, session }: ScriptRowProps) {
  const { t } = useI18n()
  const { scriptRows, addScriptRow, updateScriptRow } = useWorkbench()
  const name = useStore(session, ({ shotNames }) => shotNameOf(shotNames, index))
  const note = useStore(session, ({ sceneNotes }) => sceneNotes[index] ?? '')
  const line = numberedLine(scriptRows[index] ?? '')
  // The table shows three rows even of a shorter script.
  const isMissing = index >= scriptRows.length
  // The workbench's rows are shared, so a change to one line can run every ScriptRow again despite
  // `memo`. With unchanged inputs this returns the same element, and React then skips the drawing
  // below it.
  return useMemo(() => {
    const ids = rowIds(index)
    const cells = {
      [ids.label]: {
        initialValue: name,
        // Reads the list at the time of typing, so that names changed meanwhile in other rows are
        // kept.
        onChange: (text: string) => session.set({ shotNames: withText(session.state.shotNames, index, text) }),
      },
      [ids.line]: {
        initialValue: line,
        placeholder: t('aiEditor.linePlaceholder'),
        // The row has to be added before it is written to. Text that is nothing but a number, such
        // as "1. ", is stripped to an empty string and adds no row.
        onChange: (text: string) => {
          const written = stripLeadingNumber(text)
          if (isMissing && written) addScriptRow()
          updateScriptRow(index, written)
        },
      },
      [ids.scene]: {
        initialValue: note,
        placeholder: t('aiEditor.scenePlaceholder'),
        onChange: (text: string) => session.set({ sceneNotes: withText(session.state.sceneNotes, index, text) }),
      },
    }
    return <LayoutNodeView node={node} editableTexts={cells} />
  }, [node, index, session, name, note, line, isMissing, addScriptRow, updateScriptRow, t])
})
