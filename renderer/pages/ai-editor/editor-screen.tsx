/*
 * Draws the designed editor and brings it to life. The static tree comes from editorTree; ids then
 * tie clicks, texts, styles, extra rows and live components to its nodes. ScriptRow takes over
 * each table row and ScriptComposer the chat field, and both read the session themselves, so that
 * the screen around them need not follow every change of text. Rows beyond the designed three are
 * cloned from the template and injected into the table body.
 */
import { memo, type RefObject, useContext, useMemo } from 'react'
import type { ShotReply } from '../../../common/records/remix'
import { useI18n } from '../../i18n/locale'
import { DesignScaleContext } from '../../ui/design-scale'
import { findLayoutNode } from '../../ui/layout-tree/find-layout-node'
import type { LayoutNode } from '../../ui/layout-tree/layout-node'
import { LayoutNodeView } from '../../ui/layout-tree/layout-node-view'
import type { SlotOverride } from '../../ui/layout-tree/overrides'
import { useStore } from '../../ui/store'
import { AiChatComposer, type AiChatComposerHandle } from './chat/ai-chat-composer'
import { CHAT_HIDDEN_NODE_IDS, COMPOSER_ID } from './design/assistant-sidebar'
import { editorTree, ROW_COUNT_ID, TAB_BAR_HEIGHT } from './design/editor-tree'
import { ADD_ROW_ID, BATCH_REWRITE_ID, PANE_IDS, TABLE_BODY_ID, TEMPLATE_ROW_ID } from './design/script-content'
import { type EditorSession, shotNameOf } from './editor-session'
import { cloneTableRow, rowIds } from './table/row-copies'
import { ScriptRow } from './table/script-row'

/**
 * Has to match the number of rows that scriptContent builds, or copies would overlap designed rows
 * or leave a gap.
 */
const DESIGN_ROWS = 3
const HIDDEN = { display: 'none' }
/** The design ends a little before the page does. */
const TO_FOOT = { height: 'auto', bottom: 0 }
/**
 * Keyed by the ids of the rail, the assistant and the script. The first two stretch only
 * downwards, the script also to the right edge.
 */
const EDGES = {
  '5:22': TO_FOOT,
  '5:23': TO_FOOT,
  '5:24': { ...TO_FOOT, width: 'auto', right: 0 },
  // Or the frame around it would cut the scroll bar.
  [TABLE_BODY_ID]: { width: '100%' },
}
/**
 * Built once, beside EDGES, so that a redraw hands on the same object instead of a new one.
 */
const EDGES_WITH_CHAT = { ...EDGES, ...Object.fromEntries(CHAT_HIDDEN_NODE_IDS.map((id) => [id, HIDDEN])) }
const PRESSABLE = { cursor: 'pointer' }

interface EditorScreenProps {
  session: EditorSession
  /**
   * Decides how many copies, row slots and shot names there are; with 5, the copies get the
   * indices 3 and 4.
   */
  rowCount: number
  /** These never change. */
  actions: { readLines: () => readonly string[]; importShots: (shots: readonly ShotReply[]) => void }
  /**
   * Filled by AiChatComposer and read by the batch rewrite button, which does nothing while the
   * ref is empty.
   */
  composer: RefObject<AiChatComposerHandle | null>
  onAddRow: () => void
}

/** The designed screen with its rows, its chat and what can be pressed. It is not drawn again while somebody types. */
export const EditorScreen = memo(function EditorScreen(props: EditorScreenProps) {
  const { session, rowCount, actions, composer, onAddRow } = props
  const { t } = useI18n()
  const { sy } = useContext(DesignScaleContext)
  // Asks only whether a chat has begun. Selecting the messages or the draft here would tie the
  // whole screen to them.
  const hasChat = useStore(session, ({ chatStart }) => chatStart !== '')
  const tree = useMemo(() => editorTree(t), [t])
  // The cast holds because the tree always contains the third row. A count below three gives a
  // negative length, which Array.from treats as zero, so there are no copies then.
  const copies = useMemo(() => {
    const template = findLayoutNode(tree, TEMPLATE_ROW_ID) as LayoutNode
    return Array.from({ length: rowCount - DESIGN_ROWS }, (_, index) => cloneTableRow(template, index + DESIGN_ROWS))
  }, [tree, rowCount])

  // A slot replaces the node with the same id by what `render` returns.
  const slots: Record<string, SlotOverride> = {
    [COMPOSER_ID]: {
      render: (_node, style) => <ScriptComposer {...{ session, rowCount, actions, composer, style }} />,
    },
  }
  // Designed rows and copies are treated alike: rowIds(3).row is "row-clone-3", the very id that
  // cloneTableRow gave the first copy.
  for (let index = 0; index < rowCount; index++)
    slots[rowIds(index).row] = { render: (node) => <ScriptRow node={node} index={index} session={session} /> }
  // The tree still contains the browser tabs at its top, so it is moved up by their height; the
  // scale turns design units into screen units.
  return (
    <LayoutNodeView
      node={tree}
      style={{ position: 'absolute', left: 0, top: -TAB_BAR_HEIGHT * sy }}
      interactive={{
        [PANE_IDS.table]: { onClick: () => session.set({ pane: 'table' }) },
        [PANE_IDS.script]: { onClick: () => session.set({ pane: 'script' }) },
        [ADD_ROW_ID]: { onClick: onAddRow, style: PRESSABLE },
        [BATCH_REWRITE_ID]: { onClick: () => composer.current?.fillBatchRewrite(), style: PRESSABLE },
      }}
      textOverrides={{ [ROW_COUNT_ID]: t('aiEditor.design.rowCount', { rows: rowCount }) }}
      childInjections={{ [TABLE_BODY_ID]: copies }}
      styleOverrides={hasChat ? EDGES_WITH_CHAT : EDGES}
      slotOverrides={slots}
    />
  )
})

interface ScriptComposerProps extends Pick<EditorScreenProps, 'session' | 'rowCount' | 'actions' | 'composer'> {
  style: React.CSSProperties
}

/**
 * A component of its own because it follows the shot names: renaming a shot redraws this part and
 * not the whole screen.
 */
function ScriptComposer({ session, rowCount, actions, composer, style }: ScriptComposerProps) {
  const names = useStore(session, ({ shotNames }) => shotNames)
  const shotNames = useMemo(
    () => Array.from({ length: rowCount }, (_, row) => shotNameOf(names, row)),
    [names, rowCount],
  )
  // Runs when the composer asks, so lines and scene notes are those of that moment. An empty note
  // becomes undefined, and an unnamed shot gets its numbered default name.
  const readShots = () =>
    actions.readLines().map((talk, row) => ({
      name: shotNameOf(names, row),
      talk,
      sceneDesc: session.state.sceneNotes[row] || undefined,
    }))
  return (
    <AiChatComposer
      ref={composer}
      treskId={COMPOSER_ID}
      onImportScript={actions.importShots}
      {...{ session, style, shotNames, readShots }}
    />
  )
}
