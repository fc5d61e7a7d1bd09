import { createContext, type ReactNode, useContext, useLayoutEffect, useState } from 'react'
import { Store, useStore } from '../../ui/store'
import { isActivePage, subscribeActivePage } from '../active-page'

/** What the page on screen asks of the title bar. */
export interface TitleBarHandlers {
  /** The user picks another tab; nobody waits for it. */
  onBack?: () => unknown
  /** Takes the place of going home, on the wizard and its preview. */
  onHome?: () => void
  title?: string
  trailing?: ReactNode
  hideTitleBar?: boolean
}

const NONE: TitleBarHandlers = {}

/** One registration at a time: the last one wins. A page that registers is not drawn again when others do. */
export class TitleBarRegistry extends Store<{ handlers: TitleBarHandlers; owner?: string }> {
  constructor() {
    super({ handlers: NONE })
  }

  get handlers() {
    return this.state.handlers
  }

  register(handlers: TitleBarHandlers, owner?: string) {
    this.set({ handlers, owner })
  }

  clear(owner?: string) {
    if (this.state.owner === owner) this.set({ handlers: NONE, owner: undefined })
  }
}

export const TitleBarHandlersContext = createContext(new TitleBarRegistry())

export function TitleBarHandlersProvider({ children }: { children: ReactNode }) {
  const [registry] = useState(() => new TitleBarRegistry())
  return <TitleBarHandlersContext value={registry}>{children}</TitleBarHandlersContext>
}

/** Holds while the page is on screen; without a page key, while the caller is mounted. */
export function useTitleBarHandlers(handlers: TitleBarHandlers, pageKey?: string): void {
  const registry = useContext(TitleBarHandlersContext)
  const { onBack, onHome, title, trailing, hideTitleBar } = handlers
  // Before the paint: a bar that is to be hidden must not be seen first.
  useLayoutEffect(() => {
    const own = { onBack, onHome, title, trailing, hideTitleBar }
    const follow = () => {
      if (pageKey === undefined || isActivePage(pageKey)) registry.register(own, pageKey)
      else registry.clear(pageKey)
    }
    follow()
    const unsubscribe = pageKey === undefined ? undefined : subscribeActivePage(follow)
    return () => {
      unsubscribe?.()
      registry.clear(pageKey)
    }
  }, [registry, pageKey, onBack, onHome, title, trailing, hideTitleBar])
}

export function useActiveTitleBarHandlers(): TitleBarHandlers {
  const registry = useContext(TitleBarHandlersContext)
  return useStore(registry, (state) => state.handlers)
}
