import { type RefObject, useEffect, useRef, useState } from 'react'
import { clamp } from '../../../common/numbers'
import { useLatest } from '../../ui/use-latest'

const SHORTEST_RANGE_SECONDS = 0.05
/** A press on play this close before the end starts anew. */
const END_TOLERANCE_SECONDS = 0.02
/** Stops a picture early, since a video runs on until the next drawn frame. */
const STOP_AHEAD_SECONDS = 0.03

/** What lies at the end itself is the picture behind the stretch. */
const BEFORE_END_SECONDS = 0.01

export interface SegmentRange {
  startMs: number
  endMs: number
}

export interface SegmentPlaybackOptions extends SegmentRange {
  videoUrl: string
  forcePaused: boolean
  onTimeUpdate?: (timeMs: number) => void
  onPlayingChange?: (playing: boolean) => void
}

export const segmentSeconds = ({ startMs, endMs }: SegmentRange) => {
  const from = Math.max(0, startMs / 1000)
  return { from, to: Math.max(from + SHORTEST_RANGE_SECONDS, endMs / 1000) }
}

/** Plays a stretch of a video and stops at its end. The returned handlers belong on the video element. */
export function useSegmentPlayback(video: RefObject<HTMLVideoElement | null>, options: SegmentPlaybackOptions) {
  const { videoUrl, startMs, endMs, forcePaused } = options
  const latest = useLatest(options)
  const [playing, setPlaying] = useState(false)
  const [seconds, setSeconds] = useState(() => segmentSeconds(options).from)
  const frame = useRef(0)

  const tellTime = (milliseconds: number) => latest.current.onTimeUpdate?.(milliseconds)
  const tellPlaying = (now: boolean) => {
    setPlaying(now)
    latest.current.onPlayingChange?.(now)
  }
  const moveTo = (position: number) => {
    const { to } = segmentSeconds(latest.current)
    if (video.current) video.current.currentTime = Math.min(position, to - BEFORE_END_SECONDS)
    setSeconds(position)
  }
  const stop = () => {
    cancelAnimationFrame(frame.current)
    if (!video.current?.paused) video.current?.pause()
    tellPlaying(false)
  }
  const follow = () => {
    const element = video.current
    if (!element || element.paused) return
    const { to } = segmentSeconds(latest.current)
    if (element.currentTime >= to - STOP_AHEAD_SECONDS) {
      stop()
      moveTo(to)
      tellTime(latest.current.endMs)
      return
    }
    setSeconds(element.currentTime)
    tellTime(Math.round(element.currentTime * 1000))
    frame.current = requestAnimationFrame(follow)
  }
  const toggle = () => {
    const element = video.current
    if (!element) return
    if (!element.paused) {
      stop()
      return
    }
    // A file that could not be opened is asked for again.
    if (element.error) element.load()
    const { from, to } = segmentSeconds(latest.current)
    if (element.currentTime < from || element.currentTime >= to - END_TOLERANCE_SECONDS) {
      moveTo(from)
      tellTime(latest.current.startMs)
    }
    // Success is told by the element's own event.
    element.play().catch(stop)
  }
  const seek = (timeMs: number) => {
    stop()
    const { from, to } = segmentSeconds(latest.current)
    const position = clamp(timeMs / 1000, from, to)
    moveTo(position)
    tellTime(Math.round(position * 1000))
  }

  const begin = useLatest(() => {
    stop()
    moveTo(segmentSeconds(latest.current).from)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another stretch begins at its own start
  useEffect(() => begin.current(), [videoUrl, startMs, endMs, begin])

  const silence = useLatest(() => playing && stop())
  useEffect(() => {
    if (forcePaused) silence.current()
  }, [forcePaused, silence])

  useEffect(() => {
    const element = video.current
    return () => {
      cancelAnimationFrame(frame.current)
      element?.pause()
    }
  }, [video])

  const handlers = {
    onPlay: () => {
      tellPlaying(true)
      cancelAnimationFrame(frame.current)
      follow()
    },
    onPause: () => {
      cancelAnimationFrame(frame.current)
      if (playing) tellPlaying(false)
    },
    onTimeUpdate: () => video.current?.paused && setSeconds(video.current.currentTime),
  }
  return { playing, seconds, toggle, stop, seek, handlers }
}
