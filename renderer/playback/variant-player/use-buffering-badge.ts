import { useEffect, useState } from 'react'
import type { FilmPlayer } from '../engine/film-player'
import { usePlayerValue } from '../stage/use-player'

const DELAY_MS = 400

/** Whether the user waits for a picture, and has for longer than a moment. */
export function useBufferingBadge(player: FilmPlayer): boolean {
  const isWaiting = usePlayerValue(player, ({ isPlaying, status }) => isPlaying && status === 'buffering')
  const [isLong, setLong] = useState(false)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setLong(true), DELAY_MS)
    return () => {
      clearTimeout(timer)
      setLong(false)
    }
  }, [isWaiting])
  return isWaiting && isLong
}
