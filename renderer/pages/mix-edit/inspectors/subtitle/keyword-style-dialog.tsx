import { Bold, Italic, type LucideIcon, Underline, X } from 'lucide-react'
import { useId } from 'react'
import type { KeywordStyle } from '../../../../../common/records/mix-project'
import { useI18n } from '../../../../i18n/locale'
import type { I18nKey } from '../../../../i18n/translate'
import {
  type EditorRange,
  KEYWORD_FONT_SIZE_RANGE,
  KEYWORD_SHADOW_ANGLE_RANGE,
  KEYWORD_SHADOW_BLUR_RANGE,
  KEYWORD_SHADOW_DISTANCE_RANGE,
  KEYWORD_SHADOW_OPACITY_RANGE,
  KEYWORD_STROKE_RANGE,
} from '../../../../model/document/subtitle-settings'
import { IconButton } from '../../../../ui/kit/button'
import { Checkbox } from '../../../../ui/kit/choices'
import { ColorPopoverButton } from '../../../../ui/kit/color-picker'
import { PageOverlayPortal } from '../../../../ui/kit/page-overlay'
import { EffectGroup, SettingsRow, StyleToggleButton } from '../../../../ui/kit/settings-row'
import { useEscape } from '../../../../ui/kit/use-escape'
import { useOpeningFocus } from '../../../../ui/kit/use-opening-focus'
import { FontSelect } from '../font-select'
import { LiveNumber } from '../live-number'
import { useKeywordDialogPlace } from './keyword-dialog-place'
import './keyword-style-dialog.css'

const FONT_GROUPS = { platform: 'textSettings.groupAvailable', bundled: 'textSettings.groupBundled' } as const
/** Above the dialog. */
const COLORS_Z_INDEX = 420

type Flag = 'bold' | 'underline' | 'italic'
const FLAGS: readonly (readonly [Flag, LucideIcon])[] = [
  ['bold', Bold],
  ['underline', Underline],
  ['italic', Italic],
]

type NumberField = 'fontSize' | 'strokeWidth' | 'shadowOpacity' | 'shadowBlur' | 'shadowDistance' | 'shadowAngle'
const SHADOW_ROWS: readonly (readonly [NumberField, I18nKey, EditorRange])[] = [
  ['shadowOpacity', 'textSettings.opacity', KEYWORD_SHADOW_OPACITY_RANGE],
  ['shadowBlur', 'textSettings.blur', KEYWORD_SHADOW_BLUR_RANGE],
  ['shadowDistance', 'textSettings.distance', KEYWORD_SHADOW_DISTANCE_RANGE],
  ['shadowAngle', 'textSettings.angle', KEYWORD_SHADOW_ANGLE_RANGE],
]

export interface KeywordStyleDialogProps {
  open: boolean
  /** The project's one style for all keywords. */
  value: KeywordStyle
  onChange: (patch: Partial<KeywordStyle>) => void
  onClose: () => void
}

export const KeywordStyleDialog = ({ open, ...dialog }: KeywordStyleDialogProps) =>
  open ? (
    <PageOverlayPortal>
      <OpenDialog {...dialog} />
    </PageOverlayPortal>
  ) : null

function OpenDialog({ value, onChange, onClose }: Omit<KeywordStyleDialogProps, 'open'>) {
  const { t } = useI18n()
  const titleId = useId()
  const place = useKeywordDialogPlace()
  const panel = useOpeningFocus<HTMLDivElement>()
  useEscape(onClose)

  const colorRow = (field: 'color' | 'strokeColor' | 'shadowColor') => (
    <SettingsRow label={t('textSettings.color')}>
      <ColorPopoverButton
        value={value[field]}
        zIndexBase={COLORS_Z_INDEX}
        onChange={(color) => onChange({ [field]: color })}
      />
    </SettingsRow>
  )
  const numberRow = (field: NumberField, label: I18nKey, { min, max, step }: EditorRange) => (
    <SettingsRow key={field} label={t(label)}>
      <LiveNumber
        slider
        integer={step === 1}
        value={value[field]}
        min={min}
        max={max}
        step={step}
        ariaLabel={t(label)}
        onChange={(number) => onChange({ [field]: number })}
      />
    </SettingsRow>
  )
  const effectSwitch = (effect: 'stroke' | 'shadow') => (
    <div className="insp-sec__head">
      <Checkbox
        checked={value[effect]}
        data-testid={`mix-keyword-style-${effect}`}
        onCheckedChange={(checked) => onChange({ [effect]: checked })}
      >
        {t(`textSettings.${effect}`)}
      </Checkbox>
    </div>
  )
  return (
    <div className="keyword-dialog ui-dark" data-testid="mix-keyword-style-dialog">
      <div className="keyword-dialog__beside" aria-hidden="true" onClick={onClose} />
      <div
        ref={panel}
        tabIndex={-1}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        className="keyword-dialog__box pop"
        style={place}
      >
        <header className="keyword-dialog__head">
          <h2 id={titleId}>{t('textSettings.keywordTitle')}</h2>
          <IconButton label={t('common.close')} data-testid="mix-keyword-style-close" onClick={onClose}>
            <X className="i" />
          </IconButton>
        </header>
        <div className="keyword-dialog__rows scroll">
          <section className="insp-sec">
            <SettingsRow label={t('textSettings.font')}>
              <FontSelect
                raised
                family={value.fontFamily}
                label={t('textSettings.keywordFontAria')}
                groups={FONT_GROUPS}
                noFont={t('textSettings.noFont')}
                data-testid="mix-keyword-style-font"
                onChange={(fontFamily) => onChange({ fontFamily })}
              />
            </SettingsRow>
            {numberRow('fontSize', 'textSettings.fontSize', KEYWORD_FONT_SIZE_RANGE)}
            {colorRow('color')}
            <SettingsRow label={t('textSettings.style')}>
              <span className="tg">
                {FLAGS.map(([flag, Icon]) => (
                  <StyleToggleButton
                    key={flag}
                    title={t(`textSettings.${flag}`)}
                    active={value[flag]}
                    onClick={() => onChange({ [flag]: !value[flag] })}
                  >
                    <Icon className="i" />
                  </StyleToggleButton>
                ))}
              </span>
            </SettingsRow>
          </section>
          <section className="insp-sec">
            {effectSwitch('stroke')}
            <EffectGroup disabled={!value.stroke} testId="keyword-style-stroke-group">
              {colorRow('strokeColor')}
              {numberRow('strokeWidth', 'textSettings.strokeWidth', KEYWORD_STROKE_RANGE)}
            </EffectGroup>
          </section>
          <section className="insp-sec">
            {effectSwitch('shadow')}
            <EffectGroup disabled={!value.shadow} testId="keyword-style-shadow-group">
              {colorRow('shadowColor')}
              {SHADOW_ROWS.map((row) => numberRow(...row))}
            </EffectGroup>
          </section>
        </div>
      </div>
    </div>
  )
}
