import { useContext, useEffect } from 'react'
import { AuthContext } from '../account/auth-provider'
import { makeShelf } from '../workbench/saving/shelf'

/** After the first page is there. */
const DELAY_MS = 1000

type Deliver = (taskId: number) => Promise<void>

/** What saves each kind of document comes with the page that edits it. */
const KINDS: Readonly<Record<string, () => Promise<Deliver>>> = {
  timeline: async () => {
    const { timelineDrafts } = await import('../pages/mix-edit/document/timeline-drafts')
    return (taskId) => timelineDrafts.deliver(taskId)
  },
  shots: async () => {
    const { shotDrafts } = await import('../workbench/saving/shot-drafts')
    return (taskId) => shotDrafts.deliver(taskId)
  },
  choices: async () => {
    const { choiceDrafts } = await import('../pages/easy-mix/saving/choices')
    return (taskId) => choiceDrafts.deliver(taskId)
  },
}

async function deliverKeptWork(userId: number): Promise<void> {
  for (const [, kind, taskId] of await makeShelf().keysOf(userId)) {
    const deliver = await KINDS[kind]?.()
    await deliver?.(taskId)
  }
}

/** What an earlier window of this user could not save goes out by itself. */
export function useKeptWork(): void {
  const userId = useContext(AuthContext)?.session?.userId
  useEffect(() => {
    if (!userId) return
    // Without a shelf, or without a way to the code, it waits until its task is opened.
    const timer = window.setTimeout(() => void deliverKeptWork(userId).catch(() => {}), DELAY_MS)
    return () => window.clearTimeout(timer)
  }, [userId])
}
