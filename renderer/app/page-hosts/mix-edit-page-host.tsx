/*
 * Draws the editor page for one tab and binds its calls to that tab. The tab key serves twice, as
 * the scope of the page's overlays and as its pageKey, so both must come from the same prop.
 */
import { memo, type RefObject, useMemo } from 'react'
import { callbacksOf, type MixEditActions } from '../../pages/mix-edit/mix-edit-actions'
import { FetchedPage } from '../../shell/fetched-page'
import type { MaterialFocusRequest } from '../../shell/material-focus'
import type { DesignScale } from '../../ui/design-scale'
import { PageScope } from './page-scope'
import { mixEditPage } from './page-sources'

export interface MixEditPageHostProps {
  tabKey: string
  taskId?: number
  initialTab?: string
  materialFocusRequest?: MaterialFocusRequest
  previewCanvasRatio: string
  designScale: DesignScale
  actionsRef: RefObject<MixEditActions>
}

export const MixEditPageHost = memo(function MixEditPageHost(props: MixEditPageHostProps) {
  const { tabKey, taskId, designScale, actionsRef, ...given } = props
  // Key and task are bound into the callbacks, so a tab that gets another task id needs new ones;
  // a fresh actions object behind the ref does not.
  const callbacks = useMemo(() => callbacksOf(actionsRef, tabKey, taskId), [actionsRef, tabKey, taskId])
  return (
    <PageScope page={tabKey} scale={designScale}>
      <FetchedPage source={mixEditPage} props={{ pageKey: tabKey, taskId, ...given, ...callbacks }} />
    </PageScope>
  )
})
