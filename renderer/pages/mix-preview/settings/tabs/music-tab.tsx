import { useI18n } from '../../../../i18n/locale'
import { RuleChoice } from '../rule-choice'
import { MUSIC_CHECKS } from '../rule-options'
import { type RulesProps, SettingsCheckRow, ShareRow } from '../settings-rows'
import { SettingsSection } from '../settings-section'

export function MusicTab(rules: RulesProps) {
  const { t } = useI18n()
  const title = t('mixSettings.section.musicMode')
  return (
    <>
      <SettingsSection title={title} description={t('mixSettings.section.musicModeDesc')}>
        <RuleChoice
          {...rules}
          radio="musicMode"
          label={title}
          options={[
            { value: 'button', labelKey: 'mixSettings.music.button' },
            { value: 'style', labelKey: 'mixSettings.music.style' },
          ]}
        />
      </SettingsSection>
      <SettingsSection title={t('mixSettings.section.musicParams')}>
        <ShareRow {...rules} share="musicWeight" label={t('mixSettings.music.weight')} />
        {MUSIC_CHECKS.map((option) => (
          <SettingsCheckRow key={option.id} {...rules} option={option} />
        ))}
      </SettingsSection>
    </>
  )
}
