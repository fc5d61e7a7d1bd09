import { type MouseEvent, useEffect, useRef, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useLatest } from '../../../ui/use-latest'
import type { BusinessItem } from '../document/business-outputs'
import type { TreeRow } from '../document/cloud-tree'

export type MenuTarget =
  | { of: 'sidebar' | 'grid' | 'bin' }
  | { of: 'row'; row: TreeRow }
  | { of: 'card'; item: CloudItem }
  | { of: 'binned'; item: CloudItem }
  | { of: 'output'; item: BusinessItem }

export interface DriveMenuState {
  x: number
  y: number
  target: MenuTarget
}

function menuKey(target: MenuTarget): string {
  if (target.of === 'row') return `row ${target.row.node.id}`
  return 'item' in target ? `${target.of} ${target.item.id}` : target.of
}

/** The one context menu of the page: at the pointer, or below the button that opened it. */
export function useDriveMenu() {
  const [menu, setMenu] = useState<DriveMenuState | null>(null)
  const latest = useLatest(menu)
  const openAtPress = useRef<string>(undefined)
  useEffect(() => {
    // The press itself closes the menu, so the click that follows would open it again.
    const remember = () => {
      openAtPress.current = latest.current ? menuKey(latest.current.target) : undefined
    }
    window.addEventListener('pointerdown', remember, true)
    return () => window.removeEventListener('pointerdown', remember, true)
  }, [latest])

  /** `below` is what the keyboard is at, when that is not the element that heard the event. */
  const open = (event: MouseEvent, target: MenuTarget, below?: Element | null) => {
    event.preventDefault()
    event.stopPropagation()
    if (event.type !== 'click' && !below) return setMenu({ x: event.clientX, y: event.clientY, target })
    if (event.detail > 0 && openAtPress.current === menuKey(target)) return
    const { left, bottom } = (below ?? event.currentTarget).getBoundingClientRect()
    setMenu({ x: left, y: bottom, target })
  }
  return { menu, open, close: () => setMenu(null), openKey: menu ? menuKey(menu.target) : undefined }
}

export type DriveMenus = ReturnType<typeof useDriveMenu>
