import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { useToast } from '../../ui/toast/toast'
import { useLatest } from '../../ui/use-latest'
import { MUSIC_PREVIEW_START_EVENT, TIMELINE_PLAYBACK_START_EVENT } from '../playback-events'

export interface MusicPreviewItem {
  id: string
  name: string
  cover: string
  meta: string
  file: string
  preview: string
  /** Seconds. */
  duration?: number
}

/** The address that is played; empty when there is none. */
export const musicItemUrl = ({ file, preview }: Pick<MusicPreviewItem, 'file' | 'preview'>): string =>
  (file || preview || '').trim()

const VOLUME = 0.8

export interface MusicPreview {
  /** For the one audio element, which `MusicPreviewBar` draws. */
  audioRef: RefObject<HTMLAudioElement | null>
  activeMusic: MusicPreviewItem | null
  musicPlaying: boolean
  musicCurrentTime: number
  musicDuration: number
  /** Shown in the place of the title. */
  musicError: string
  isActiveMusic: (id: string) => boolean
  toggleMusicPreview: (item: MusicPreviewItem) => Promise<void>
  seekMusic: (seconds: number) => void
  stopMusicPreview: () => void
  audioEventHandlers: Record<
    'onLoadedMetadata' | 'onDurationChange' | 'onTimeUpdate' | 'onPlay' | 'onPause' | 'onEnded' | 'onError',
    () => void
  >
}

/** Lets the stream go, so that nothing loads on. */
function release(audio: HTMLAudioElement): void {
  audio.pause()
  audio.removeAttribute('src')
  audio.load()
}

/** Tries out one piece of music at a time, never together with the timeline. */
export function useMusicPreview(): MusicPreview {
  const { t } = useI18n()
  const { toast } = useToast()
  const audioRef = useRef<HTMLAudioElement>(null)
  const [activeMusic, setActiveMusic] = useState<MusicPreviewItem | null>(null)
  const [musicPlaying, setPlaying] = useState(false)
  const [musicCurrentTime, setCurrentTime] = useState(0)
  const [musicDuration, setDuration] = useState(0)
  const [failed, setFailed] = useState(false)
  const active = useLatest(activeMusic)

  useEffect(() => {
    const pause = () => audioRef.current?.pause()
    window.addEventListener(TIMELINE_PLAYBACK_START_EVENT, pause)
    return () => window.removeEventListener(TIMELINE_PLAYBACK_START_EVENT, pause)
  }, [])
  useEffect(() => {
    const audio = audioRef.current
    return () => {
      if (audio) release(audio)
    }
  }, [])

  const toggleMusicPreview = useCallback(
    async (item: MusicPreviewItem) => {
      const url = musicItemUrl(item)
      const audio = audioRef.current
      if (!url) return toast(t('musicPreview.noSource'))
      if (!audio) return toast(t('musicPreview.playerNotReady'))
      setFailed(false)
      if (item.id !== active.current?.id) {
        audio.pause()
        audio.src = url
        audio.currentTime = 0
        audio.volume = VOLUME
        audio.muted = false
        audio.load()
        active.current = item
        setActiveMusic(item)
        setCurrentTime(0)
        setDuration(item.duration ?? 0)
      } else if (!audio.paused) {
        audio.pause()
        return
      } else if (audio.error) audio.load()
      window.dispatchEvent(new Event(MUSIC_PREVIEW_START_EVENT))
      try {
        await audio.play()
      } catch (failure) {
        // Another piece was chosen, or this one paused, before it had begun.
        if (failure instanceof DOMException && failure.name === 'AbortError') return
        setPlaying(false)
        setFailed(true)
      }
    },
    [active, t, toast],
  )

  const operations = useMemo(() => {
    const seekMusic = (seconds: number) => {
      if (!audioRef.current || !Number.isFinite(seconds)) return
      audioRef.current.currentTime = seconds
      setCurrentTime(seconds)
    }
    const stopMusicPreview = () => {
      if (audioRef.current) release(audioRef.current)
      active.current = null
      setActiveMusic(null)
      setPlaying(false)
      setCurrentTime(0)
      setDuration(0)
      setFailed(false)
    }
    const takeDuration = () => {
      const duration = audioRef.current?.duration
      if (duration !== undefined && Number.isFinite(duration)) setDuration(duration)
    }
    const audioEventHandlers = {
      onLoadedMetadata: takeDuration,
      onDurationChange: takeDuration,
      onTimeUpdate: () => setCurrentTime(audioRef.current?.currentTime ?? 0),
      onPlay: () => setPlaying(true),
      onPause: () => setPlaying(false),
      onEnded: () => setPlaying(false),
      onError: () => {
        setPlaying(false)
        if (active.current) setFailed(true)
      },
    }
    return { seekMusic, stopMusicPreview, audioEventHandlers }
  }, [active])

  return {
    audioRef,
    activeMusic,
    musicPlaying,
    musicCurrentTime,
    musicDuration,
    musicError: failed ? t('musicPreview.loadFailed') : '',
    isActiveMusic: (id) => id === activeMusic?.id,
    toggleMusicPreview,
    ...operations,
  }
}
