import type { ReactNode } from 'react'
import { type DesignScale, DesignScaleProvider } from '../design-scale'
import { PageOverlayScope } from '../kit/page-overlay'
import { PageBoundary } from './page-boundary'

interface PageScopeProps {
  /** Key under which the page's dialogs and pop-overs lie. */
  page: string
  scale: DesignScale
  children: ReactNode
}

export function PageScope({ page, scale, children }: PageScopeProps) {
  return (
    <DesignScaleProvider sx={scale.sx} sy={scale.sy}>
      <PageOverlayScope page={page}>
        <PageBoundary>{children}</PageBoundary>
      </PageOverlayScope>
    </DesignScaleProvider>
  )
}
