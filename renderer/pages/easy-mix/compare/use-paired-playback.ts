// Plays the shot's stretch of the source video with a material beside it, in step. The source video is the clock.
import { type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { clamp } from '../../../../common/numbers'
import { useLatest } from '../../../ui/use-latest'

/**
 * Shots begin with a picture of the video, but at whole milliseconds, rounded down: at 3433 ms the one that begins at
 * 3433.3 is not there yet.
 */
export const PICTURE_EDGE_MS = 5

const SHOT_END_MARGIN = 0.05
/** A material that is this near to its end keeps its last picture. */
const MATERIAL_END_MARGIN = 0.04
const PLAYING_TOLERANCE = 0.12
const RESTING_TOLERANCE = 0.02

export interface PairedPlaybackOptions {
  /** All times in seconds. */
  shotStart: number
  shotLength: number
  /** Missing while no material is shown. */
  materialLength?: number
  source: RefObject<HTMLVideoElement | null>
  material: RefObject<HTMLVideoElement | null>
}

function moveTo(video: HTMLVideoElement, seconds: number, tolerance: number): void {
  if (Math.abs(video.currentTime - seconds) > tolerance) video.currentTime = seconds
}

export function usePairedPlayback(options: PairedPlaybackOptions) {
  const latest = useLatest(options)
  /** Seconds from the start of the shot. */
  const [position, showPosition] = useState(0)
  const [playing, setPlaying] = useState(false)
  const now = useRef({ position: 0, playing: false, scrubbing: false, frame: 0 })

  const materialEnd = useCallback(() => {
    const { materialLength = 0, material } = latest.current
    const duration = material.current?.duration ?? Number.NaN
    return Number.isFinite(duration) ? Math.min(materialLength, duration) : materialLength
  }, [latest])

  /** In the source video. The end of the shot shows its own last picture, not the first one of the next. */
  const sourceTimeAt = useCallback(
    (seconds: number) => {
      const { shotStart, shotLength } = latest.current
      const edge = PICTURE_EDGE_MS / 1000
      return shotStart + Math.min(edge + seconds, shotLength - edge)
    },
    [latest],
  )
  const apply = useCallback(
    (seconds: number) => {
      const { source, material } = latest.current
      if (source.current) moveTo(source.current, sourceTimeAt(seconds), RESTING_TOLERANCE)
      if (!material.current) return
      const end = materialEnd()
      if (seconds >= end - MATERIAL_END_MARGIN) material.current.pause()
      moveTo(material.current, Math.min(seconds, end), RESTING_TOLERANCE)
    },
    [latest, materialEnd, sourceTimeAt],
  )

  const setPosition = useCallback(
    (seconds: number) => {
      const next = clamp(seconds, 0, latest.current.shotLength)
      now.current.position = next
      showPosition(next)
      if (!now.current.scrubbing) return apply(next)
      // The newest place only: a video can't seek as fast as a pointer moves.
      now.current.frame ||= requestAnimationFrame(() => {
        now.current.frame = 0
        apply(now.current.position)
      })
    },
    [latest, apply],
  )

  const stop = useCallback(() => {
    now.current.playing = false
    setPlaying(false)
    latest.current.source.current?.pause()
    latest.current.material.current?.pause()
  }, [latest])

  const start = useCallback(async (video: HTMLVideoElement | null) => {
    if (!video) return
    await video.play()
    if (!now.current.playing || now.current.scrubbing) video.pause()
  }, [])
  const startMaterial = useCallback(() => {
    const { material } = latest.current
    if (now.current.position < materialEnd() - MATERIAL_END_MARGIN) start(material.current).catch(() => {})
  }, [latest, materialEnd, start])

  const play = useCallback(() => {
    const { shotLength, source } = latest.current
    const isAtEnd = now.current.position >= shotLength - SHOT_END_MARGIN
    now.current.playing = true
    setPlaying(true)
    setPosition(isAtEnd ? 0 : now.current.position)
    startMaterial()
    start(source.current).catch(stop)
  }, [latest, setPosition, startMaterial, start, stop])

  const toggle = useCallback(() => (now.current.playing ? stop() : play()), [stop, play])

  useEffect(() => {
    if (!playing) return
    let frame = 0
    const follow = () => {
      const { source, material, shotStart, shotLength } = latest.current
      if (!now.current.playing || now.current.scrubbing) return
      frame = requestAnimationFrame(follow)
      if (!source.current || source.current.paused) return
      const seconds = Math.max(0, source.current.currentTime - shotStart)
      if (seconds >= shotLength - SHOT_END_MARGIN) {
        stop()
        setPosition(shotLength)
        return
      }
      now.current.position = seconds
      showPosition(seconds)
      if (!material.current) return
      if (seconds < materialEnd() - MATERIAL_END_MARGIN) {
        moveTo(material.current, seconds, PLAYING_TOLERANCE)
        if (material.current.paused) start(material.current).catch(() => {})
      } else material.current.pause()
    }
    frame = requestAnimationFrame(follow)
    return () => cancelAnimationFrame(frame)
  }, [playing, latest, stop, setPosition, materialEnd, start])

  const beginScrub = useCallback(() => {
    stop()
    now.current.scrubbing = true
  }, [stop])
  const endScrub = useCallback(() => {
    now.current.scrubbing = false
    cancelAnimationFrame(now.current.frame)
    now.current.frame = 0
    apply(now.current.position)
  }, [apply])

  /** Another material comes in where the last one was. */
  const materialReady = useCallback(() => {
    const { material } = latest.current
    if (!material.current) return
    material.current.muted = true
    moveTo(material.current, Math.min(now.current.position, materialEnd()), 0)
    if (now.current.playing) startMaterial()
  }, [latest, materialEnd, startMaterial])
  const sourceReady = useCallback(() => {
    const { source } = latest.current
    if (source.current) source.current.currentTime = sourceTimeAt(now.current.position)
    if (now.current.playing) start(source.current).catch(stop)
  }, [latest, sourceTimeAt, start, stop])
  /** Nothing may start by itself while the pointer holds the playhead. */
  const startedAlone = useCallback((video: HTMLVideoElement) => {
    if (now.current.scrubbing) video.pause()
  }, [])
  /** A page that gets hidden pauses its media. */
  const pausedAlone = useCallback(
    (video: HTMLVideoElement) => {
      if (video.paused && now.current.playing && !now.current.scrubbing) stop()
    },
    [stop],
  )

  return useMemo(
    () => ({
      position,
      playing,
      setPosition,
      stop,
      toggle,
      beginScrub,
      endScrub,
      materialReady,
      sourceReady,
      startedAlone,
      pausedAlone,
    }),
    [
      position,
      playing,
      setPosition,
      stop,
      toggle,
      beginScrub,
      endScrub,
      materialReady,
      sourceReady,
      startedAlone,
      pausedAlone,
    ],
  )
}

export type PairedPlayback = ReturnType<typeof usePairedPlayback>
