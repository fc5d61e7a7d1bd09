import type { ReactNode } from 'react'
import { STROKE_SLIDER_MAX, sliderToStrokeWidth, strokeWidthToSlider } from '../../../../../common/text/measures'
import { TEXT_RANGES } from '../../../../../common/text/style'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import { Checkbox } from '../../../../ui/kit/choices'
import { ColorPopoverButton } from '../../../../ui/kit/color-picker'
import { BackgroundBoxIcon, BackgroundLinesIcon } from '../../../../ui/kit/own-icons'
import { EffectGroup, SettingsRow } from '../../../../ui/kit/settings-row'
import { LiveNumber } from '../live-number'
import type { StyleSectionProps } from './style-controls'

type NumberRow = readonly [field: keyof typeof TEXT_RANGES, label: I18nKey, step: number]
const SHADOW_ROWS: readonly NumberRow[] = [
  ['shadowOpacity', 'textSettings.opacity', 0.01],
  ['shadowBlur', 'textSettings.blur', 1],
  ['shadowDistance', 'textSettings.distance', 1],
  ['shadowAngle', 'textSettings.angle', 1],
]
const BACKGROUND_ROWS: readonly NumberRow[] = [
  ['backgroundOpacity', 'textSettings.bgOpacity', 0.01],
  ['backgroundRadius', 'textSettings.radius', 1],
  ['backgroundHeight', 'textSettings.height', 0.01],
  ['backgroundWidth', 'textSettings.width', 0.01],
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
  return rows.map(([field, label, step]) => (
    <SettingsRow key={field} label={t(label)}>
      <LiveNumber
        slider
        integer={step === 1}
        value={style[field]}
        min={TEXT_RANGES[field][0]}
        max={TEXT_RANGES[field][1]}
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
    <Effect effect="stroke" isOn={style.stroke} onChange={onChange}>
      <SettingsRow label={t('textSettings.strokeColor')}>
        <ColorPopoverButton value={style.strokeColor} onChange={(strokeColor) => onChange({ strokeColor })} />
      </SettingsRow>
      <SettingsRow label={t('textSettings.strokeWidth')}>
        <LiveNumber
          slider
          value={strokeWidthToSlider(style.strokeWidth)}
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
    <Effect effect="shadow" isOn={style.shadow} onChange={onChange}>
      <SettingsRow label={t('textSettings.color')}>
        <ColorPopoverButton value={style.shadowColor} onChange={(shadowColor) => onChange({ shadowColor })} />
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
  return (
    <Effect effect="background" isOn={style.background} onChange={onChange}>
      <SettingsRow label={t('textSettings.style')}>
        <fieldset className="tg" aria-label={t('textSettings.backgroundMode')}>
          {BACKGROUND_MODES.map(({ mode, title, label, Icon }) => (
            <button
              key={mode}
              type="button"
              className="ib"
              aria-label={t(label)}
              aria-pressed={mode === style.backgroundMode}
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
          value={style.backgroundColor}
          onChange={(backgroundColor) => onChange({ backgroundColor })}
        />
      </SettingsRow>
      <NumberRows rows={BACKGROUND_ROWS} style={style} onChange={onChange} />
    </Effect>
  )
}
