import type { CSSProperties } from 'react'
import type { MixSettings } from '../../../../common/records/mix-project'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { RadioGroup, RadioGroupItem } from '../../../ui/kit/radio-group'
import './global-settings-card.css'

interface Option<Value> {
  value: Value
  label: I18nKey
  hint: I18nKey
  testId: string
}

interface Choice<Field extends keyof MixSettings> {
  field: Field
  label: I18nKey
  options: readonly Option<MixSettings[Field]>[]
}

const COMPOSITION: Choice<'compositionMode'> = {
  field: 'compositionMode',
  label: 'mixEdit.global.compositionMode',
  options: [
    {
      value: 'visual',
      label: 'mixEdit.global.compositionVisual',
      hint: 'mixEdit.global.compositionVisualHint',
      testId: 'mix-global-composition-visual',
    },
    {
      value: 'voice',
      label: 'mixEdit.global.compositionVoice',
      hint: 'mixEdit.global.compositionVoiceHint',
      testId: 'mix-global-composition-voice',
    },
  ],
}

const VOICE_RULE: Choice<'voiceRule'> = {
  field: 'voiceRule',
  label: 'mixEdit.global.voiceRule',
  options: [
    {
      value: 'random',
      label: 'mixEdit.global.voiceRuleRandom',
      hint: 'mixEdit.global.voiceRuleRandomHint',
      testId: 'mix-global-voice-random',
    },
    {
      value: 'ordered',
      label: 'mixEdit.global.voiceRuleOrdered',
      hint: 'mixEdit.global.voiceRuleOrderedHint',
      testId: 'mix-global-voice-ordered',
    },
  ],
}

interface GlobalSettingsCardProps {
  settings: MixSettings
  onChange: (settings: MixSettings) => void
  style: CSSProperties
}

/** What holds for the whole timeline; shown while nothing is selected. */
export function GlobalSettingsCard({ settings, onChange, style }: GlobalSettingsCardProps) {
  const { t } = useI18n()
  const group = <Field extends keyof MixSettings>({ field, label, options }: Choice<Field>) => (
    <div className="mix-global__group" data-instant-tip-side="left">
      <h3 className="mix-global__label">{t(label)}</h3>
      <RadioGroup
        orientation="horizontal"
        aria-label={t(label)}
        value={settings[field]}
        onValueChange={(value) => onChange({ ...settings, [field]: value })}
      >
        {options.map(({ value, label, hint, testId }) => (
          <span key={value} data-instant-tip={t(hint)}>
            <RadioGroupItem value={value} label={t(label)} data-testid={testId} />
          </span>
        ))}
      </RadioGroup>
    </div>
  )
  return (
    <section className="mix-global" style={style} data-testid="mix-global-settings">
      <header className="mix-card-header-bar">
        <h2>{t('mixEdit.global.title')}</h2>
      </header>
      <div className="mix-global__body scroll">
        {group(COMPOSITION)}
        {group(VOICE_RULE)}
        <p className="mix-global__hint" data-testid="mix-global-settings-hint">
          {t('mixEdit.global.hintLead')}
          <b>{t('mixEdit.global.hintTermComposition')}</b>
          {t('mixEdit.global.hintMiddle')}
          <b>{t('mixEdit.global.hintTermVoiceRule')}</b>
          {t('mixEdit.global.hintTail')}
        </p>
      </div>
    </section>
  )
}
