import { WORKBENCH_NAVIGATE_EVENT } from '../shell/page-events'

/** A video that the home page leaves for the viral replicate page. */
export type WorkbenchCreateHandoff = { kind: 'link'; url: string } | { kind: 'local'; path: string; name: string }

// The two pages are never mounted at the same time.
let waiting: WorkbenchCreateHandoff | null = null

export function setWorkbenchCreateHandoff(handoff: WorkbenchCreateHandoff): void {
  waiting = handoff
}

/** Empties the slot. */
export function takeWorkbenchCreateHandoff(): WorkbenchCreateHandoff | null {
  const taken = waiting
  waiting = null
  return taken
}

export const openViralReplicateRoute = () =>
  void window.dispatchEvent(new CustomEvent(WORKBENCH_NAVIGATE_EVENT, { detail: 'ai-film' }))
