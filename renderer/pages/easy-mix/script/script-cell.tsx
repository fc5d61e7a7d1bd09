import { useSyncExternalStore } from 'react'
import type { TaskShot } from '../../../../common/records/remix'
import type { ShotEditing } from '../saving/shot-editing'
import { ShotScriptEditor } from './lines/line-editor'
import type { RewriteCells } from './rewrite/rewrite-cells'
import { RewriteSkeleton, RewriteStreamText, ScriptLines } from './rewrite/rewrite-lines'

interface ShotScriptCellProps {
  shot: TaskShot
  /** Its place in the table, from 0. */
  row: number
  placeholder?: string
  cells: RewriteCells
  editing: ShotEditing
}

/** The lines of a shot; while they are being rewritten, what there is of the new ones. */
export function ShotScriptCell({ shot, row, placeholder, cells, editing }: ShotScriptCellProps) {
  const { shotId, rewriteTexts, scriptText } = shot
  /** What is read aloud as long as no line has words. */
  const heard = rewriteTexts.some((line) => line.trim()) ? '' : scriptText.trim()
  const rewritten = useSyncExternalStore(cells.subscribe, () => cells.of(shotId))
  if (!rewritten)
    return (
      <ShotScriptEditor
        variant="compact"
        texts={rewriteTexts}
        placeholder={heard || placeholder}
        onChange={(lines) => editing.setShotLines(shotId, lines)}
        onBlurCommit={(lines) => editing.commitShotLines(shotId, lines)}
      />
    )
  const { texts = rewriteTexts.filter((line) => line.trim()), awaited, isTyped, isActive } = rewritten
  if (isTyped) return <RewriteStreamText texts={texts} active={isActive} testId={`easy-mix-rewrite-stream-${row}`} />
  return (
    <>
      {texts.length > 0 && <ScriptLines texts={texts} dimmed />}
      <RewriteSkeleton count={awaited} after={texts.length} testId={`easy-mix-rewrite-skeleton-${row}`} />
    </>
  )
}
