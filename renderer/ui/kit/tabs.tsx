import { Tabs, ToggleGroup } from 'radix-ui'
import type { ReactNode } from 'react'
import { classNames } from './class-names'

export interface TabOption<Value extends string> {
  value: Value
  label: ReactNode
  disabled?: boolean
  title?: string
  testId?: string
}

export interface TabBarProps<Value extends string> {
  tabs: readonly TabOption<Value>[]
  value: Value
  onChange: (value: Value) => void
  /** Accessible name of the bar. */
  label: string
  className?: string
}

/** Tabs with the playhead at their foot. The panes are drawn by the caller, mostly through `AnimatedTabPanels`. */
export function TabBar<Value extends string>({ tabs, value, onChange, label, className }: TabBarProps<Value>) {
  return (
    <Tabs.Root value={value} onValueChange={(next) => onChange(next as Value)} asChild>
      <Tabs.List className={classNames('home-top-tabs', className)} aria-label={label}>
        {tabs.map((tab) => (
          <Tabs.Trigger
            key={tab.value}
            value={tab.value}
            disabled={tab.disabled}
            title={tab.title}
            className={tab.value === value ? 'is-active' : undefined}
            aria-controls={undefined}
          >
            {tab.label}
          </Tabs.Trigger>
        ))}
      </Tabs.List>
    </Tabs.Root>
  )
}

/** One choice out of a few that all fit in a row. */
export function Segmented<Value extends string>({ tabs, value, onChange, label, className }: TabBarProps<Value>) {
  return (
    <ToggleGroup.Root
      type="single"
      className={classNames('seg', className)}
      aria-label={label}
      value={value}
      // A click on the chosen one reports an empty value; one of them always stays chosen.
      onValueChange={(next) => next && onChange(next as Value)}
    >
      {tabs.map((tab) => (
        <ToggleGroup.Item
          key={tab.value}
          value={tab.value}
          disabled={tab.disabled}
          title={tab.title}
          data-testid={tab.testId}
          data-active={tab.value === value}
          className={tab.value === value ? 'is-active' : undefined}
        >
          {tab.label}
        </ToggleGroup.Item>
      ))}
    </ToggleGroup.Root>
  )
}
