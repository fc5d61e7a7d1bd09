import { useCallback, useSyncExternalStore } from 'react'
import type { ShotScriptCellProps } from '../mounts'
import { ShotScriptEditor } from './lines/line-editor'

/** The lines of a shot; while they are being rewritten, what is there of the new ones. */
export function ShotScriptCell({ shot, row, placeholder, cells, editing }: ShotScriptCellProps) {
  return (
    <ShotScriptEditor
      variant="compact"
      texts={shot.rewriteTexts}
      placeholder={placeholder}
      onChange={(lines) => editing.setShotLines(shot.shotId, lines)}
      onBlurCommit={(lines) => editing.commitShotLines(shot.shotId, lines)}
    />
  )
}
