import { Star } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../../i18n/locale'
import type { ClipSettingsPatch } from '../../../../model/commands/video-settings'
import { SpeedRow, VolumeRow } from '../clip-settings-rows'
import { InspectorShell } from '../inspector-shell'
import '../clip-panel.css'

export interface SoundPanelProps {
  /** Begins the names by which tests find the panel. */
  testId: string
  title: string
  clipName: string
  volume: number
  speed: number
  speedStep: number
  onChange: (patch: ClipSettingsPatch) => void
  /** How volume and speed reach other clips. */
  volumeScope: ReactNode
  speedScope: ReactNode
  children?: ReactNode
}

/** Volume and speed of a clip that is only heard. */
export function SoundPanel({
  testId,
  title,
  clipName,
  volume,
  speed,
  speedStep,
  onChange,
  volumeScope,
  speedScope,
  children,
}: SoundPanelProps) {
  const { t } = useI18n()
  const name = clipName && t('inspector.selected', { name: clipName })
  return (
    <InspectorShell showPrimaryTabs={false}>
      <div className="clip-panel" data-testid={`${testId}-panel`}>
        <h2 className="clip-panel__head">
          <Star className="i i-fill" />
          {title}
        </h2>
        <p className="clip-panel__name cut" title={clipName} data-testid={`${testId}-selected`}>
          {name}
        </p>
        <div className="clip-panel__body scroll">
          <div className="insp-sec">
            <VolumeRow value={volume} onChange={onChange}>
              {volumeScope}
            </VolumeRow>
            <SpeedRow value={speed} step={speedStep} onChange={onChange}>
              {speedScope}
            </SpeedRow>
            {children}
          </div>
        </div>
      </div>
    </InspectorShell>
  )
}
