import { createContext, type ReactNode, useMemo } from 'react'

/** From design units to pixels; the two differ, since a page fills its area exactly. */
export interface DesignScale {
  sx: number
  sy: number
  /** Inside a design tree's navigation rail only: the rail's extra height in pixels. */
  navStretch?: number
  /** The current rail item is the spacer that takes that height up. */
  navIsSpace?: boolean
  navAfterSpace?: boolean
  /** An ancestor was moved down already. */
  navShifted?: boolean
}

export const DesignScaleContext = createContext<DesignScale>({ sx: 1, sy: 1 })

export function DesignScaleProvider({ sx, sy, children }: { sx: number; sy: number; children: ReactNode }) {
  const scale = useMemo(() => ({ sx, sy }), [sx, sy])
  return <DesignScaleContext value={scale}>{children}</DesignScaleContext>
}
