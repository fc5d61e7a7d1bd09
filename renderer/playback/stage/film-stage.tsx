import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef } from 'react'
import type { ContentRect } from '../../../common/frame-layout'
import { classNames } from '../../ui/kit/class-names'
import type { Film } from '../engine/film'
import type { FilmPlayer } from '../engine/film-player'
import { FailureNotice } from './failure-notice'
import { FilmPictures } from './film-pictures'
import { designColumnOf, useContentRect } from './use-content-rect'
import { useLoadedFilm, usePlayerValue } from './use-player'
import './film-stage.css'

export interface FilmStageProps {
  player: FilmPlayer
  film: Film
  /** Stickers and texts, placed in the design frame. */
  layers?: ReactNode
  /** Width divided by height. */
  aspectRatio: number
  /** Seen until there is a picture of the film. */
  poster?: string
  className?: string
  onPictureClick?: () => void
  /** What lies above the film; gets the place of the picture in the stage. */
  children?: (rect: ContentRect) => ReactNode
}

/** Draws a film while it plays: picture, picture-in-picture, stickers and texts, one above the other. */
export function FilmStage({ player, film, layers, aspectRatio, poster, ...rest }: FilmStageProps) {
  const { className, onPictureClick, children } = rest
  const stage = useRef<HTMLDivElement>(null)
  const canvas = useRef<HTMLCanvasElement>(null)
  const media = useRef<HTMLDivElement>(null)
  const rect = useContentRect(stage, aspectRatio)
  const { width, height } = rect

  useEffect(() => {
    const [first, second] = media.current?.querySelectorAll('video') ?? []
    if (!canvas.current || !media.current || !first || !second) return
    player.attach({ canvas: canvas.current, videos: [first, second], sounds: media.current })
    return () => player.detach()
  }, [player])
  useLoadedFilm(player, film)
  useLayoutEffect(() => {
    const pixels = Math.max(1, window.devicePixelRatio)
    if (width > 0) player.resize({ width: width * pixels, height: height * pixels })
  }, [player, width, height])

  const hasPicture = usePlayerValue(player, (now) => now.hasPicture)
  const column = useMemo(() => designColumnOf({ width, height }), [width, height])
  return (
    <div ref={stage} className={classNames('film-stage', className)}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: every player has a button for it */}
      <div className="film-stage__frame" style={rect} onClick={onPictureClick}>
        <canvas ref={canvas} data-testid="mix-preview-canvas" data-has-frame={hasPicture} />
        {poster && !hasPicture && <Poster key={poster} url={poster} />}
        {width > 0 && (
          <div className="film-stage__design" style={{ left: column.left, transform: `scale(${column.scale})` }}>
            <FilmPictures player={player} clips={film.pictures} />
            {layers}
          </div>
        )}
        <FailureNotice player={player} />
      </div>
      {/* Unseen, but never out of the page: there some browsers stop giving pictures. */}
      <div ref={media} className="film-stage__media" aria-hidden="true">
        <video muted playsInline data-decoder-slot={0} />
        <video muted playsInline data-decoder-slot={1} />
      </div>
      {width > 0 && children?.(rect)}
    </div>
  )
}

const Poster = ({ url }: { url: string }) => (
  <img
    className="film-stage__poster"
    src={url}
    alt=""
    draggable={false}
    onError={({ currentTarget }) => {
      currentTarget.hidden = true
    }}
  />
)
