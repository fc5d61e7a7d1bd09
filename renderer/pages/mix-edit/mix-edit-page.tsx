import { useI18n } from '../../i18n/locale'
import type { MaterialFocusRequest } from '../../shell/material-focus'
import { ComingSoon } from '../coming-soon'
import type { MixEditCallbacks } from './mix-edit-actions'

/** Without a task it edits the workbench's active one. */
export interface MixEditPageProps extends MixEditCallbacks {
  pageKey: string
  taskId?: number
  /** The resource panel on which it starts. */
  initialTab?: string
  materialFocusRequest?: MaterialFocusRequest
  /** Id of an aspect preset. */
  previewCanvasRatio: string
}

export function MixEditPage(_props: MixEditPageProps) {
  const { t } = useI18n()
  return <ComingSoon title={t('pageTitle.mixEdit')} purpose="comingSoon.mixEdit" />
}
