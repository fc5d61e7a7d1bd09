import { useI18n } from '../../i18n/locale'
import { ComingSoon } from '../coming-soon'

/** The step-by-step wizard, or the script page before the timeline editor. */
export type MixPrepLayout = 'wizard' | 'pro-prep'

export interface EasyMixPageProps {
  pageKey: string
  taskId?: number
  layout: MixPrepLayout
  /** 1 by default. */
  initialWizardStep?: number
  onNavigateHome: () => void
  /** Once everything that was pending is saved. */
  onNavigateTrackEdit: (taskId?: number) => void
  onRegisterProjectTitle: (title: string) => void
}

export function EasyMixPage({ layout }: EasyMixPageProps) {
  const { t } = useI18n()
  return layout === 'wizard' ? (
    <ComingSoon title={t('pageTitle.batchMix')} purpose="comingSoon.easyMix" />
  ) : (
    <ComingSoon title={t('pageTitle.scriptEdit')} purpose="comingSoon.proMix" />
  )
}
