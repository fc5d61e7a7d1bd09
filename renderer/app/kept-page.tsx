import { memo, type ReactNode, useRef } from 'react'
import { useRestingFilms } from '../playback/controls/use-resting-films'
import type { PageKey } from '../shell/page-model'
import { TaskCenterContext } from '../task-center/task-center-provider'
import { HeldWhileHidden } from '../ui/held-context'
import { WorkbenchContext } from '../workbench/workbench-context'

interface KeptPageProps {
  kind: PageKey
  shown: boolean
  children: ReactNode
}

/** A page that lives on while others show. Until it comes back it keeps what it had, its scale included. */
export function KeptPage({ kind, shown, children }: KeptPageProps) {
  const page = useRef<HTMLDivElement>(null)
  useRestingFilms(page, shown)
  return (
    <div ref={page} className="page-keepalive" data-page={kind} hidden={!shown}>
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
