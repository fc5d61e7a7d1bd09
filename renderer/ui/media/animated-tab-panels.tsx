/*
 * Draws the content of all tabs next to each other on one track and shifts that track by whole
 * pane widths to bring the active one into view. State inside a pane therefore survives a switch,
 * while panes that are not active are made inert.
 */
import type { CSSProperties, ReactNode } from 'react'
import { classNames } from '../kit/class-names'

/**
 * Each value is the stem from which the track and pane class names are built.
 */
export const TAB_PANEL_VARIANTS = {
  'home-top': 'home-top-tab-panels',
  'mix-edit': 'mix-edit-tab-panels',
  'mix-insp': 'mix-insp-tab-panels',
}

export interface AnimatedTabPanelsProps<Value extends string> {
  active: Value
  tabs: readonly { value: Value }[]
  variant?: keyof typeof TAB_PANEL_VARIANTS
  className?: string
  style?: CSSProperties
  'data-testid'?: string
  children: (value: Value) => ReactNode
}

/** All panes stay mounted side by side; only their track moves. */
export function AnimatedTabPanels<Value extends string>({
  active,
  tabs,
  variant = 'home-top',
  className,
  style,
  children,
  ...rest
}: AnimatedTabPanelsProps<Value>) {
  const block = TAB_PANEL_VARIANTS[variant]
  // With two tabs, the second gives 1 and a shift of -100%; an unknown value gives -1, raised to
  // 0.
  const index = Math.max(
    0,
    tabs.findIndex((tab) => tab.value === active),
  )
  return (
    <div className={classNames(block, className)} style={style} data-testid={rest['data-testid']}>
      <div className={`${block}__track`} style={{ transform: `translateX(${-index * 100}%)` }}>
        {tabs.map(({ value }) => (
          <div
            key={value}
            className={`${block}__pane`}
            aria-hidden={value !== active}
            // What can't be seen can't be reached by the keyboard either.
            inert={value !== active}
            data-active={value === active}
          >
            {children(value)}
          </div>
        ))}
      </div>
    </div>
  )
}
