/*
 * Draws a radio group for one entry of `settings.radios` and writes the pick back through the
 * editor. It holds no state: the marked option follows from the settings passed in. `Key` ties the
 * options to the radio they are for, so a value that radio doesn't know fails to compile.
 */
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { RadioGroup, RadioGroupItem } from '../../../ui/kit/radio-group'
import type { MixRulesSettings, RadioKey } from './mix-rules'
import type { RulesProps } from './settings-rows'
import './rule-choice.css'

export interface RuleChoiceProps<Key extends RadioKey> extends RulesProps {
  radio: Key
  label: string
  options: readonly { value: MixRulesSettings['radios'][Key]; labelKey: I18nKey }[]
}

/** Two ways to go, side by side. */
export function RuleChoice<Key extends RadioKey>({ settings, editor, radio, label, options }: RuleChoiceProps<Key>) {
  const { t } = useI18n()
  // Builds on the rules the editor passes in, not on those of this render. `radios` is replaced as
  // a whole, so the other radios have to be copied along.
  const choose = (value: MixRulesSettings['radios'][Key]) =>
    editor.updateSettings((latest) => ({ ...latest, radios: { ...latest.radios, [radio]: value } }))
  return (
    <RadioGroup
      className="mix-settings-section__pair"
      value={settings.radios[radio]}
      onValueChange={choose}
      aria-label={label}
    >
      {options.map(({ value, labelKey }) => (
        <RadioGroupItem key={value} className="mix-settings-choice" value={value} label={t(labelKey)} />
      ))}
    </RadioGroup>
  )
}
