import { RotateCw } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../../i18n/locale'
import { Button } from '../../../ui/kit/button'
import { classNames } from '../../../ui/kit/class-names'
import './film-frame.css'

const BACKDROP_SECONDS = 0.05

interface FilmFrameProps {
  src: string
  poster?: string
  playing: boolean
  className?: string
  'data-testid'?: string
  children: ReactNode
}

/** A film stands in its own picture, blurred and darkened, whatever its shape. */
export function FilmFrame({ src, poster, playing, className, children, ...rest }: FilmFrameProps) {
  return (
    <div className={classNames('film-frame ui-dark', playing ? 'is-playing' : 'is-paused', className)} {...rest}>
      {poster ? (
        <img className="film-frame__backdrop" src={poster} alt="" draggable={false} />
      ) : (
        <video
          className="film-frame__backdrop"
          src={src}
          muted
          playsInline
          preload="metadata"
          onLoadedMetadata={(event) => {
            event.currentTarget.currentTime = BACKDROP_SECONDS
          }}
        />
      )}
      {children}
    </div>
  )
}

/** In place of a film that can't be opened. */
export function FilmFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18n()
  return (
    <div className="film-frame__failure" role="alert">
      {t('common.loadFailed')}
      <Button variant="secondary" size="sm" onClick={onRetry}>
        <RotateCw className="i i-12" />
        {t('common.retry')}
      </Button>
    </div>
  )
}
