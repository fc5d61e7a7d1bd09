import type { ReactNode } from 'react'
import './workbench-page-layout.css'

export interface WorkbenchPageLayoutProps {
  title?: ReactNode
  description?: ReactNode
  tabs?: ReactNode
  toolbar?: ReactNode
  children?: ReactNode
  'data-testid'?: string
}

/** The frame of a workbench page: a head over its whole width, when there is something to say in it, and the content. */
export function WorkbenchPageLayout({
  title,
  description,
  tabs,
  toolbar,
  children,
  'data-testid': testId = 'workbench-page-layout',
}: WorkbenchPageLayoutProps) {
  const hasTopRow = Boolean(title || description || tabs)
  return (
    <div className="workbench-page" data-testid={testId}>
      {(hasTopRow || toolbar) && (
        <header className="workbench-page__head">
          {hasTopRow && (
            <div className="workbench-page__top">
              {title && <h1 className="cut">{title}</h1>}
              {description && <p>{description}</p>}
              {tabs && <div className="workbench-page__tabs">{tabs}</div>}
            </div>
          )}
          {toolbar}
        </header>
      )}
      <div className="workbench-page__content scroll">{children}</div>
    </div>
  )
}
