/*
 * Edits the effect rules: whether they are used, the shots they are for, their strength and the
 * effects to choose from. The number field and the slider both show and write `effectStrength`, so
 * moving one moves the other without any link between them. Shots and effects are lists of ids in
 * the draft, each with its own way to select all.
 */
import { useI18n } from '../../../../i18n/locale'
import { RangeSlider } from '../../../../ui/kit/range-slider'
import { EFFECT_CHOICES, SHOT_CHOICES } from '../choice-catalogues'
import { ChoiceGroup, selectAllOf } from '../choice-group'
import { EnableRow, type RulesProps, SelectAllRow, ShareRow } from '../settings-rows'
import { SettingsSection } from '../settings-section'
import './effect-tab.css'

/**
 * Backgrounds for the effect tiles. There are 6 for 19 effects, so the label, not the face, tells
 * two effects apart.
 */
const FACES = [
  'linear-gradient(135deg,#ede9fe,#8b5cf6)',
  'linear-gradient(135deg,#cffafe,#06b6d4)',
  'linear-gradient(135deg,#fce7f3,#ec4899)',
  'linear-gradient(135deg,#fef3c7,#f59e0b)',
  'linear-gradient(135deg,#dcfce7,#22c55e)',
  'linear-gradient(135deg,#dbeafe,#3b82f6)',
]

/**
 * Takes the rules as one object, because the rows, the choice group and `selectAllOf` need
 * settings and editor together.
 */
export function EffectTab(rules: RulesProps) {
  const { t } = useI18n()
  // Picked out for the shot buttons and the slider, which have no row component to read and write
  // for them. A shot button toggles its id in `shotIds`: with 1 and 2 chosen, a click on 3 gives
  // all three and ticks the box below, and a click on 1 then leaves 2 and 3.
  const { settings, editor } = rules
  const title = t('mixSettings.section.effect')
  return (
    <>
      <SettingsSection title={title} description={t('mixSettings.section.effectDesc')}>
        <EnableRow {...rules} switchKey="effectEnabled" text={t('mixSettings.toggle.effect')} label={title} />
        <div className="mix-settings-shots">
          {SHOT_CHOICES.map((shot) => (
            <button
              key={shot}
              type="button"
              aria-pressed={settings.shotIds.includes(shot)}
              onClick={() => editor.toggleListItem('shotIds', shot)}
            >
              {t('mixSettings.shotLabel', { index: shot })}
            </button>
          ))}
        </div>
        <SelectAllRow text={t('mixSettings.selectAll.shot')} {...selectAllOf(rules, 'shotIds', SHOT_CHOICES)} />
        <div className="mix-settings-strength">
          <ShareRow {...rules} share="effectStrength" label={t('mixSettings.effect.strength')} />
          <RangeSlider
            value={settings.effectStrength}
            aria-label={t('mixSettings.effect.strengthSlider')}
            onValueChange={(effectStrength) => editor.updateSettings((latest) => ({ ...latest, effectStrength }))}
          />
        </div>
      </SettingsSection>
      <SettingsSection title={t('mixSettings.section.effectLibrary')}>
        <ChoiceGroup
          {...rules}
          list="effectIds"
          choices={EFFECT_CHOICES}
          faces={FACES}
          labelKey="mixSettings.effectLabel"
          testIdPrefix="settings-thumbnail-"
          selectAll={{ text: t('mixSettings.selectAll.effect') }}
        />
      </SettingsSection>
    </>
  )
}
