import { type ReactNode, useEffect, useState } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import type { WizardStep } from './steps'
import './wizard-panes.css'

interface WizardPanesProps {
  active: WizardStep
  panes: readonly ReactNode[]
}

/** All steps lie side by side; only the active one can be reached. */
export function WizardPanes({ active, panes }: WizardPanesProps) {
  const [mayMove, setMayMove] = useState(false)
  useEffect(() => {
    // The very first layout must not slide in.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setMayMove(true))
    })
    return () => cancelAnimationFrame(frame)
  }, [])
  return (
    <div className={classNames('easy-mix-panes', mayMove && 'may-move')} data-active-step={active}>
      {panes.map((pane, index) => {
        const step = index + 1
        const place = step === active ? 'is-active' : step < active ? 'is-behind' : 'is-ahead'
        return (
          <div
            key={step}
            className={`easy-mix-panes__pane ${place}`}
            inert={step !== active}
            aria-hidden={step !== active}
          >
            {pane}
          </div>
        )
      })}
    </div>
  )
}
