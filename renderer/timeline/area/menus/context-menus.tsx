import { PointMenu } from '../../../ui/kit/menu'
import { selectedPlaces } from '../../editing/selected-clips'
import { hitUnder, type Lanes } from '../../gestures/clip-pointer'
import { rowAt } from '../../gestures/layout'
import type { Editor } from '../../state/editor'
import { ClipEntries, SeveralEntries } from './clip-menu'
import { LaneEntries } from './lane-menu'
import type { ContextMenuAt } from './menu-entry'
import { SlotEntries } from './slot-menu'
import './context-menus.css'

/** A right click selects what it meets, unless that is one of several selected clips. */
export function contextMenuAt(
  editor: Editor,
  lanes: Lanes,
  event: { clientX: number; clientY: number },
): ContextMenuAt | undefined {
  const { clientX: x, clientY: y } = event
  const { tick, top } = editor.viewport.placeOf(x, y)
  const row = rowAt(lanes.rows, top)
  if (!row || row.folded) return undefined
  const hit = hitUnder(editor, lanes, event)
  if (hit && !editor.state.selection.has(hit.clip.id)) editor.select([hit.clip.id])
  const place = { tick: Math.max(0, tick), trackId: row.track.id }
  return { x, y, place, clips: hit ? selectedPlaces(editor) : [] }
}

function entriesFor({ clips }: ContextMenuAt) {
  if (clips.length === 0) return LaneEntries
  if (clips.length > 1) return SeveralEntries
  return clips[0]?.track.kind === 'storyboard' ? SlotEntries : ClipEntries
}

interface ContextMenusProps {
  editor: Editor
  menu: ContextMenuAt | undefined
  onClose: () => void
}

export function ContextMenus({ editor, menu, onClose }: ContextMenusProps) {
  if (!menu) return null
  const Entries = entriesFor(menu)
  return (
    <PointMenu at={menu} onClose={onClose} className="timeline-menu">
      <Entries editor={editor} menu={menu} />
    </PointMenu>
  )
}
