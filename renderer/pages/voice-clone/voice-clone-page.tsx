import { useI18n } from '../../i18n/locale'
import { ComingSoon } from '../coming-soon'

export function VoiceClonePage() {
  const { t } = useI18n()
  return <ComingSoon title={t('nav.item.voice')} purpose="comingSoon.voice" />
}
