/*
 * Draws the seek bar and, below it, the timecodes, the play button, the ratio menu and the full
 * screen button. Play state and times are read from the playable it is given, so the same controls
 * serve the timeline and a single material. While the user drags, the seek bar hands the time
 * under the pointer to the timecodes, which show it in place of the playhead. Button presses and
 * ratio choices only go out through callbacks.
 */
import { ChevronDown, Maximize, Minimize, Pause, Play } from 'lucide-react'
import { useState } from 'react'
import { ASPECT_PRESETS } from '../../../common/export-settings'
import { useI18n } from '../../i18n/locale'
import { Button, IconButton } from '../../ui/kit/button'
import { Menu, MenuItem } from '../../ui/kit/menu'
import type { Playable } from '../controls/playable'
import { SeekBar } from '../controls/seek-bar'
import { usePlayable } from '../controls/use-playable'
import { formatPreviewTimecode } from './preview-timecode'
import './panel-controls.css'

export interface PanelControlsProps {
  playable: Playable
  /**
   * Must be above zero: its inverse is the length of a frame for the seek bar, 0.04 seconds at 25.
   */
  frameRate: number
  /** Something could be played. */
  hasContent: boolean
  /**
   * Shown on the menu button as it is, and compared with the preset ids to mark the chosen item.
   */
  canvasRatio: string
  isFullscreen: boolean
  onToggle: () => void
  /**
   * The panel gives this for the timeline only; for a material the seek bar has just the playable.
   */
  onSeek?: (seconds: number) => void
  onCanvasRatioChange: (ratio: string) => void
  onToggleFullscreen: () => void
}

/**
 * Without content the seek bar and the play button are disabled, while ratio and full screen can
 * still be changed.
 */
export function PanelControls(props: PanelControlsProps) {
  const { playable, frameRate, hasContent, canvasRatio, isFullscreen, onToggle } = props
  const { t } = useI18n()
  const isPlaying = usePlayable(playable, (now) => now.isPlaying)
  /** Under the dragged pointer. */
  const [wanted, setWanted] = useState<number>()
  // Label and icon name what a press will do, not the present state: pause while it plays.
  const playLabel = t(isPlaying ? 'previewPanel.pause' : 'previewPanel.play')
  const PlayGlyph = isPlaying ? Pause : Play
  const FrameGlyph = isFullscreen ? Minimize : Maximize
  return (
    <div className="mix-preview-panel__controls">
      <SeekBar
        className="mix-preview-panel__seekbar"
        playable={playable}
        label={t('previewPanel.seekAria')}
        disabled={!hasContent}
        frameSeconds={1 / frameRate}
        onSeek={props.onSeek}
        onPreview={setWanted}
      />
      <div className="mix-preview-panel__row" data-testid="mix-preview-toolbar">
        <Timecodes {...{ playable, frameRate, wanted }} />
        <button
          type="button"
          className="mix-preview-panel__play"
          data-testid="mix-preview-play"
          aria-label={playLabel}
          data-instant-tip={playLabel}
          disabled={!hasContent}
          onClick={onToggle}
        >
          <PlayGlyph className="i i-14 i-fill" />
        </button>
        <span className="mix-preview-panel__end">
          {/* Nothing outside the panel is seen in full screen, menus included. */}
          {!isFullscreen && <RatioMenu {...{ canvasRatio }} onChange={props.onCanvasRatioChange} />}
          <IconButton
            label={t(isFullscreen ? 'previewPanel.exitFullscreen' : 'previewPanel.fullscreen')}
            data-testid="mix-preview-fullscreen"
            onClick={props.onToggleFullscreen}
          >
            <FrameGlyph className="i" />
          </IconButton>
        </span>
      </div>
    </div>
  )
}

type TimecodeProps = Pick<PanelControlsProps, 'playable' | 'frameRate'> & { wanted?: number }

/**
 * Both selectors return the finished text rather than the time. At 30 frames per second 1.001 and
 * 1.02 seconds both give 00:01:00, so a move within one frame changes nothing on show.
 */
function Timecodes({ playable, frameRate, wanted }: TimecodeProps) {
  // A drag to the very start gives 0, which must still win over the playhead; only undefined falls
  // through to it.
  const current = usePlayable(playable, ({ time }) => formatPreviewTimecode(wanted ?? time, frameRate))
  // The last part counts frames, not hundredths: 6.5 seconds at 30 frames per second is 195
  // frames, shown as 00:06:15.
  const total = usePlayable(playable, ({ duration }) => formatPreviewTimecode(duration, frameRate))
  return (
    <span className="mix-preview-panel__timecodes num" data-testid="mix-preview-timecodes">
      <b className="mix-preview-panel__timecode--current" data-testid="mix-preview-timecode">
        {current}
      </b>
      <span className="mix-preview-panel__timecode--total">{total}</span>
    </span>
  )
}

/**
 * Keeps no choice of its own: the marked item and the button's text change only when the parent
 * hands down a new ratio.
 */
function RatioMenu({ canvasRatio, onChange }: { canvasRatio: string; onChange: (ratio: string) => void }) {
  const { t } = useI18n()
  return (
    <Menu
      label={t('previewPanel.canvasRatio')}
      align="end"
      side="top"
      data-testid="mix-preview-zoom-menu"
      trigger={
        <Button
          variant="ghost"
          size="sm"
          data-testid="mix-preview-zoom"
          aria-label={`${t('previewPanel.canvasRatio')} ${canvasRatio}`}
          data-instant-tip={t('previewPanel.canvasRatio')}
        >
          {canvasRatio}
          <ChevronDown className="i i-12" />
        </Button>
      }
    >
      {ASPECT_PRESETS.map(({ id }) => (
        <MenuItem
          key={id}
          data-testid={`mix-preview-ratio-${id}`}
          selected={id === canvasRatio}
          onSelect={() => onChange(id)}
        >
          {id}
        </MenuItem>
      ))}
    </Menu>
  )
}
