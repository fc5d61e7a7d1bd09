import { useEffect, useMemo, useRef, useState } from 'react'
import { registerAudioStopper } from '../library/auditions'

export interface VoiceSample {
  key: string
  url?: string
  speed: number
}

/** Tries out one voice at a time. What plays elsewhere can stop it, and the other way round. */
export function useSamplePlayer() {
  const [playingKey, setPlayingKey] = useState<string>()
  const player = useRef<{ audio: HTMLAudioElement; key?: string }>(undefined)

  const operations = useMemo(() => {
    const stop = () => {
      const { audio } = player.current ?? {}
      audio?.pause()
      if (audio) audio.currentTime = 0
      setPlayingKey(undefined)
    }
    const start = ({ key, url, speed }: VoiceSample) => {
      if (!url) return
      player.current ??= { audio: new Audio() }
      const { current } = player
      const { audio } = current
      if (current.key !== key) {
        audio.pause()
        audio.src = url
        current.key = key
      } else if (audio.error) audio.load()
      const end = () => setPlayingKey((playing) => (playing === key ? undefined : playing))
      audio.onended = end
      audio.playbackRate = speed
      setPlayingKey(key)
      // Refused too when another sample took its place, which plays on.
      audio.play().catch(() => current.key === key && audio.paused && end())
    }
    return {
      stop,
      start,
      toggle(sample: VoiceSample) {
        const isPlaying = player.current?.key === sample.key && !player.current.audio.paused
        if (!isPlaying) return start(sample)
        player.current?.audio.pause()
        setPlayingKey(undefined)
      },
      /** Heard at once when this voice is the one that was tried last. */
      setSpeed(key: string, speed: number) {
        if (player.current?.key === key) player.current.audio.playbackRate = speed
      },
    }
  }, [])

  useEffect(() => registerAudioStopper(operations.stop), [operations])
  useEffect(
    () => () => {
      const { audio } = player.current ?? {}
      audio?.pause()
      audio?.removeAttribute('src')
      player.current = undefined
    },
    [],
  )
  return { ...operations, playingKey }
}
