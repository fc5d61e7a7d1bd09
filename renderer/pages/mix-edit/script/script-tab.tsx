import { slotsOf, storyboardSlotAtOrEnd } from '../../../model/document/lookup'
import { secondsToTicks } from '../../../model/document/time'
import { useStore } from '../../../ui/store'
import type { EditorSession } from '../session/editor-session'
import { ScriptPanel, type ScriptPanelProps } from './script-panel'
import type { ScriptRow } from './script-rows'

type ScriptTabProps = Omit<ScriptPanelProps, 'activeRowId' | 'onSelectRow' | 'onOpenBatchRead'> & {
  session: EditorSession
}

/** Rows and slots belong together by id, else by their places. */
const rowOfSlot = (rows: readonly ScriptRow[], slotId: string, place: number): ScriptRow | undefined =>
  rows.find(({ id }) => id === slotId) ?? rows[place]

/** The script beside the timeline: the shot under the playhead is marked, and a chosen one is gone to. */
export function ScriptTab({ session, ...panel }: ScriptTabProps) {
  const { playback, selection } = session
  const { rows } = panel
  const project = useStore(session.shown, ({ snapshot }) => snapshot?.project)
  const activeRowId = useStore(playback, ({ playhead }) => {
    const slot = project && storyboardSlotAtOrEnd(project, secondsToTicks(playhead))
    return slot && rowOfSlot(rows, slot.id, slotsOf(project).indexOf(slot))?.id
  })
  const goToRow = (rowId: string) => {
    const slots = project ? slotsOf(project) : []
    const slot = slots.find(({ id }) => id === rowId) ?? slots[rows.findIndex(({ id }) => id === rowId)]
    if (slot) session.goToSlot(slot.id)
  }
  return (
    <ScriptPanel {...panel} activeRowId={activeRowId} onSelectRow={goToRow} onOpenBatchRead={selection.readScript} />
  )
}
