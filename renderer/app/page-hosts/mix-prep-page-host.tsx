/*
 * Draws the mix preparation page for one tab, in the layout it is given. The page calls with
 * little or nothing, and the callbacks add the tab key, task or layout before they pass the call
 * to whatever actionsRef holds by then. They are therefore made anew when one of those values
 * changes.
 */
import { memo, type RefObject, useMemo } from 'react'
import type { MixPrepLayout } from '../../pages/easy-mix/document/mix-prep-layout'
import { FetchedPage } from '../../shell/fetched-page'
import type { DesignScale } from '../../ui/design-scale'
import { PageScope } from './page-scope'
import { easyMixPage } from './page-sources'

export interface MixPrepActions {
  onNavigateHome: (tabKey: string, layout: MixPrepLayout) => void
  onNavigateTrackEdit: (taskId: number, layout: MixPrepLayout) => void
  onRegisterProjectTitle: (tabKey: string, title: string, layout: MixPrepLayout) => void
}

export interface MixPrepPageHostProps {
  tabKey: string
  taskId?: number
  layout: MixPrepLayout
  initialWizardStep?: number
  designScale: DesignScale
  actionsRef: RefObject<MixPrepActions>
}

export const MixPrepPageHost = memo(function MixPrepPageHost(props: MixPrepPageHostProps) {
  const { tabKey, taskId, layout, initialWizardStep, designScale, actionsRef } = props
  const callbacks = useMemo(
    () => ({
      onNavigateHome: () => actionsRef.current.onNavigateHome(tabKey, layout),
      // The task named by the page wins, then the tab's own, then 0: in a tab of task 7, a call
      // with 9 passes 9 and a call without a task passes 7.
      onNavigateTrackEdit: (task?: number) => actionsRef.current.onNavigateTrackEdit(task ?? taskId ?? 0, layout),
      onRegisterProjectTitle: (title: string) => actionsRef.current.onRegisterProjectTitle(tabKey, title, layout),
    }),
    [actionsRef, tabKey, taskId, layout],
  )
  return (
    <PageScope page={tabKey} scale={designScale}>
      <FetchedPage source={easyMixPage} props={{ pageKey: tabKey, taskId, layout, initialWizardStep, ...callbacks }} />
    </PageScope>
  )
})
