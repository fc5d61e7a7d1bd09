import { useI18n } from '../../i18n/locale'
import { ComingSoon } from '../coming-soon'

export function ViralReplicatePage() {
  const { t } = useI18n()
  return <ComingSoon title={t('nav.item.ai-film')} purpose="home.feature.ai-film.desc" />
}
