import { ChevronDown, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { TEXT_RANGES } from '../../../../../common/text/style'
import { useI18n } from '../../../../i18n/locale'
import { Checkbox } from '../../../../ui/kit/choices'
import { SettingsRow } from '../../../../ui/kit/settings-row'
import { LiveNumber } from '../live-number'
import type { StyleSectionProps } from './style-controls'

/** Where the text stands in the frame, and how large and clear it is there. */
export function PlaceSection({ style, onChange }: StyleSectionProps) {
  const { t } = useI18n()
  const [isOpen, setOpen] = useState(true)
  const [keepsRatio, setKeepsRatio] = useState(true)
  const Arrow = isOpen ? ChevronDown : ChevronRight
  return (
    <section className="insp-sec">
      <div className="insp-sec__head">
        <button
          type="button"
          className="text-panel__fold"
          aria-expanded={isOpen}
          onClick={() => setOpen((was) => !was)}
        >
          <Arrow className="i i-14" />
          {t('textSettings.position')}
        </button>
        {isOpen && (
          <Checkbox checked={keepsRatio} onCheckedChange={setKeepsRatio}>
            {t('textSettings.lockRatio')}
          </Checkbox>
        )}
      </div>
      {isOpen && (
        <>
          {keepsRatio && (
            <SettingsRow label={t('textSettings.scale')}>
              <LiveNumber
                value={style.scale}
                min={TEXT_RANGES.scale[0]}
                max={TEXT_RANGES.scale[1]}
                ariaLabel={t('textSettings.scale')}
                onChange={(scale) => onChange({ scale })}
              />
            </SettingsRow>
          )}
          <SettingsRow label={t('textSettings.positionLabel')}>
            <span className="text-panel__axis">X</span>
            <LiveNumber
              value={style.positionX}
              min={0}
              max={100}
              ariaLabel={`${t('textSettings.positionLabel')} X`}
              onChange={(positionX) => onChange({ positionX })}
            />
            <span className="text-panel__axis">Y</span>
            <LiveNumber
              value={style.positionY}
              min={0}
              max={100}
              ariaLabel={`${t('textSettings.positionLabel')} Y`}
              onChange={(positionY) => onChange({ positionY })}
            />
          </SettingsRow>
          <SettingsRow label={t('textSettings.rotate')}>
            <LiveNumber
              value={style.rotation}
              min={TEXT_RANGES.rotation[0]}
              max={TEXT_RANGES.rotation[1]}
              ariaLabel={t('textSettings.rotate')}
              onChange={(rotation) => onChange({ rotation })}
            />
          </SettingsRow>
          <SettingsRow label={t('textSettings.opacity')}>
            <LiveNumber
              slider
              integer={false}
              value={style.opacity}
              min={0}
              max={1}
              step={0.1}
              ariaLabel={t('textSettings.opacity')}
              onChange={(opacity) => onChange({ opacity })}
            />
          </SettingsRow>
        </>
      )}
    </section>
  )
}
