import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { ClipSettingsPatch } from '../../../model/commands/video-settings'
import { MAX_CLIP_SPEED, MIN_CLIP_SPEED } from '../../../model/document/clip-values'
import { SettingsRow } from '../../../ui/kit/settings-row'
import { LiveNumber } from './live-number'

interface ClipSettingRowProps {
  value: number
  onChange: (patch: ClipSettingsPatch) => void
  /** How the value reaches other clips. */
  children: ReactNode
}

export function VolumeRow({ value, onChange, children }: ClipSettingRowProps) {
  const { t } = useI18n()
  const label = t('videoPanel.volume')
  return (
    <SettingsRow label={label}>
      <LiveNumber
        slider
        value={value}
        min={0}
        max={100}
        ariaLabel={label}
        onChange={(volume) => onChange({ volume })}
      />
      {children}
    </SettingsRow>
  )
}

export function SpeedRow({ value, step = 0.1, onChange, children }: ClipSettingRowProps & { step?: number }) {
  const { t } = useI18n()
  const label = t('videoPanel.speed')
  return (
    <SettingsRow label={label}>
      <LiveNumber
        slider
        integer={false}
        value={value}
        min={MIN_CLIP_SPEED}
        max={MAX_CLIP_SPEED}
        step={step}
        ariaLabel={label}
        onChange={(speed) => onChange({ speed })}
      />
      {children}
    </SettingsRow>
  )
}
