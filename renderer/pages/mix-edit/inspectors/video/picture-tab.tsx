/*
 * Shows speed, volume and placement, and turns each edit into a small patch with a scope. Changing
 * a number sends the new value with scope 'clip'; the menu beside it sends the value that is
 * already in the props once more, with the scope picked there. So a value is set on the clip first
 * and spread afterwards. Nothing is stored here, and which clips a scope covers is up to the
 * receiver of the callbacks.
 */
import { ChevronDown, Gauge, RotateCcw } from 'lucide-react'
import type { VideoTransform } from '../../../../../common/records/mix-project'
import {
  clampTransformField,
  VIDEO_TRANSFORM_DEFAULT,
  VIDEO_TRANSFORM_POSITION_LIMIT,
  VIDEO_TRANSFORM_ROTATION_LIMIT,
  VIDEO_TRANSFORM_SCALE_MAX,
  VIDEO_TRANSFORM_SCALE_MIN,
} from '../../../../../common/video-look'
import { useI18n } from '../../../../i18n/locale'
import type { ClipSettingsPatch, SettingsScope } from '../../../../model/commands/video-settings'
import { Button } from '../../../../ui/kit/button'
import { Menu, MenuItem } from '../../../../ui/kit/menu'
import { SettingsRow } from '../../../../ui/kit/settings-row'
import type { SpeedFitScope } from '../../speed-fit/speed-fit-targets'
import { SpeedRow, VolumeRow } from '../clip-settings-rows'
import { LiveNumber } from '../live-number'
import { ScopeMenu } from '../scope-menu'
import { CLIP_SCOPE_OPTIONS, ONE_CLICK_SPEED_SCOPES } from '../scopes'

export interface PictureTabProps {
  speed: number
  volume: number
  transform: VideoTransform
  /**
   * Passes the picked scope and no speed, so working out the speeds is left to the receiver.
   */
  onOneClickSpeed: (scope: SpeedFitScope) => void
  /**
   * Speed and volume share this callback, and the menus send one of them at a time, so a field
   * that is missing from the patch means "unchanged", not zero.
   */
  onSettingsChange: (patch: ClipSettingsPatch, scope: SettingsScope) => void
  /**
   * Names just the fields to change: one for an edited number, `x` and `y` together from the
   * position's menu, the whole default from the reset button.
   */
  onTransformChange: (patch: Partial<VideoTransform>, scope: SettingsScope) => void
}

/** Rows with a single number of the placement. */
const TRANSFORM_ROWS = [
  { field: 'scale', unit: '%', min: VIDEO_TRANSFORM_SCALE_MIN, max: VIDEO_TRANSFORM_SCALE_MAX },
  { field: 'opacity', unit: '%', min: 0, max: 100 },
  { field: 'rotation', unit: '°', min: -VIDEO_TRANSFORM_ROTATION_LIMIT, max: VIDEO_TRANSFORM_ROTATION_LIMIT },
] as const

