/*
 * Frames the settings of the selected video clips: a title, a choice of two tabs and the body of
 * the open one. The open tab is the only state held here; values and callbacks pass straight from
 * the props to the tab that uses them. Just the open tab is mounted, and the body is keyed by it,
 * so a switch makes a new scroll container that starts at the top.
 */
import { useState } from 'react'
import type { VideoAdjust } from '../../../../../common/records/mix-project'
import type { VideoAdjustKey } from '../../../../../common/video-look'
import { useI18n } from '../../../../i18n/locale'
import { Segmented } from '../../../../ui/kit/tabs'
import { InspectorShell } from '../inspector-shell'
import { AdjustTab } from './adjust-tab'
import { PictureTab, type PictureTabProps } from './picture-tab'

/**
 * The values also form the type of the tab state. A third entry would need its own branch below,
 * where whatever is not 'picture' shows the adjustments.
 */
const VIDEO_INSPECTOR_TABS = [
  { value: 'picture', labelKey: 'videoPanel.tab.picture' },
  { value: 'adjust', labelKey: 'videoPanel.tab.adjust' },
] as const

export interface VideoSettingsPanelProps extends PictureTabProps {
  /** Names the selection. */
  title: string
  adjust: VideoAdjust
  onAdjustChange: (patch: Partial<VideoAdjust>) => void
  onAdjustReset: (keys: readonly VideoAdjustKey[]) => void
}

/**
 * `picture` gathers all props not named here, so a new one of the picture tab reaches it without a
 * change to this function.
 */
export function VideoSettingsPanel({
  title,
  adjust,
  onAdjustChange,
  onAdjustReset,
  ...picture
}: VideoSettingsPanelProps) {
  const { t } = useI18n()
  const [tab, setTab] = useState<(typeof VIDEO_INSPECTOR_TABS)[number]['value']>('picture')
  return (
    <InspectorShell showPrimaryTabs={false}>
      <div className="clip-panel" data-testid="mix-speed-panel">
        <p className="clip-panel__head cut" title={title} data-testid="mix-speed-selected">
          {title}
        </p>
        <div data-testid="mix-video-tabs">
          <Segmented
            className="mix-inspector__choice"
            label={t('videoPanel.aria')}
            tabs={VIDEO_INSPECTOR_TABS.map(({ value, labelKey }) => ({
              value,
              label: <span data-testid={`mix-video-tab-${value}`}>{t(labelKey)}</span>,
            }))}
            value={tab}
            onChange={setTab}
          />
        </div>
        <div className="clip-panel__body scroll" key={tab}>
          {tab === 'picture' ? (
            <PictureTab {...picture} />
          ) : (
            <AdjustTab adjust={adjust} onChange={onAdjustChange} onReset={onAdjustReset} />
          )}
        </div>
      </div>
    </InspectorShell>
  )
}
