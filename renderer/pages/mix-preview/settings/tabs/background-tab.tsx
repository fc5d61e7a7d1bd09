/*
 * Edits the background rules: whether they are used, the mode, and below that either the pictures
 * or the solid colours. Choosing a mode writes it to the draft and also changes the open tab,
 * which comes back as `solid` and decides which of the two lists is shown. Pictures and colours
 * are kept in separate lists, so changing the mode drops neither choice.
 */
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { classNames } from '../../../../ui/kit/class-names'
import { BACKGROUND_CHOICES, SOLID_COLOR_CHOICES } from '../choice-catalogues'
import { ChoiceGroup } from '../choice-group'
import type { BackgroundMode } from '../mix-rules'
import type { SettingsTab } from '../settings-nav'
import { EnableRow, type RulesProps } from '../settings-rows'
import { SettingsSection } from '../settings-section'
import './background-tab.css'

/**
 * Shown in this order. The mode is also part of the button's test id, such as
 * `settings-segment-bg-blur`.
 */
const MODES: readonly { mode: BackgroundMode; labelKey: I18nKey }[] = [
  { mode: 'blur', labelKey: 'mixSettings.bgMode.blur' },
  { mode: 'solid', labelKey: 'mixSettings.bgMode.solid' },
  { mode: 'other', labelKey: 'mixSettings.bgMode.other' },
  { mode: 'custom', labelKey: 'mixSettings.bgMode.custom' },
]

const PICTURE_FACES = [
  'linear-gradient(135deg,#dbeafe,#60a5fa)',
  'linear-gradient(135deg,#dcfce7,#4ade80)',
  'linear-gradient(135deg,#fef3c7,#fbbf24)',
  'linear-gradient(135deg,#fce7f3,#f472b6)',
  'linear-gradient(135deg,#e0e7ff,#818cf8)',
  'linear-gradient(135deg,#cffafe,#22d3ee)',
]
/**
 * Eight faces serve 64 colour ids, so a face alone can't tell which colour is meant. The rules
 * store the ids, not these values.
 */
const COLOR_FACES = ['#f8fafc', '#111827', '#ef4444', '#f59e0b', '#22c55e', '#3b82f6', '#8b5cf6', '#ec4899']

export interface BackgroundTabProps extends RulesProps {
  /** Colours in place of pictures. */
  solid: boolean
  /**
   * Opens another tab of the panel; used here to go between `bg` and `bg-solid`.
   */
  setTab: (tab: SettingsTab) => void
}

/**
 * `solid` follows the open tab, not the stored mode, and the two can differ: entering by the
 * navigation opens `bg` with the pictures even when the mode is `solid`.
 */
export function BackgroundTab({ solid, setTab, ...rules }: BackgroundTabProps) {
  const { t } = useI18n()
  // Serves as heading, as name of the switch and as name of the group of modes.
  const title = t('mixSettings.section.bg')
  // Makes two changes in one click: the mode in the draft and the open tab of the panel. `solid`
  // leads to `bg-solid`, while `blur`, `other` and `custom` lead to `bg`. Choosing `solid` again
  // leaves the mode as it is but still opens the colours, so a check for an unchanged mode would
  // cut off that way back.
  const setMode = (mode: BackgroundMode) => {
    rules.editor.updateSettings((latest) => ({ ...latest, backgroundMode: mode }))
    setTab(mode === 'solid' ? 'bg-solid' : 'bg')
  }
  return (
    <>
      <SettingsSection title={title} description={t('mixSettings.section.bgDesc')}>
        <EnableRow {...rules} switchKey="backgroundEnabled" text={t('mixSettings.toggle.bg')} label={title} />
        {/* The chosen mode can be clicked too: it leads back to the colours. */}
        <fieldset className="seg mix-settings-modes" aria-label={title}>
          {MODES.map(({ mode, labelKey }) => (
            <button
              key={mode}
              type="button"
              className={classNames('cut', mode === rules.settings.backgroundMode && 'is-active')}
              aria-pressed={mode === rules.settings.backgroundMode}
              data-testid={`settings-segment-bg-${mode}`}
              onClick={() => setMode(mode)}
            >
              {t(labelKey)}
            </button>
          ))}
        </fieldset>
      </SettingsSection>
      {solid ? (
        <SettingsSection title={t('mixSettings.section.bgSolid')}>
          <ChoiceGroup
            {...rules}
            dense
            single
            list="colorIds"
            choices={SOLID_COLOR_CHOICES}
            faces={COLOR_FACES}
            labelKey="mixSettings.colorLabel"
            testIdPrefix="settings-swatch-"
            selectAll={{ text: t('mixSettings.selectAll.bgColor'), label: t('mixSettings.selectAll.bgColorCheckbox') }}
          />
        </SettingsSection>
      ) : (
        <SettingsSection title={t('mixSettings.section.bgAssets')}>
          <ChoiceGroup
            {...rules}
            list="backgroundIds"
            choices={BACKGROUND_CHOICES}
            faces={PICTURE_FACES}
            labelKey="mixSettings.backgroundLabel"
            testIdPrefix="settings-thumbnail-"
            selectAll={{ text: t('mixSettings.selectAll.bg') }}
          />
        </SettingsSection>
      )}
    </>
  )
}
