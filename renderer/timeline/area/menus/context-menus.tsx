import type { ClipPlace } from '../../../model/document/lookup'
import { PointMenu } from '../../../ui/kit/menu'
import { selectedPlaces } from '../../editing/selected-clips'
import { reachedClip } from '../../gestures/clip-keys'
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
  return menuOf(editor, { x, y }, { tick: Math.max(0, tick), trackId: row.track.id }, hitUnder(editor, lanes, event))
}

function menuOf(editor: Editor, at: { x: number; y: number }, place: ContextMenuAt['place'], hit?: ClipPlace) {
  if (hit && !editor.state.selection.has(hit.clip.id)) editor.select([hit.clip.id])
  return { ...at, place, clips: hit ? selectedPlaces(editor) : [] }
}

/** For the clip that the keyboard has reached. */
export function contextMenuByKey(editor: Editor, lanes: Lanes): ContextMenuAt | undefined {
  const reached = reachedClip(editor, lanes)
  const row = lanes.rows.find(({ track }) => track === reached?.track)
  if (!reached || !row) return undefined
  const tick = reached.clip.timelineStart
  return menuOf(editor, editor.viewport.pointOf(tick, row.top + row.height), { tick, trackId: row.track.id }, reached)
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
