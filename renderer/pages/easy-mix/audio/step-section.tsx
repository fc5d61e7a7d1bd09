import type { ReactNode } from 'react'
import { classNames } from '../../../ui/kit/class-names'
import './step-section.css'

interface EasyMixStepSectionProps {
  step?: number
  showStepIndex?: boolean
  title: string
  desc?: ReactNode
  actions?: ReactNode
  className?: string
  'data-testid'?: string
  children: ReactNode
}

export function EasyMixStepSection({
  step,
  showStepIndex = true,
  title,
  desc,
  actions,
  className,
  children,
  ...rest
}: EasyMixStepSectionProps) {
  return (
    <section className={classNames('card easy-mix-section', className)} data-testid={rest['data-testid']}>
      <header className="easy-mix-section__head">
        {showStepIndex && step !== undefined && <b className="num">{step}</b>}
        <h2>{title}</h2>
        {actions}
      </header>
      {desc && <p className="easy-mix-section__desc">{desc}</p>}
      {children}
    </section>
  )
}
