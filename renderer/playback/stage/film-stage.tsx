import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react'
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

  const column = useMemo(() => designColumnOf({ width, height }), [width, height])
  return (
    <div ref={stage} className={classNames('film-stage', className)}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/noStaticElementInteractions: every player has a button for it */}
      <div className="film-stage__frame" style={rect} onClick={onPictureClick}>
        <canvas ref={canvas} data-testid="mix-preview-canvas" />
        <Poster {...{ player, canvas, poster }} />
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

interface PosterProps extends Pick<FilmStageProps, 'player' | 'poster'> {
  canvas: RefObject<HTMLCanvasElement | null>
}

/** A still picture while there is none of the film: of the clip that is loading or missing, where it has one. */
function Poster({ player, canvas, poster }: PosterProps) {
  const hasPicture = usePlayerValue(player, (now) => now.hasPicture)
  const cover = usePlayerValue(player, (now) => (now.hasPicture ? undefined : now.segment?.cover))
  useEffect(() => {
    if (canvas.current) canvas.current.dataset.hasFrame = String(hasPicture)
  }, [canvas, hasPicture])
  const isMissing = usePlayerValue(player, ({ status }) => status === 'error')
  const url = (isMissing ? undefined : poster) ?? cover
  if (hasPicture || !url) return null
  return (
    <img
      key={url}
      className="film-stage__poster"
      src={url}
      alt=""
      draggable={false}
      onError={({ currentTarget }) => {
        currentTarget.hidden = true
      }}
    />
  )
}
