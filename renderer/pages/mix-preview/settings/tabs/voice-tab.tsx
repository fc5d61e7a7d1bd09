import { useI18n } from '../../../../i18n/locale'
import { VOICE_CHOICES } from '../choice-catalogues'
import { ChoiceGroup } from '../choice-group'
import { EnableRow, type RulesProps } from '../settings-rows'
import { SettingsSection } from '../settings-section'

const FACES = [
  'linear-gradient(135deg,#dbeafe,#93c5fd)',
  'linear-gradient(135deg,#ede9fe,#c4b5fd)',
  'linear-gradient(135deg,#fce7f3,#f9a8d4)',
]

export function VoiceTab(rules: RulesProps) {
  const { t } = useI18n()
  const title = t('mixSettings.section.voice')
  return (
    <SettingsSection title={title} description={t('mixSettings.section.voiceDesc')}>
      <EnableRow {...rules} switchKey="voiceEnabled" text={t('mixSettings.toggle.voice')} label={title} />
      <ChoiceGroup
        {...rules}
        list="voiceIds"
        choices={VOICE_CHOICES}
        faces={FACES}
        labelKey="mixSettings.voiceLabel"
        testIdPrefix="settings-chip-"
        selectAll={{
          text: t('mixSettings.selectAll.voice'),
          label: t('mixSettings.selectAll.voiceCheckbox'),
          wide: true,
        }}
      />
    </SettingsSection>
  )
}
