import type { ReactNode } from 'react'
import type { TextStyle } from '../../../../../common/records/mix-project'
import {
  DEFAULT_TEXT_STROKE_ENABLED,
  DEFAULT_TEXT_STROKE_WIDTH,
  STROKE_SLIDER_MAX,
  sliderToStrokeWidth,
  strokeWidthToSlider,
} from '../../../../../common/text-metrics'
import {
  DEFAULT_TEXT_BACKGROUND_COLOR,
  DEFAULT_TEXT_BACKGROUND_ENABLED,
  DEFAULT_TEXT_BACKGROUND_HEIGHT,
  DEFAULT_TEXT_BACKGROUND_MODE,
  DEFAULT_TEXT_BACKGROUND_OPACITY,
  DEFAULT_TEXT_BACKGROUND_RADIUS,
  DEFAULT_TEXT_BACKGROUND_WIDTH,
  DEFAULT_TEXT_SHADOW_ANGLE,
  DEFAULT_TEXT_SHADOW_BLUR,
  DEFAULT_TEXT_SHADOW_COLOR,
  DEFAULT_TEXT_SHADOW_DISTANCE,
  DEFAULT_TEXT_SHADOW_ENABLED,
  DEFAULT_TEXT_SHADOW_OPACITY,
  TEXT_BACKGROUND_RADIUS_MAX,
  TEXT_BACKGROUND_SCALE_MAX,
  TEXT_BACKGROUND_SCALE_MIN,
  TEXT_SHADOW_ANGLE_MAX,
  TEXT_SHADOW_BLUR_MAX,
  TEXT_SHADOW_DISTANCE_MAX,
} from '../../../../../common/text-paint'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { Checkbox } from '../../../../ui/kit/choices'
import { ColorPopoverButton } from '../../../../ui/kit/color-picker'
import { BackgroundBoxIcon, BackgroundLinesIcon } from '../../../../ui/kit/own-icons'
import { EffectGroup, SettingsRow } from '../../../../ui/kit/settings-row'
import { LiveNumber } from '../live-number'
import type { StyleSectionProps } from './style-controls'

type NumberField = {
  [Field in keyof TextStyle]-?: NonNullable<TextStyle[Field]> extends number ? Field : never
}[keyof TextStyle]

interface NumberRow {
  field: NumberField
  label: I18nKey
  usual: number
  min: number
  max: number
  step: number
}

const row = (field: NumberField, label: I18nKey, usual: number, min: number, max: number, step = 1): NumberRow => ({
  field,
  label,
  usual,
  min,
  max,
  step,
})

const SHADOW_ROWS: readonly NumberRow[] = [
  row('shadowOpacity', 'textSettings.opacity', DEFAULT_TEXT_SHADOW_OPACITY, 0, 1, 0.01),
  row('shadowBlur', 'textSettings.blur', DEFAULT_TEXT_SHADOW_BLUR, 0, TEXT_SHADOW_BLUR_MAX),
  row('shadowDistance', 'textSettings.distance', DEFAULT_TEXT_SHADOW_DISTANCE, 0, TEXT_SHADOW_DISTANCE_MAX),
  row('shadowAngle', 'textSettings.angle', DEFAULT_TEXT_SHADOW_ANGLE, -TEXT_SHADOW_ANGLE_MAX, TEXT_SHADOW_ANGLE_MAX),
]
const SCALE = [TEXT_BACKGROUND_SCALE_MIN, TEXT_BACKGROUND_SCALE_MAX, 0.01] as const
const BACKGROUND_ROWS: readonly NumberRow[] = [
  row('backgroundOpacity', 'textSettings.bgOpacity', DEFAULT_TEXT_BACKGROUND_OPACITY, 0, 1, 0.01),
  row('backgroundRadius', 'textSettings.radius', DEFAULT_TEXT_BACKGROUND_RADIUS, 0, TEXT_BACKGROUND_RADIUS_MAX),
  row('backgroundHeight', 'textSettings.height', DEFAULT_TEXT_BACKGROUND_HEIGHT, ...SCALE),
  row('backgroundWidth', 'textSettings.width', DEFAULT_TEXT_BACKGROUND_WIDTH, ...SCALE),
]

interface EffectProps extends StyleSectionProps {
  effect: 'stroke' | 'shadow' | 'background'
  isOn: boolean
  children: ReactNode
}

