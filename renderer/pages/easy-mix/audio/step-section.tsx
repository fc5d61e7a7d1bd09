import type { ReactNode } from 'react'
import './step-section.css'

interface EasyMixStepSectionProps {
  title: string
  actions: ReactNode
  'data-testid': string
  children: ReactNode
}

export function EasyMixStepSection({ title, actions, children, ...rest }: EasyMixStepSectionProps) {
  return (
    <section className="card easy-mix-section" data-testid={rest['data-testid']}>
      <header className="easy-mix-section__head">
        <h2>{title}</h2>
        {actions}
      </header>
      {children}
    </section>
  )
}
