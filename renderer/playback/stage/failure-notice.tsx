import { RotateCw, TriangleAlert } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import type { FilmPlayer } from '../engine/film-player'
import type { MediaFailure } from '../engine/media-failure'
import { usePlayerValue } from './use-player'
import './failure-notice.css'

/** Says which clip is not seen or heard right now, while the rest plays on. */
export function FailureNotice({ player }: { player: FilmPlayer }) {
  const { t } = useI18n()
  const [failure] = usePlayerValue(player, (now) => now.failures)
  if (!failure) return null
  const nameOf = ({ id, kind, name }: MediaFailure): string => {
    if (kind !== 'video') return t(`playbackFailure.${kind}`)
    if (name) return t('playbackFailure.named', { name })
    const number = player.film.segments.findIndex((segment) => segment.id === id) + 1
    return number > 0 ? t('playbackFailure.numbered', { number }) : t('playbackFailure.picture')
  }
  const text = t('playbackFailure.text', { clip: nameOf(failure), reason: t(`playbackFailure.${failure.reason}`) })
  return (
    <div className="failure-notice ui-dark" role="alert" data-testid="mix-preview-decoder-status">
      <TriangleAlert className="i" />
      <span>{text}</span>
      <Button
        variant="secondary"
        size="sm"
        onClick={(event) => {
          event.stopPropagation()
          player.retry()
        }}
      >
        <RotateCw className="i i-12" />
        {t('common.retry')}
      </Button>
    </div>
  )
}
