/*
 * Draws the shared menu of a work at the place where it was asked for and keeps it inside the
 * window. It first renders at the wanted place, is measured, and moves before the browser paints.
 * Entries hand the work to the provider's dialogs. It goes away in two manners: `leave` gives the
 * focus back to the opener, whereas plain `close` does not touch the focus.
 */
import { Clapperboard, ListVideo, PencilLine, Trash2 } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { PageOverlayPortal } from '../../../ui/kit/page-overlay'
import { useEscape } from '../../../ui/kit/use-escape'
import { focusFirstEntry, MenuEntries, MenuEntry } from '../menu/menu-entries'
import type { WorkContextMenuState, WorkMenuState } from './use-work-context-menu'
import { useRemixExportWorks } from './works-provider'

const WINDOW_MARGIN = 8

export function WorkContextMenu({ menu, ...actions }: WorkContextMenuState) {
  // Another place makes another menu, with fresh position and focus. Hovering and then clicking
  // the same button keeps the key, so the menu stays as it is.
  return menu && <OpenWorkMenu key={`${menu.x},${menu.y}`} menu={menu} {...actions} />
}

type OpenWorkMenuProps = Omit<WorkContextMenuState, 'menu'> & { menu: WorkMenuState }

function OpenWorkMenu({ menu, close, hoverStart, hoverEnd }: OpenWorkMenuProps) {
  const { t } = useI18n()
  const { work, x, y, above, opener, byKeyboard } = menu
  const { openTaskWorks, openTaskPreview, openTaskRename, openTaskDelete } = useRemixExportWorks()
  const box = useRef<HTMLDivElement>(null)
  const [place, setPlace] = useState({ left: x, top: y })
  // Its size depends on the language. It never covers its button, or a click meant for that would hit an entry.
  useLayoutEffect(() => {
    const { offsetWidth = 0, offsetHeight = 0 } = box.current ?? {}
    // In a window 800 high, a menu of 150 at y 700 would reach 850, beyond the limit of 792. With
    // `above` at 660 its top becomes 510.
    const fitsBelow = y + offsetHeight <= innerHeight - WINDOW_MARGIN
    const left = Math.min(x, innerWidth - offsetWidth - WINDOW_MARGIN)
    const top = fitsBelow ? y : above - offsetHeight
    // The margin wins in the end: a menu larger than the window keeps its top left corner in view.
    setPlace({ left: Math.max(WINDOW_MARGIN, left), top: Math.max(WINDOW_MARGIN, top) })
  }, [x, y, above])
  useEffect(() => {
    if (byKeyboard) focusFirstEntry(box.current)
  }, [byKeyboard])
  // Before a dialog that an entry opens takes the focus, and remembers where it was.
  const leave = () => {
    // The focus moves while the menu still exists; removing the focused entry first would drop it
    // to the body.
    opener?.focus({ preventScroll: true })
    close()
  }
  useEscape(leave)
  // Uses `close` and not `leave`, so that a press elsewhere does not have its focus taken back.
  useClosing(box, close)
  return (
    <PageOverlayPortal>
      <div
        ref={box}
        className="pop"
        data-state="open"
        style={{ position: 'fixed', ...place }}
        onPointerEnter={hoverStart}
        onPointerLeave={hoverEnd}
      >
        <MenuEntries label={t('home.recent.moreActions')} onClose={leave}>
          <MenuEntry icon={<ListVideo className="i" />} onSelect={() => openTaskWorks(work)}>
            {t('home.recent.worksList')}
          </MenuEntry>
          <MenuEntry icon={<Clapperboard className="i" />} onSelect={() => openTaskPreview(work)}>
            {t('home.recent.generateMix')}
          </MenuEntry>
          <MenuEntry icon={<PencilLine className="i" />} onSelect={() => openTaskRename(work)}>
            {t('easyMix.work.rename')}
          </MenuEntry>
          <MenuEntry danger icon={<Trash2 className="i" />} onSelect={() => openTaskDelete(work)}>
            {t('common.delete')}
          </MenuEntry>
        </MenuEntries>
      </div>
    </PageOverlayPortal>
  )
}

type Box = { readonly current: HTMLElement | null }

/** The menu belongs to a place on the screen: it goes when the place moves, or with a press beside it. */
function useClosing(box: Box, close: () => void): void {
  useEffect(() => {
    const pressed = ({ target }: Event) => {
      if (!box.current?.contains(target as Node)) close()
    }
    window.addEventListener('pointerdown', pressed, true)
    // Scroll events of inner elements do not bubble, so they are caught on the way down. The same
    // phase lets a press be seen even if its target stops it.
    window.addEventListener('scroll', close, true)
    window.addEventListener('resize', close)
    return () => {
      window.removeEventListener('pointerdown', pressed, true)
      window.removeEventListener('scroll', close, true)
      window.removeEventListener('resize', close)
    }
  }, [box, close])
}
