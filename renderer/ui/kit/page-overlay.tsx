import { createContext, type ReactNode, useContext, useEffect } from 'react'
import { createPortal } from 'react-dom'

// Pages stay mounted while hidden. What a page draws above itself lies in a root of its own at the end of the body,
// and only the root of the page on screen is seen.
const roots = new Map<string, HTMLElement>()
let activePage: string | null = null

const PageOverlayContext = createContext<string | null>(null)

export function ensureOverlayRoot(page: string): HTMLElement {
  const stored = roots.get(page)
  if (stored?.isConnected) return stored
  const root = document.createElement('div')
  root.className = 'page-overlay-root'
  root.dataset.pageOverlay = page
  root.dataset.pageOverlayActive = String(page === activePage)
  document.body.append(root)
  roots.set(page, root)
  return root
}

/** Where the focus was in a page's dialogs when the page was left. */
const leftFocus = new Map<string, HTMLElement>()

export function setActiveOverlayPage(page: string | null): void {
  const { activeElement } = document
  const left = activePage !== null && roots.get(activePage)
  if (activePage !== null && left && activeElement instanceof HTMLElement && left.contains(activeElement))
    leftFocus.set(activePage, activeElement)
  activePage = page
  for (const [key, root] of roots) root.dataset.pageOverlayActive = String(key === page)
  if (page === null) return
  const focused = leftFocus.get(page)
  leftFocus.delete(page)
  if (focused?.isConnected) focused.focus()
}

/** How many scopes of a page are mounted. */
const scopes = new Map<string, number>()
const countScope = (page: string, change: 1 | -1) => scopes.set(page, (scopes.get(page) ?? 0) + change)

function releaseOverlayRoot(page: string): void {
  const root = roots.get(page)
  if (!root || scopes.get(page) || root.childElementCount > 0) return
  root.remove()
  roots.delete(page)
}

export function PageOverlayScope({ page, children }: { page: string; children: ReactNode }) {
  useEffect(() => {
    ensureOverlayRoot(page)
    countScope(page, 1)
    return () => {
      countScope(page, -1)
      // Strict mode takes a scope away and brings it back at once; its portals then still hold the same root.
      queueMicrotask(() => releaseOverlayRoot(page))
    }
  }, [page])
  return <PageOverlayContext value={page}>{children}</PageOverlayContext>
}

/** Key of the surrounding page; null outside any page. */
export const useOverlayPage = (): string | null => useContext(PageOverlayContext)
/** What lies outside all pages is always shown. */
export const isOverlayPageShown = (page: string | null): boolean =>
  page === null || activePage === null || page === activePage

/** Where the surrounding page draws what lies above it: its overlay root, or the body outside any page. */
export function useOverlayContainer(): HTMLElement {
  const page = useContext(PageOverlayContext)
  return page === null ? document.body : ensureOverlayRoot(page)
}

export function PageOverlayPortal({ children }: { children: ReactNode }) {
  return createPortal(children, useOverlayContainer())
}
