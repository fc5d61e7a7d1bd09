import { useCallback, useEffect, useRef, useState } from 'react'
import { registerAudioStopper, stopAllAuditions } from '../library/auditions'

export interface Audition {
  /** Nothing while all is quiet. */
  playingId: number | null
  /** Plays the audio, or pauses it when it is the one that plays. */
  toggle: (id: number, url: string) => void
}

/** One audio element for a whole list: a new sample takes the place of the last one. */
export function useAudition(): Audition {
  const audio = useRef<HTMLAudioElement | null>(null)
  const [playingId, setPlayingId] = useState<number | null>(null)
  const stop = useCallback(() => {
    audio.current?.pause()
    audio.current = null
    setPlayingId(null)
  }, [])
  useEffect(() => {
    const unregister = registerAudioStopper(stop)
    return () => {
      unregister()
      stop()
    }
  }, [stop])

  const toggle = useCallback(
    (id: number, url: string) => {
      // Samples of other lists fall silent as well.
      stopAllAuditions()
      if (id === playingId) return
      const next = new Audio(url)
      audio.current = next
      setPlayingId(id)
      const end = () => {
        if (audio.current === next) setPlayingId(null)
      }
      next.onended = end
      next.play().catch(end)
    },
    [playingId],
  )
  return { playingId, toggle }
}
