import { useCallback, useEffect, useRef, useState } from 'react'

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
  useEffect(
    () => () => {
      audio.current?.pause()
      audio.current = null
    },
    [],
  )

  const toggle = useCallback(
    (id: number, url: string) => {
      audio.current?.pause()
      audio.current = null
      if (id === playingId) return setPlayingId(null)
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
