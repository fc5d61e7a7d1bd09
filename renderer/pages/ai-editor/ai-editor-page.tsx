import { useI18n } from '../../i18n/locale'
import { ComingSoon } from '../coming-soon'

export interface AiEditorPageProps {
  onGoHome: () => void
  /** Takes a page key or tab key. */
  onNavigate: (key: string) => void
}

export function AiEditorPage(_props: AiEditorPageProps) {
  const { t } = useI18n()
  return <ComingSoon title={t('pageTitle.aiEditor')} purpose="comingSoon.aiEditor" />
}
