import { ChevronDown, ChevronUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { classNames } from '../../ui/kit/class-names'
import './panel-frame.css'

/** The rectangle that the page gives a panel. */
export interface PanelBox {
  panelWidth: number
  panelLeft: number
  panelTop: number
  panelHeight: number
}

export interface PanelFrameProps {
  box: PanelBox
  label?: string
  /** The column at the left. */
  nav: ReactNode
  children: ReactNode
  'data-testid'?: string
  'data-kind'?: string
  'data-category'?: string
}

export const PanelFrame = ({ box, label, nav, children, ...data }: PanelFrameProps) => (
  <section
    {...data}
    className="library-panel"
    aria-label={label}
    style={{ left: box.panelLeft, top: box.panelTop, width: box.panelWidth, height: box.panelHeight }}
  >
    {nav}
    <div className="library-panel__main">{children}</div>
  </section>
)

export interface PanelNavProps {
  label: string
  testId: string
  children: ReactNode
}

export const PanelNav = ({ label, testId, children }: PanelNavProps) => (
  <nav className="library-panel__nav scroll" aria-label={label} data-testid={testId}>
    {children}
  </nav>
)

export interface PanelNavRowProps {
  active: boolean
  /** For a row that shows or hides the rows below it. */
  expanded?: boolean
  nested?: boolean
  testId: string
  onClick: () => void
  children: ReactNode
}

export function PanelNavRow({ active, expanded, nested = false, testId, onClick, children }: PanelNavRowProps) {
  const Chevron = expanded ? ChevronUp : ChevronDown
  return (
    <button
      type="button"
      className={classNames(nested && 'is-nested', active && 'is-active')}
      aria-current={active || undefined}
      aria-expanded={expanded}
      data-testid={testId}
      onClick={onClick}
    >
      <span className="cut">{children}</span>
      {expanded !== undefined && <Chevron className="i i-12" />}
    </button>
  )
}
