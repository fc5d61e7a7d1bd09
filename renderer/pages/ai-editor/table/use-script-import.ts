/*
 * Carries a reply into the table in two steps. importShots works out the rows and either applies
 * the shots at once or parks them in `pending`, which makes `isAsking` true; `choose` then applies
 * them in the chosen mode and `cancel` drops them. Lines go to the workbench, scene notes to the
 * session.
 */
import { useState } from 'react'
import type { ShotReply } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import type { WorkbenchValue } from '../../../workbench/workbench-context'
import { type EditorSession, shotNameOf, shownRowCount } from '../editor-session'
import { applyReplyShots, type ImportMode, meetsText, withRowsByName } from './reply-shots'

/** Takes the shots of a reply into the table; it asks first where they meet other texts. */
export function useScriptImport(session: EditorSession, workbench: WorkbenchValue) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [pending, setPending] = useState<readonly ShotReply[]>()
  const { scriptRows, addScriptRow, updateScriptRow } = workbench
  const texts = () => ({ lines: scriptRows, sceneNotes: session.state.sceneNotes })

  // Rows are added before any line is written. With 1 stored row and 5 lines, 3 rows are shown, so
  // max(1, 5 - 3) = 2 calls follow.
  const apply = (shots: readonly ShotReply[], mode: ImportMode) => {
    const { lines, sceneNotes, missing } = applyReplyShots(shots, texts(), mode)
    const shown = shownRowCount(scriptRows)
    // A script of fewer than three rows grows to more than three at the first call.
    if (lines.length > scriptRows.length)
      for (let call = 0; call < Math.max(1, lines.length - shown); call++) addScriptRow()
    for (const [row, line] of lines.entries()) updateScriptRow(row, line)
    session.set({ sceneNotes })
    if (missing.length) toast(t('aiEditor.partialRewrite', { shots: missing.join(t('common.commaSep')) }))
  }
  return {
    isAsking: pending !== undefined,
    importShots(reply: readonly ShotReply[]) {
      const { shotNames } = session.state
      const names = Array.from({ length: shownRowCount(scriptRows) }, (_, row) => shotNameOf(shotNames, row))
      // Parked shots already carry their row numbers, so `choose` needs no second look at the
      // names.
      const shots = withRowsByName(reply, names)
      if (meetsText(shots, texts())) setPending(shots)
      else if (shots.length) apply(shots, 'overwrite')
    },
    choose(mode: ImportMode) {
      setPending(undefined)
      // Still holds the parked shots, because setPending changes the value only for the next
      // render.
      if (pending) apply(pending, mode)
    },
    cancel: () => setPending(undefined),
  }
}
