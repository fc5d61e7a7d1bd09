import type { ReactNode } from 'react'
import { classNames } from '../ui/kit/class-names'

export const Cell = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="gallery__cell">
    <h3>{title}</h3>
    {children}
  </section>
)

export const Row = ({ top = false, children }: { top?: boolean; children: ReactNode }) => (
  <div className={classNames('gallery__row', top && 'is-top')}>{children}</div>
)
