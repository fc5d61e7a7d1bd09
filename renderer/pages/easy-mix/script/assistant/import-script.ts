import type { TaskShot } from '../../../../../common/records/remix'
import type { RewriteImportMode } from '../rewrite/merge-rewrite'
import type { ScriptTableRow } from './chat-messages'

/** "1. " or "2、", but not the 3. of 3.5折. */
const LINE_NUMBER = /^\s*\d+\s*(?:、|\.(?!\d))\s*/
const PLACEHOLDER = /^请输入(?:或添加)?(?:台词|文案)/

const presentLines = ({ rewriteTexts }: TaskShot): string[] =>
  rewriteTexts.map((line) => line.replace(LINE_NUMBER, '').trim()).filter((line) => line && !PLACEHOLDER.test(line))

/** Rows that no shot is there for. */
export function countLeftOut(shots: readonly TaskShot[], rows: readonly ScriptTableRow[]): number {
  const ids = rows.flatMap(({ shotId }) => shotId || [])
  if (!ids.length) return Math.max(0, rows.length - shots.length)
  return ids.filter((id) => !shots.some(({ shotId }) => shotId === id)).length
}

/** Rows with the id of a shot go to that shot, others to the shots in turn. No shots are added. */
export function importScriptRows(
  shots: readonly TaskShot[],
  rows: readonly ScriptTableRow[],
  mode: RewriteImportMode,
  chosenIds: readonly string[] = [],
): TaskShot[] {
  const byId = new Map(rows.flatMap((row) => (row.shotId ? [[row.shotId, row]] : [])))
  const inTurn = rows.values()
  const rowFor = ({ shotId }: TaskShot): ScriptTableRow | undefined => {
    if (byId.size) return byId.get(shotId)
    return chosenIds.length && !chosenIds.includes(shotId) ? undefined : inTurn.next().value
  }
  return shots.map((shot) => {
    const row = rowFor(shot)
    const written = row?.lines.filter((line) => line.trim()) ?? []
    if (!row || !written.length) return shot
    const replaces = mode === 'OVERWRITE'
    return {
      ...shot,
      rewriteTexts: replaces ? written : [...presentLines(shot), ...written],
      sceneDesc: (replaces && row.sceneDesc) || shot.sceneDesc,
    }
  })
}
