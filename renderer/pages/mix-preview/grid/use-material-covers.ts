import { useCallback, useEffect, useState } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { MaterialCovers } from '../../../playback/variant-player/material-covers'
import { useIsActivePage } from '../../../shell/active-page'
import { useStore } from '../../../ui/store'

/** The covers of the variants that the grid has drawn, which it reports through `onDrawn`, and of the shown one's shots. */
export function useMaterialCovers(pageKey: string, shown: PreviewVariant | undefined) {
  const [covers] = useState(() => new MaterialCovers())
  const [drawn, setDrawn] = useState<readonly PreviewVariant[]>([])
  const isActive = useIsActivePage(pageKey)
  useEffect(() => {
    if (isActive) covers.want(drawn, shown)
    else covers.want([])
  }, [covers, drawn, shown, isActive])
  const onDrawn = useCallback((variants: readonly PreviewVariant[]) => setDrawn(variants), [])
  return { covers: useStore(covers, (state) => state), onDrawn }
}
