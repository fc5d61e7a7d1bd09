import { useI18n } from '../../i18n/locale'
import type { FilmPlayer } from '../engine/film-player'
import type { MediaFailure } from '../engine/media-failure'
import { PlaybackNotice } from './playback-notice'
import { usePlayerValue } from './use-player'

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
  return <PlaybackNotice text={text} onRetry={() => player.retry()} />
}
