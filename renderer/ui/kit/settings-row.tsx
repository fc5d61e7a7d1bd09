import type { ReactNode } from 'react'
import { classNames } from './class-names'

/** One line of an inspector: the label in its column, the controls beside it. */
export const SettingsRow = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <div className="insp-row">
    <span>{label}</span>
    <div>{children}</div>
  </div>
)

export interface EffectGroupProps {
  disabled: boolean
  testId?: string
  children: ReactNode
}

/** The rows of one effect. While the effect is off they are dim and out of reach. */
export const EffectGroup = ({ disabled, testId, children }: EffectGroupProps) => (
  <div className="effect-group" inert={disabled} data-disabled={disabled} data-testid={testId}>
    {children}
  </div>
)

export interface StyleToggleButtonProps {
  title: string
  active: boolean
  onClick: () => void
  children: ReactNode
}

export const StyleToggleButton = ({ title, active, onClick, children }: StyleToggleButtonProps) => (
  <button
    type="button"
    className={classNames('ib', active && 'is-active')}
    aria-label={title}
    aria-pressed={active}
    data-instant-tip={title}
    onClick={onClick}
  >
    {children}
  </button>
)
