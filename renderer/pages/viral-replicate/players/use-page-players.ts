/*
 * Holds the one playing place, or null, in a single state, so that starting one video turns
 * `playing` off for the other in the same write. Muting is kept for each place separately and
 * outlasts a stop. The stop is also registered with the auditions, so a sound started elsewhere
 * can end the video.
 */
import { useCallback, useEffect, useState } from 'react'
import { registerAudioStopper, stopAllAuditions } from '../../../library/auditions'

type Place = 'source' | 'result'

export interface PagePlayers {
  stop: () => void
  /** What the player of this place is given. */
  of: (place: Place) => {
    playing: boolean
    onPlayingChange: (playing: boolean) => void
    muted: boolean
    onMutedChange: (muted: boolean) => void
  }
  unmute: (place: Place) => void
}

const NONE_MUTED: Readonly<Record<Place, boolean>> = { source: false, result: false }

/** The reference video and the result: only one is heard at a time, and nothing else beside it. */
export function usePagePlayers(): PagePlayers {
  const [playing, setPlaying] = useState<Place | null>(null)
  const [muted, setMuted] = useState(NONE_MUTED)
  const stop = useCallback(() => setPlaying(null), [])
  useEffect(() => registerAudioStopper(stop), [stop])

  const setPlayingOf = useCallback((place: Place, starts: boolean) => {
    // Has to come before the place is set: the stop registered above clears it.
    if (starts) stopAllAuditions()
    // A late "stopped" from the source must not end the result: with 'result' playing, a stop of
    // 'source' changes nothing.
    setPlaying((current) => (starts ? place : current === place ? null : current))
  }, [])
  const setMutedOf = (place: Place, isMuted: boolean) => setMuted((current) => ({ ...current, [place]: isMuted }))
  return {
    stop,
    of: (place) => ({
      playing: playing === place,
      onPlayingChange: (starts) => setPlayingOf(place, starts),
      muted: muted[place],
      onMutedChange: (isMuted) => setMutedOf(place, isMuted),
    }),
    unmute: (place) => setMutedOf(place, false),
  }
}
