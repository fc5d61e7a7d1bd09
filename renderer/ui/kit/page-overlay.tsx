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

export function setActiveOverlayPage(page: string | null): void {
  activePage = page
  for (const [key, root] of roots) root.dataset.pageOverlayActive = String(key === page)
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

/** Where the surrounding page draws what lies above it: its overlay root, or the body outside any page. */
export function useOverlayContainer(): HTMLElement {
  const page = useContext(PageOverlayContext)
  return page === null ? document.body : ensureOverlayRoot(page)
}

export function PageOverlayPortal({ children }: { children: ReactNode }) {
  return createPortal(children, useOverlayContainer())
}
