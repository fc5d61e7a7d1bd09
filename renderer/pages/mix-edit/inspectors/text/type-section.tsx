import {
  AlignVerticalJustifyCenter,
  AlignVerticalJustifyEnd,
  AlignVerticalJustifyStart,
  Bold,
  Italic,
  type LucideIcon,
  TextAlignCenter,
  TextAlignEnd,
  TextAlignStart,
  Underline,
} from 'lucide-react'
import { BOLD_FONT_WEIGHT, TEXT_RANGES } from '../../../../../common/text/style'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { ColorPopoverButton } from '../../../../ui/kit/color-picker'
import { SettingsRow, StyleToggleButton } from '../../../../ui/kit/settings-row'
import { FontSelect } from '../font-select'
import { LiveNumber } from '../live-number'
import type { StyleSectionProps } from './style-controls'

const FONT_GROUPS = { platform: 'textSettings.systemFonts', bundled: 'textSettings.licensedFonts' } as const

type AlignOption<Value> = readonly [value: Value, label: I18nKey, Icon: LucideIcon]
const ACROSS: readonly AlignOption<'left' | 'center' | 'right'>[] = [
  ['left', 'textSettings.alignLeft', TextAlignStart],
  ['center', 'textSettings.alignCenter', TextAlignCenter],
  ['right', 'textSettings.alignRight', TextAlignEnd],
]
const DOWN: readonly AlignOption<'top' | 'middle' | 'bottom'>[] = [
  ['top', 'textSettings.alignTop', AlignVerticalJustifyStart],
  ['middle', 'textSettings.alignMiddle', AlignVerticalJustifyCenter],
  ['bottom', 'textSettings.alignBottom', AlignVerticalJustifyEnd],
]

/** Font, size, colour and how the lines stand. */
export function TypeSection({ style, onChange }: StyleSectionProps) {
  const { t } = useI18n()
  const isBold = style.fontWeight >= BOLD_FONT_WEIGHT
  const isUnderlined = style.textDecoration === 'underline'
  const isItalic = style.fontStyle === 'italic'
  return (
    <section className="insp-sec">
      <SettingsRow label={t('textSettings.font')}>
        <FontSelect
          family={style.fontFamily}
          label={t('textSettings.fontAria')}
          groups={FONT_GROUPS}
          onChange={(fontFamily) => fontFamily && onChange({ fontFamily })}
        />
      </SettingsRow>
      <SettingsRow label={t('textSettings.fontSize')}>
        <LiveNumber
          slider
          value={style.fontSize}
          min={TEXT_RANGES.fontSize[0]}
          max={TEXT_RANGES.fontSize[1]}
          ariaLabel={t('textSettings.fontSize')}
          onChange={(fontSize) => onChange({ fontSize })}
        />
      </SettingsRow>
      <SettingsRow label={t('textSettings.style')}>
        <span className="tg">
          <StyleToggleButton
            title={t('textSettings.bold')}
            active={isBold}
            onClick={() => onChange({ fontWeight: isBold ? 400 : BOLD_FONT_WEIGHT })}
          >
            <Bold className="i" />
          </StyleToggleButton>
          <StyleToggleButton
            title={t('textSettings.underline')}
            active={isUnderlined}
            onClick={() => onChange({ textDecoration: isUnderlined ? 'none' : 'underline' })}
          >
            <Underline className="i" />
          </StyleToggleButton>
          <StyleToggleButton
            title={t('textSettings.italic')}
            active={isItalic}
            onClick={() => onChange({ fontStyle: isItalic ? 'normal' : 'italic' })}
          >
            <Italic className="i" />
          </StyleToggleButton>
        </span>
        <span className="text-panel__second">{t('textSettings.color')}</span>
        <ColorPopoverButton value={style.color} onChange={(color) => onChange({ color })} />
      </SettingsRow>
      <SettingsRow label={t('textSettings.letterSpacing')}>
        <LiveNumber
          value={style.letterSpacing}
          min={TEXT_RANGES.letterSpacing[0]}
          max={TEXT_RANGES.letterSpacing[1]}
          ariaLabel={t('textSettings.letterSpacing')}
          onChange={(letterSpacing) => onChange({ letterSpacing })}
        />
        <span className="text-panel__second">{t('textSettings.lineSpacing')}</span>
        <LiveNumber
          value={style.lineSpacing}
          min={TEXT_RANGES.lineSpacing[0]}
          max={TEXT_RANGES.lineSpacing[1]}
          ariaLabel={t('textSettings.lineSpacing')}
          onChange={(lineSpacing) => onChange({ lineSpacing })}
        />
      </SettingsRow>
      <SettingsRow label={t('textSettings.align')}>
        <span className="tg">
          {ACROSS.map(([value, label, Icon]) => (
            <StyleToggleButton
              key={value}
              title={t(label)}
              active={value === style.textAlign}
              onClick={() => onChange({ textAlign: value })}
            >
              <Icon className="i" />
            </StyleToggleButton>
          ))}
        </span>
        <span className="text-panel__rule" />
        <span className="tg">
          {DOWN.map(([value, label, Icon]) => (
            <StyleToggleButton
              key={value}
              title={t(label)}
              active={value === style.verticalAlign}
              onClick={() => onChange({ verticalAlign: value })}
            >
              <Icon className="i" />
            </StyleToggleButton>
          ))}
        </span>
      </SettingsRow>
    </section>
  )
}
