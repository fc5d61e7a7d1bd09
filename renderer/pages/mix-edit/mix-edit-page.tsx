import type { MixEditCallbacks, MixEditPageHostProps } from '../../app/page-hosts/mix-edit-page-host'
import { useI18n } from '../../i18n/locale'
import { ComingSoon } from '../coming-soon'

type Given = Pick<MixEditPageHostProps, 'taskId' | 'initialTab' | 'materialFocusRequest' | 'previewCanvasRatio'>

/** Without a task it edits the workbench's active one. */
export interface MixEditPageProps extends Given, MixEditCallbacks {
  pageKey: string
}

export function MixEditPage(_props: MixEditPageProps) {
  const { t } = useI18n()
  return <ComingSoon title={t('pageTitle.mixEdit')} purpose="comingSoon.mixEdit" />
}
