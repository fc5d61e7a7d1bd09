import { memo, type ReactNode } from 'react'
import type { PageKey } from '../page-model'

interface KeptPageProps {
  kind: PageKey
  shown: boolean
  children: ReactNode
}

/** A page that lives on while others show. Until it comes back it keeps what it had, its scale included. */
export function KeptPage({ kind, shown, children }: KeptPageProps) {
  return (
    <div className="page-keepalive" data-page={kind} hidden={!shown}>
      <DrawnWhileShown shown={shown}>{children}</DrawnWhileShown>
    </div>
  )
}

const DrawnWhileShown = memo(
  ({ children }: Omit<KeptPageProps, 'kind'>) => children,
  (_last, next) => !next.shown,
)
