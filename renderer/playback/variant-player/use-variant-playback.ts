// When the variant player starts, stops and jumps by itself.
import { type RefObject, useEffect, useMemo, useRef } from 'react'
import type { PreviewVariant } from '../../../common/records/variant'
import { frameSecondsOf } from '../../../common/transitions'
import { useLatest } from '../../ui/use-latest'
import { useHiddenPage } from '../controls/use-hidden-page'
import type { FilmPlayer } from '../engine/film-player'
import { useFilmPlayer, usePlayerValue } from '../stage/use-player'
import { filmOfVariant } from './variant-film'

export interface VariantSeekRequest {
  requestId: number
  seconds: number
  /** Playback stops there. */
  endSeconds?: number
  play?: boolean
}

export interface VariantPlaybackOptions {
  variant?: PreviewVariant
  busy: boolean
  seekRequest?: VariantSeekRequest | null
  autoPlay: boolean
  holdPlayback: boolean
  restartOnHoldRelease: boolean
  /** The page around it is on screen. */
  isOnScreen: boolean
  voiceGain?: number
  bgmGain?: number
  onSegmentChange?: (index: number) => void
}

export function useVariantPlayback(root: RefObject<HTMLElement | null>, options: VariantPlaybackOptions) {
  const { variant, busy, isOnScreen, voiceGain, bgmGain } = options
  /** Of a range that was asked for. */
  const end = useRef<number | undefined>(undefined)
  const player: FilmPlayer = useFilmPlayer(({ time }) => {
    if (end.current === undefined || end.current > player.duration - 0.001 || !player.isPlaying) return
    // A shot ends on its own last picture, not on the first one of the next.
    const lastFrame = end.current - frameSecondsOf(player.film.frameRate)
    if (time < lastFrame) return
    const isBehind = time > end.current - 0.001
    end.current = undefined
    player.pause()
    if (isBehind) player.seek(lastFrame)
  })
  const film = useMemo(
    () => filmOfVariant(variant ?? { id: '', index: 0, durationSeconds: 0, segments: [], textClips: [] }),
    [variant],
  )
  const latest = useLatest(options)
  const start = () => {
    const { holdPlayback, busy, isOnScreen } = latest.current
    if (!holdPlayback && !busy && isOnScreen) player.play()
  }

  const signature = useMemo(
    () =>
      JSON.stringify(
        film.segments.map((segment) => [
          ...[segment.id, segment.file, segment.timelineStart, segment.timelineDuration],
          ...[segment.sourceStart, segment.sourceDuration, segment.speed],
        ]),
      ),
    [film],
  )
  const begin = useLatest(() => {
    end.current = undefined
    // The player may still hold the film before this one, whose picture must not be seen.
    player.load(film)
    player.pause()
    player.seek(0)
    if (options.autoPlay) start()
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: another film begins at its start
  useEffect(() => begin.current(), [signature, begin])

  const lastRequest = useRef(options.seekRequest?.requestId ?? 0)
  const { seekRequest } = options
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request is carried out once
  useEffect(() => {
    if (!seekRequest || seekRequest.requestId <= lastRequest.current) return
    lastRequest.current = seekRequest.requestId
    player.pause()
    player.seek(seekRequest.seconds)
    end.current = seekRequest.endSeconds
    if (seekRequest.play !== false) start()
  }, [seekRequest])

  useHold(player, options, end, start)
  useEffect(() => {
    if (busy || !isOnScreen) player.pause()
  }, [player, busy, isOnScreen])
  useHiddenPage(root, () => player.pause())
  useEffect(() => player.setGains({ voice: voiceGain, music: bgmGain }), [player, voiceGain, bgmGain])

  const index = usePlayerValue(player, ({ segment, film: { segments } }) => (segment ? segments.indexOf(segment) : -1))
  const tellSegment = useLatest(options.onSegmentChange)
  useEffect(() => tellSegment.current?.(index), [index, tellSegment])

  const forgetEnd = () => {
    end.current = undefined
  }
  const toggle = () => {
    forgetEnd()
    if (player.isPlaying) player.pause()
    else if (!busy) player.play()
  }
  return { player, film, toggle, forgetEnd }
}

/** What lies over the player, such as a dialog, holds it; afterwards it plays on, or from the start. */
function useHold(
  player: FilmPlayer,
  { holdPlayback, restartOnHoldRelease }: VariantPlaybackOptions,
  end: RefObject<number | undefined>,
  start: () => void,
) {
  const wasHeld = useRef(holdPlayback)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the hold itself does anything
  useEffect(() => {
    if (holdPlayback) player.pause()
    else if (wasHeld.current) {
      end.current = undefined
      if (restartOnHoldRelease) player.seek(0)
      start()
    }
    wasHeld.current = holdPlayback
  }, [holdPlayback])
}
