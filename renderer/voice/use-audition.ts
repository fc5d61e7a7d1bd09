import { stopAllAuditions } from '../library/auditions'
import { useSamplePlayer } from './use-sample-player'

export interface Audition {
  /** Nothing while all is quiet. */
  playingId: number | undefined
  /** Plays a voice's sample from its start, or ends it when it is the one that plays. */
  toggle: (id: number, url: string) => void
}

/** For a list of voices, by their ids. */
export function useAudition(speed = 1): Audition {
  const { playingKey, start } = useSamplePlayer()
  const playingId = playingKey === undefined ? undefined : Number(playingKey)
  return {
    playingId,
    toggle(id, url) {
      // Samples of other lists fall silent as well.
      stopAllAuditions()
      if (id !== playingId) start({ key: String(id), url, speed })
    },
  }
}