/** One effect with its switch; its values stay while it is off. */
function Effect({ effect, isOn, onChange, children }: Omit<EffectProps, 'style'>) {
  const { t } = useI18n()
  return (
    <section className="insp-sec">
      <div className="insp-sec__head">
        <Checkbox checked={isOn} onCheckedChange={(checked) => onChange({ [effect]: checked })}>
          {t(`textSettings.${effect}`)}
        </Checkbox>
      </div>
      <EffectGroup disabled={!isOn} testId={`text-settings-${effect}-group`}>
        {children}
      </EffectGroup>
    </section>
  )
}

function NumberRows({ rows, style, onChange }: StyleSectionProps & { rows: readonly NumberRow[] }) {
  const { t } = useI18n()
  return rows.map(({ field, label, usual, min, max, step }) => (
    <SettingsRow key={field} label={t(label)}>
      <LiveNumber
        slider
        integer={step === 1}
        value={style[field] ?? usual}
        min={min}
        max={max}
        step={step}
        ariaLabel={t(label)}
        onChange={(value) => onChange({ [field]: value })}
      />
    </SettingsRow>
  ))
}

export function StrokeSection({ style, onChange }: StyleSectionProps) {
  const { t } = useI18n()
  return (
    <Effect effect="stroke" isOn={style.stroke ?? DEFAULT_TEXT_STROKE_ENABLED} onChange={onChange}>
      <SettingsRow label={t('textSettings.strokeColor')}>
        <ColorPopoverButton
          value={style.strokeColor ?? '#000000'}
          onChange={(strokeColor) => onChange({ strokeColor })}
        />
      </SettingsRow>
      <SettingsRow label={t('textSettings.strokeWidth')}>
        <LiveNumber
          slider
          value={strokeWidthToSlider(style.strokeWidth ?? DEFAULT_TEXT_STROKE_WIDTH)}
          min={0}
          max={STROKE_SLIDER_MAX}
          ariaLabel={t('textSettings.strokeWidth')}
          onChange={(value) => onChange({ strokeWidth: sliderToStrokeWidth(value) })}
        />
      </SettingsRow>
    </Effect>
  )
}

export function ShadowSection({ style, onChange }: StyleSectionProps) {
  const { t } = useI18n()
  return (
    <Effect effect="shadow" isOn={style.shadow ?? DEFAULT_TEXT_SHADOW_ENABLED} onChange={onChange}>
      <SettingsRow label={t('textSettings.color')}>
        <ColorPopoverButton
          value={style.shadowColor ?? DEFAULT_TEXT_SHADOW_COLOR}
          onChange={(shadowColor) => onChange({ shadowColor })}
        />
      </SettingsRow>
      <NumberRows rows={SHADOW_ROWS} style={style} onChange={onChange} />
    </Effect>
  )
}

const BACKGROUND_MODES = [
  { mode: 'contain', title: 'textSettings.bgContainTitle', label: 'textSettings.bgContain', Icon: BackgroundBoxIcon },
  { mode: 'tight', title: 'textSettings.bgWrapTitle', label: 'textSettings.bgWrap', Icon: BackgroundLinesIcon },
] as const

export function BackgroundSection({ style, onChange }: StyleSectionProps) {
  const { t } = useI18n()
  const current = style.backgroundMode ?? DEFAULT_TEXT_BACKGROUND_MODE
  return (
    <Effect effect="background" isOn={style.background ?? DEFAULT_TEXT_BACKGROUND_ENABLED} onChange={onChange}>
      <SettingsRow label={t('textSettings.style')}>
        <fieldset className="tg" aria-label={t('textSettings.backgroundMode')}>
          {BACKGROUND_MODES.map(({ mode, title, label, Icon }) => (
            <button
              key={mode}
              type="button"
              className="ib"
              aria-label={t(label)}
              aria-pressed={mode === current}
              data-bg-mode={mode}
              data-instant-tip={t(title)}
              onClick={() => onChange({ backgroundMode: mode })}
            >
              <Icon className="i" />
            </button>
          ))}
        </fieldset>
        <span className="text-panel__second">{t('textSettings.color')}</span>
        <ColorPopoverButton
          value={style.backgroundColor ?? DEFAULT_TEXT_BACKGROUND_COLOR}
          onChange={(backgroundColor) => onChange({ backgroundColor })}
        />
      </SettingsRow>
      <NumberRows rows={BACKGROUND_ROWS} style={style} onChange={onChange} />
    </Effect>
  )
}
