import { type Context, memo, type ReactNode, useContext, useState } from 'react'
import type { PageKey } from '../page-model'
import { TaskCenterContext } from '../task-center/task-center-provider'
import { WorkbenchContext } from '../workbench/workbench-context'

interface KeptPageProps {
  kind: PageKey
  shown: boolean
  children: ReactNode
}

/** A page that lives on while others show. Until it comes back it keeps what it had, its scale included. */
export function KeptPage({ kind, shown, children }: KeptPageProps) {
  return (
    <div className="page-keepalive" data-page={kind} hidden={!shown}>
      <HeldWhileHidden context={TaskCenterContext} shown={shown}>
        <HeldWhileHidden context={WorkbenchContext} shown={shown}>
          <DrawnWhileShown shown={shown}>{children}</DrawnWhileShown>
        </HeldWhileHidden>
      </HeldWhileHidden>
    </div>
  )
}

const DrawnWhileShown = memo(
  ({ children }: Omit<KeptPageProps, 'kind'>) => children,
  (_last, next) => !next.shown,
)

interface HeldWhileHiddenProps<Value> {
  /** Changes with every report of work in the background. */
  context: Context<Value>
  shown: boolean
  children: ReactNode
}

function HeldWhileHidden<Value extends object | null>({ context, shown, children }: HeldWhileHiddenProps<Value>) {
  const Provider = context
  const latest = useContext(context)
  const [held, hold] = useState(latest)
  if (shown && held !== latest) hold(latest)
  return <Provider value={shown ? latest : held}>{children}</Provider>
}
