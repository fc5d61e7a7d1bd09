import { Play } from 'lucide-react'
import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react'
import type { PreviewVariant } from '../../../common/records/variant'
import { useI18n } from '../../i18n/locale'
import { useIsActivePage } from '../../shell/active-page'
import { classNames } from '../../ui/kit/class-names'
import { DotsSpinner } from '../../ui/kit/dots-spinner'
import { useLatest } from '../../ui/use-latest'
import type { Playable } from '../controls/playable'
import { useFullscreen } from '../controls/use-fullscreen'
import { usePlayable } from '../controls/use-playable'
import { FilmStage } from '../stage/film-stage'
import { FilmStickers } from '../stage/film-stickers'
import { FilmTexts } from '../stage/film-texts'
import { usePlayerValue } from '../stage/use-player'
import { clockTextOf, PlayerBar, type PlayerChrome } from './player-bar'
import { StreamView } from './stream-view'
import { useBufferingBadge } from './use-buffering-badge'
import { useVariantPlayback, type VariantSeekRequest } from './use-variant-playback'
import './variant-player.css'

export type { VariantSeekRequest }

export interface VariantPlayerProps {
  /** The place in a page's design that holds the player; sizes in design units. */
  node: { id?: string; name?: string; width?: number; height?: number; cornerRadius?: number }
  /** Vertical design scale of the page. */
  sy: number
  /** "hls" plays a finished stream, "composition" the variant from its parts. */
  mode: 'hls' | 'composition'
  sourceUrl?: string
  variant?: PreviewVariant
  /** Is being exported: nothing plays. */
  busy?: boolean
  poster?: string
  seekRequest?: VariantSeekRequest | null
  /** Width divided by height. */
  contentAspectRatio?: number
  fillContainer?: boolean
  chrome?: PlayerChrome
  allowFullscreen?: boolean
  autoPlay?: boolean
  toggleRequest?: { requestId: number } | null
  onPlayingChange?: (playing: boolean) => void
  /** Position of the segment on screen, -1 when there is none. */
  onSegmentChange?: (index: number) => void
  /** 0 to 1, in place of the volumes of all voices. */
  voiceGain?: number
  /** 0 to 1.5, in place of the volumes of all music. */
  bgmGain?: number
  /** Pauses, and nothing starts by itself meanwhile. */
  holdPlayback?: boolean
  restartOnHoldRelease?: boolean
  /** Plays only while this page is on screen. */
  activityPageKey?: string
}

const DEFAULT_SIZE = { width: 288, height: 712, cornerRadius: 8 }

export const VariantPlayer = (props: VariantPlayerProps) =>
  props.mode === 'hls' ? <StreamPlayer {...props} /> : <CompositionPlayer {...props} />

function CompositionPlayer(props: VariantPlayerProps) {
  const { variant, busy = false, contentAspectRatio = 0, activityPageKey } = props
  const root = useRef<HTMLDivElement>(null)
  const isActivePage = useIsActivePage(activityPageKey ?? '')
  const { player, film, toggle, forgetEnd } = useVariantPlayback(root, {
    ...props,
    busy,
    autoPlay: props.autoPlay ?? false,
    holdPlayback: props.holdPlayback ?? false,
    restartOnHoldRelease: props.restartOnHoldRelease ?? false,
    isOnScreen: activityPageKey === undefined || isActivePage,
  })
  const status = usePlayerValue(player, (now) => now.status)
  const isBuffering = useBufferingBadge(player)
  return (
    <PlayerFrame
      {...props}
      {...{ root, busy, isBuffering, status }}
      playable={player}
      hasMedia={film.segments.length > 0}
      onToggle={toggle}
      onSeek={forgetEnd}
    >
      <FilmStage
        {...{ player, film }}
        aspectRatio={contentAspectRatio > 0 ? contentAspectRatio : 9 / 16}
        poster={props.poster}
        layers={
          <>
            <FilmStickers player={player} clips={variant?.stickerClips ?? NONE} />
            <FilmTexts player={player} clips={variant?.textClips ?? NONE} />
          </>
        }
      />
    </PlayerFrame>
  )
}

