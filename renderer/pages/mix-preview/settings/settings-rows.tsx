/*
 * Provides the rows from which the tabs are built. Those for a switch, a check or a share read
 * their value from `settings` and send changes to `editor`, so the draft stays the one place where
 * values are kept. The row for selecting all knows nothing of the rules: its caller says whether
 * it is ticked and what a click does.
 */
import { useI18n } from '../../../i18n/locale'
import { Checkbox } from '../../../ui/kit/choices'
import { SettingsSwitch } from '../../../ui/kit/settings-switch'
import type { CheckKey, MixRulesSettings, Share, SwitchKey } from './mix-rules'
import type { RuleOption } from './rule-options'
import { ShareField } from './share-field'
import type { RulesEditor } from './use-rules-draft'
import './settings-rows.css'

export interface RulesProps {
  settings: MixRulesSettings
  editor: RulesEditor
}

export function SettingsSwitchRow({ settings, editor, option }: RulesProps & { option: RuleOption<SwitchKey> }) {
  const { t } = useI18n()
  // Used twice: as the visible text and as the accessible name of the switch, which isn't tied to
  // that text by markup.
  const label = t(option.labelKey)
  return (
    <div className="mix-settings-row">
      <span>{label}</span>
      <SettingsSwitch
        checked={!!settings.switches[option.key]}
        label={label}
        onChange={(on) => editor.setSwitch(option.key, on)}
      />
    </div>
  )
}

export interface EnableRowProps extends RulesProps {
  switchKey: SwitchKey
  text: string
  label: string
}

/** Says whether the rules of a tab are used. They can be changed either way. */
export const EnableRow = ({ settings, editor, switchKey, text, label }: EnableRowProps) => (
  <div className="mix-settings-row mix-settings-row--enable">
    <span>{text}</span>
    <SettingsSwitch
      checked={!!settings.switches[switchKey]}
      label={label}
      onChange={(on) => editor.setSwitch(switchKey, on)}
    />
  </div>
)

export function SettingsCheckRow({ settings, editor, option }: RulesProps & { option: RuleOption<CheckKey> }) {
  const { t } = useI18n()
  const label = t(option.labelKey)
  // Inverts the check found in the latest rules and ignores the value the box reports. A check
  // that isn't set yet counts as off and becomes true. The other checks are copied along, as the
  // record is replaced as a whole.
  const toggle = () =>
    editor.updateSettings((latest) => ({
      ...latest,
      checks: { ...latest.checks, [option.key]: !latest.checks[option.key] },
    }))
  return (
    <div className="mix-settings-row">
      <Checkbox checked={!!settings.checks[option.key]} aria-label={label} onCheckedChange={toggle} />
      <span>{label}</span>
    </div>
  )
}

export interface SelectAllRowProps {
  checked: boolean
  text: string
  /** Accessible name of the box, when it differs from the text. */
  label?: string
  /** How many are chosen; not shown without it. */
  count?: number
  /** The whole row acts, not only its box. */
  wide?: boolean
  /**
   * Carries no value, so the caller decides from its own list whether a click takes everything or
   * clears it.
   */
  onToggle: () => void
}

/**
 * A count of 0 is still shown, because just an undefined one is left out.
 */
export function SelectAllRow({ checked, text, label = text, count, wide = false, onToggle }: SelectAllRowProps) {
  const { t } = useI18n()
  // A `label` passes clicks on its text and count on to the box inside it; in a `div` the box
  // alone reacts.
  const Row = wide ? 'label' : 'div'
  return (
    <Row className="mix-settings-row mix-settings-row--all">
      <Checkbox checked={checked} aria-label={label} onCheckedChange={onToggle} />
      <span>{text}</span>
      {count !== undefined && <span className="num">{t('mixSettings.selectedCount', { count })}</span>}
    </Row>
  )
}

export interface ShareRowProps extends RulesProps {
  share: Share
  label: string
}

/**
 * A share is a number directly on the settings, so the computed key is enough and no nested record
 * needs copying. `ShareField` clamps before it reports: a typed 250 arrives here as 100.
 */
export const ShareRow = ({ settings, editor, share, label }: ShareRowProps) => (
  <div className="mix-settings-row">
    <span>{label}</span>
    <ShareField
      value={settings[share]}
      label={label}
      onChange={(value) => editor.updateSettings((latest) => ({ ...latest, [share]: value }))}
    />
  </div>
)
