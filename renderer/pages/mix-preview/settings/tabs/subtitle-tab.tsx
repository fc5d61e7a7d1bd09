import { useI18n } from '../../../../i18n/locale'
import { TAB_SWITCHES } from '../rule-options'
import { type RulesProps, SettingsSwitchRow } from '../settings-rows'
import { SettingsSection } from '../settings-section'

export function SubtitleTab(rules: RulesProps) {
  const { t } = useI18n()
  return (
    <SettingsSection title={t('mixSettings.section.subtitle')} description={t('mixSettings.section.subtitleDesc')}>
      {TAB_SWITCHES.subtitle.map((option) => (
        <SettingsSwitchRow key={option.id} {...rules} option={option} />
      ))}
    </SettingsSection>
  )
}
