/*
 * Draws one section for each group of colour adjustments, with a slider row per key and a reset
 * button in the head. It keeps no values: each number comes from `adjust`, and edits go up through
 * the two callbacks. Groups, labels and the shared range are read from the common tables, so a key
 * added to a group there gets its row here and is part of that group's reset.
 */
import { RotateCcw } from 'lucide-react'
import type { VideoAdjust } from '../../../../../common/records/mix-project'
import {
  VIDEO_ADJUST_GROUPS,
  VIDEO_ADJUST_LABEL_KEYS,
  VIDEO_ADJUST_MAX,
  VIDEO_ADJUST_MIN,
  VIDEO_ADJUST_STEP,
  type VideoAdjustKey,
} from '../../../../../common/video-look'
import { useI18n } from '../../../../i18n/locale'
import { IconButton } from '../../../../ui/kit/button'
import { SettingsRow } from '../../../../ui/kit/settings-row'
import { LiveNumber } from '../live-number'

interface AdjustTabProps {
  adjust: VideoAdjust
  /**
   * Carries just the key whose number was changed; the other keys are left out, not sent with
   * their old values.
   */
  onChange: (patch: Partial<VideoAdjust>) => void
  /**
   * Gets the keys of one whole group and no values, so the receiver decides what they go back to.
   */
  onReset: (keys: readonly VideoAdjustKey[]) => void
}

/** Colours, light and sharpness. */
export function AdjustTab({ adjust, onChange, onReset }: AdjustTabProps) {
  const { t } = useI18n()
  return (
    <div data-testid="mix-video-adjust">
      {VIDEO_ADJUST_GROUPS.map(({ title, titleKey, keys }) => (
        <section key={title} className="insp-sec">
          <header className="insp-sec__head">
            {t(titleKey)}
            <IconButton
              className="clip-panel__reset"
              label={t('videoPanel.resetGroup', { group: t(titleKey) })}
              data-testid={`mix-video-adjust-reset-${title}`}
              onClick={() => onReset(keys)}
            >
              <RotateCcw className="i i-14" />
            </IconButton>
          </header>
          {keys.map((key) => (
            <SettingsRow key={key} label={t(VIDEO_ADJUST_LABEL_KEYS[key])}>
              <LiveNumber
                slider
                value={adjust[key]}
                min={VIDEO_ADJUST_MIN}
                max={VIDEO_ADJUST_MAX}
                step={VIDEO_ADJUST_STEP}
                ariaLabel={t(VIDEO_ADJUST_LABEL_KEYS[key])}
                onChange={(value) => onChange({ [key]: value })}
              />
            </SettingsRow>
          ))}
        </section>
      ))}
    </div>
  )
}
