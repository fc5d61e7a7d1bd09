/*
 * Wraps a page in what it needs around it: the design scale outermost, then the overlay scope
 * under the page's key, then the boundary. The boundary itself thus still lies within both the
 * scale and the scope.
 */
import type { ReactNode } from 'react'
import { PageBoundary } from '../../shell/page-boundary'
import { type DesignScale, DesignScaleProvider } from '../../ui/design-scale'
import { PageOverlayScope } from '../../ui/kit/page-overlay'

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