/** Speed, volume, and where the picture stands in the frame. */
export function PictureTab(props: PictureTabProps) {
  const { speed, volume, transform, onOneClickSpeed, onSettingsChange, onTransformChange } = props
  const { t } = useI18n()

  // Builds a row from its entry in the table. It is called as a plain function, since a component
  // declared in here would be a new type on each render, and React would mount its input anew and
  // drop the focus. A rotation set to 15 goes out clamped as `{ rotation: 15 }` for the clip;
  // picking a scope then sends `transform.rotation` with that scope.
  const transformRow = ({ field, unit, min, max }: (typeof TRANSFORM_ROWS)[number]) => {
    // The field is part of the translation key, so a new row in the table also needs its text.
    const label = t(`videoPanel.transform.${field}`)
    return (
      <div data-testid={`mix-video-transform-${field}`}>
        <SettingsRow label={label}>
          <LiveNumber
            slider
            value={transform[field]}
            min={min}
            max={max}
            suffix={unit}
            ariaLabel={label}
            onChange={(value) => onTransformChange({ [field]: clampTransformField(field, value) }, 'clip')}
          />
          <ScopeMenu
            testId={`mix-video-transform-${field}-scope`}
            options={CLIP_SCOPE_OPTIONS}
            onPick={(scope) => onTransformChange({ [field]: transform[field] }, scope)}
          />
        </SettingsRow>
      </div>
    )
  }

  // One half of the position row. It has no menu of its own, as `x` and `y` are spread together,
  // but an edit sends one of them alone: changing `x` leaves `y` out of the patch.
  const axis = (field: 'x' | 'y') => (
    <>
      <span className="clip-panel__axis">{field.toUpperCase()}</span>
      <LiveNumber
        value={transform[field]}
        min={-VIDEO_TRANSFORM_POSITION_LIMIT}
        max={VIDEO_TRANSFORM_POSITION_LIMIT}
        suffix="%"
        ariaLabel={`${t('videoPanel.transform.position')} ${field.toUpperCase()}`}
        onChange={(value) => onTransformChange({ [field]: clampTransformField(field, value) }, 'clip')}
      />
    </>
  )

  // Taken by position, because the x/y row stands between scale and opacity. Reordering the table
  // would swap the rows on screen without a type error.
  const [scaleRow, opacityRow, rotationRow] = TRANSFORM_ROWS
  return (
    <>
      <section className="insp-sec">
        <Menu
          className="clip-panel__fit-menu"
          data-testid="mix-speed-menu"
          trigger={
            <Button variant="secondary" size="sm" className="w-full clip-panel__fit" data-testid="mix-speed-toggle">
              <Gauge className="i i-14" />
              {t('videoPanel.oneClickSpeed')}
              <ChevronDown className="i i-12" />
            </Button>
          }
        >
          {ONE_CLICK_SPEED_SCOPES.map(({ key, labelKey }) => (
            <MenuItem key={key} data-testid={`mix-speed-${key}`} onSelect={() => onOneClickSpeed(key)}>
              {t(labelKey)}
            </MenuItem>
          ))}
        </Menu>
        <SpeedRow value={speed} onChange={(patch) => onSettingsChange(patch, 'clip')}>
          <ScopeMenu
            testId="mix-video-speed"
            options={CLIP_SCOPE_OPTIONS}
            onPick={(scope) => onSettingsChange({ speed }, scope)}
          />
        </SpeedRow>
        <VolumeRow value={volume} onChange={(patch) => onSettingsChange(patch, 'clip')}>
          <ScopeMenu
            testId="mix-video-volume"
            options={CLIP_SCOPE_OPTIONS}
            onPick={(scope) => onSettingsChange({ volume }, scope)}
          />
        </VolumeRow>
      </section>
      <section className="insp-sec">
        <h3 className="insp-sec__head">{t('videoPanel.transform.title')}</h3>
        {transformRow(scaleRow)}
        <div className="clip-panel__position" data-testid="mix-video-transform-position">
          <SettingsRow label={t('videoPanel.transform.position')}>
            {axis('x')}
            {axis('y')}
            <ScopeMenu
              testId="mix-video-transform-position-scope"
              options={CLIP_SCOPE_OPTIONS}
              onPick={(scope) => onTransformChange({ x: transform.x, y: transform.y }, scope)}
            />
          </SettingsRow>
        </div>
        {transformRow(opacityRow)}
        {transformRow(rotationRow)}
        <SettingsRow label="">
          <Button
            variant="secondary"
            size="sm"
            data-testid="mix-video-transform-reset"
            onClick={() => onTransformChange(VIDEO_TRANSFORM_DEFAULT, 'clip')}
          >
            <RotateCcw className="i i-14" />
            {t('videoPanel.transform.reset')}
          </Button>
        </SettingsRow>
      </section>
    </>
  )
}
