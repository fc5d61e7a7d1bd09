import { Download, GalleryHorizontal, Mic, Music } from 'lucide-react'
import type { ReactElement, ReactNode } from 'react'
import type { ClonePlayback } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import { HoverPopover } from '../../../ui/kit/hover-popover'
import { VerticalSlider } from '../../../ui/kit/vertical-slider'
import './audio-settings-row.css'
import { BgmWindowBar } from './bgm-window-bar'

const LEAST_ROOM_SECONDS = 0.2

export interface AudioSettingsRowProps {
  showVoice: boolean
  bgmUrl: string | undefined
  /** Of the whole music, in seconds. */
  bgmDuration: number
  /** Length of the film. */
  bgmWindowSec: number
  playback: ClonePlayback
  onPlaybackChange: (change: Partial<ClonePlayback>) => void
  onRangeDragStart?: () => void
  onRangeDragEnd?: () => void
  downloading?: boolean
  onDownload?: () => void
}

/** Volumes and music of a finished film. */
export function AudioSettingsRow(props: AudioSettingsRowProps) {
  const { showVoice, bgmUrl, bgmDuration, bgmWindowSec, playback, onPlaybackChange, onDownload } = props
  const { t } = useI18n()
  if (!showVoice && !bgmUrl && !onDownload) return null
  const hasRoom = bgmWindowSec > 0 && bgmDuration > bgmWindowSec + LEAST_ROOM_SECONDS
  return (
    <div className="film-sound">
      {showVoice && (
        <AudioHoverPop label={t('aiFilm.sound.voiceVolume')} icon={<Mic className="i i-14" />}>
          <VolumePop
            label={t('aiFilm.sound.voiceVolume')}
            value={playback.voiceVolume}
            onChange={(voiceVolume) => onPlaybackChange({ voiceVolume })}
          />
        </AudioHoverPop>
      )}
      {bgmUrl && (
        <AudioHoverPop label={t('aiFilm.sound.bgmVolume')} icon={<Music className="i i-14" />}>
          <VolumePop
            label={t('aiFilm.sound.bgmVolume')}
            value={playback.bgmVolume}
            onChange={(bgmVolume) => onPlaybackChange({ bgmVolume })}
          />
        </AudioHoverPop>
      )}
      {bgmUrl && hasRoom && (
        <AudioHoverPop wide label={t('aiFilm.sound.bgmPart')} icon={<GalleryHorizontal className="i i-14" />}>
          <BgmWindowBar
            url={bgmUrl}
            duration={bgmDuration}
            windowSec={bgmWindowSec}
            start={playback.bgmStart}
            onStartChange={(bgmStart) => onPlaybackChange({ bgmStart })}
            onDragStart={props.onRangeDragStart}
            onDragEnd={props.onRangeDragEnd}
          />
        </AudioHoverPop>
      )}
      {onDownload && (
        <Button variant="secondary" size="sm" busy={props.downloading} onClick={onDownload}>
          {!props.downloading && <Download className="i i-14" />}
          {t('common.download')}
        </Button>
      )}
    </div>
  )
}

interface AudioHoverPopProps {
  label: string
  icon: ReactElement
  wide?: boolean
  children: ReactNode
}

const AudioHoverPop = ({ label, icon, wide = false, children }: AudioHoverPopProps) => (
  <HoverPopover
    entersOnPress
    side="top"
    label={label}
    className={classNames('ai-film-audio-pop', wide && 'is-wide')}
    trigger={
      <Button variant="ghost" size="sm">
        {icon}
        {label}
      </Button>
    }
  >
    {children}
  </HoverPopover>
)

interface VolumePopProps {
  label: string
  value: number
  onChange: (value: number) => void
}

const VolumePop = ({ label, value, onChange }: VolumePopProps) => (
  <>
    <span className="num">{value}</span>
    <VerticalSlider aria-label={label} value={value} onValueChange={onChange} />
  </>
)
