/*
 * Edits the rules for the main material: a choice between two ways to treat it, and below that the
 * switches for processing it. Both parts get the same settings and editor, and nothing is kept
 * here.
 */
import { useI18n } from '../../../../i18n/locale'
import { RuleChoice } from '../rule-choice'
import { TAB_SWITCHES } from '../rule-options'
import { type RulesProps, SettingsSwitchRow } from '../settings-rows'
import { SettingsSection } from '../settings-section'

/**
 * The switches come from `TAB_SWITCHES.main`, so another row needs just an entry there. The two
 * options of the radio are written out below, and their values must be ones that `mainMaterial`
 * allows.
 */
export function MainTab(rules: RulesProps) {
  const { t } = useI18n()
  const title = t('mixSettings.section.mainMaterial')
  return (
    <>
      <SettingsSection title={title} description={t('mixSettings.section.mainMaterialDesc')}>
        <RuleChoice
          {...rules}
          radio="mainMaterial"
          label={title}
          options={[
            { value: 'track', labelKey: 'mixSettings.main.track' },
            { value: 'mirror', labelKey: 'mixSettings.main.mirror' },
          ]}
        />
      </SettingsSection>
      <SettingsSection
        title={t('mixSettings.section.materialProcess')}
        description={t('mixSettings.section.materialProcessDesc')}
      >
        {TAB_SWITCHES.main.map((option) => (
          <SettingsSwitchRow key={option.id} {...rules} option={option} />
        ))}
      </SettingsSection>
    </>
  )
}
