import { type KeyboardEvent, type MouseEvent, useId } from 'react'
import { enterClips, leaveClips, pressOnClips, reachedClip } from '../gestures/clip-keys'
import { isDragging, type Lanes } from '../gestures/clip-pointer'
import { type Editor, useEditorView } from '../state/editor'
import { contextMenuByKey } from './menus/context-menus'
import type { ContextMenuAt } from './menus/menu-entry'

/** The timeline's clips are one stop of the Tab key. What lies within, such as buttons, has its keys to itself. */
export function useClipKeys(editor: Editor, lanes: Lanes, openMenu: (menu: ContextMenuAt | undefined) => void) {
  const id = useId()
  const reachedId = useEditorView(editor, (view) => view.reachedId)
  // Another name for each clip, or a screen reader would not notice the next one.
  const reachedMarkId = reachedId === undefined ? undefined : `${id}${reachedId}`
  const isOwn = ({ target, currentTarget }: KeyboardEvent | MouseEvent) => target === currentTarget
  return {
    reachedMarkId,
    keys: {
      tabIndex: lanes.rows.some(({ track }) => track.clips.length > 0) ? 0 : -1,
      'aria-activedescendant': reachedMarkId,
      // The key that brought the focus here comes up here.
      onKeyUp: (event: KeyboardEvent) => {
        if (event.key === 'Tab' && isOwn(event)) enterClips(editor, lanes)
      },
      onKeyDown: (event: KeyboardEvent) => {
        const hasModifier = event.ctrlKey || event.metaKey || event.altKey
        if (hasModifier || !isOwn(event) || isDragging(editor)) return
        if (pressOnClips(editor, lanes, event)) event.preventDefault()
      },
      onPointerDownCapture: () => leaveClips(editor),
      onContextMenu: (event: MouseEvent) => {
        if (!isOwn(event) || !reachedClip(editor, lanes)) return
        event.preventDefault()
        openMenu(contextMenuByKey(editor, lanes))
      },
    },
  }
}
