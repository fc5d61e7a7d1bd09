import type { ReactNode } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import './segmented-toolbar.css'

export interface ToolbarItem {
  key: string
  label: string
  danger?: boolean
  disabled?: boolean
  /** In place of the label, as why it is disabled. */
  title?: string
  onClick: () => void
}

interface SegmentedToolbarProps {
  items: readonly ToolbarItem[]
  /** Before the tools. */
  children?: ReactNode
}

/** Tools that belong together, in one piece. */
export function SegmentedToolbar({ items, children }: SegmentedToolbarProps) {
  if (!items.length && !children) return null
  return (
    <div className="drive-tools">
      {children}
      {items.length > 0 && (
        <div className="drive-tools__row" role="toolbar">
          {items.map(({ key, label, title = label, danger, disabled, onClick }) => (
            <button
              key={key}
              type="button"
              className={classNames(danger && 'is-danger')}
              title={title}
              disabled={disabled}
              onClick={onClick}
            >
              {label}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