const NONE: never[] = []

function StreamPlayer(props: VariantPlayerProps) {
  const root = useRef<HTMLDivElement>(null)
  const isActivePage = useIsActivePage(props.activityPageKey ?? '')
  const isSilenced = props.busy || (props.activityPageKey !== undefined && !isActivePage)
  return (
    <StreamView {...props} busy={isSilenced} root={root}>
      {(playable, view) => (
        <PlayerFrame
          {...props}
          {...{ root, playable }}
          busy={props.busy ?? false}
          hasMedia={!!props.sourceUrl}
          isBuffering={false}
          status="idle"
          onToggle={() => playable.toggle()}
        >
          {view}
        </PlayerFrame>
      )}
    </StreamView>
  )
}

interface FrameProps extends VariantPlayerProps {
  root: React.RefObject<HTMLDivElement | null>
  playable: Playable
  busy: boolean
  hasMedia: boolean
  isBuffering: boolean
  status: string
  onToggle: () => void
  onSeek?: () => void
  children: ReactNode
}

/** The box around the picture, with everything that controls it. */
function PlayerFrame({ root, playable, busy, hasMedia, isBuffering, status, onToggle, onSeek, ...props }: FrameProps) {
  const { t } = useI18n()
  const { node, chrome = 'full', allowFullscreen = true, toggleRequest, children } = props
  const fullscreen = useFullscreen(root)
  const isPlaying = usePlayable(playable, (now) => now.isPlaying)
  const tellPlaying = useLatest(props.onPlayingChange)
  useEffect(() => tellPlaying.current?.(isPlaying), [isPlaying, tellPlaying])

  const toggle = useLatest(() => hasMedia && !busy && onToggle())
  const lastRequest = useRef(0)
  const { requestId = 0 } = toggleRequest ?? {}
  useEffect(() => {
    if (requestId <= lastRequest.current) return
    lastRequest.current = requestId
    toggle.current()
  }, [requestId, toggle])

  const isFilling = props.fillContainer || fullscreen.isFullscreen
  const { width = DEFAULT_SIZE.width, height = DEFAULT_SIZE.height, cornerRadius = DEFAULT_SIZE.cornerRadius } = node
  const size: CSSProperties = isFilling ? {} : { width, height: height * props.sy }
  return (
    <div
      ref={root}
      className={classNames('variant-player', isFilling && 'variant-player--filling', `variant-player--${chrome}`)}
      style={{ ...size, borderRadius: fullscreen.isFullscreen ? 0 : cornerRadius }}
      data-tresk-id={node.id}
      data-tresk-name={node.name}
      data-preview-mode={props.mode}
      data-preview-chrome={chrome}
      data-preview-playing={isPlaying}
      data-decoder-status={status}
    >
      <TimeAttribute root={root} playable={playable} />
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: the bar has a button for it */}
      <div className="variant-player__view" onClick={() => toggle.current()}>
        {children}
        {isBuffering && !busy && (
          <span className="variant-player__badge" role="status">
            <DotsSpinner />
            {t('variantPlayer.buffering')}
          </span>
        )}
        {chrome === 'full' && hasMedia && !busy && !isBuffering && !isPlaying && (
          <button type="button" className="variant-player__start" aria-label={t('variantPlayer.startPlay')}>
            <Play className="i i-18 i-fill" />
          </button>
        )}
        {busy && (
          <div className="variant-player__busy" role="status">
            <DotsSpinner />
            {t('variantPlayer.exporting')}
          </div>
        )}
      </div>
      {chrome !== 'minimal' && (
        <PlayerBar
          {...{ playable, chrome, onToggle, onSeek }}
          disabled={busy || !hasMedia}
          fullscreen={allowFullscreen ? fullscreen : undefined}
        />
      )}
    </div>
  )
}

/** Kept up to date without drawing the player anew. */
function TimeAttribute({ root, playable }: Pick<FrameProps, 'root' | 'playable'>) {
  const text = usePlayable(playable, clockTextOf)
  useEffect(() => {
    if (root.current) root.current.dataset.previewTime = text
  }, [root, text])
  return null
}
