import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import { isWithin, type Span, TIME_NOISE } from '../../../common/span'
import { useLatest } from '../../ui/use-latest'
import type { ClockReport } from '../engine/clock'
import { type Film, onFrames } from '../engine/film'
import { FilmPlayer } from '../engine/film-player'

/** A player of its own for a component; `onTime` gets every new time. */
export function useFilmPlayer(onTime?: (report: ClockReport) => void): FilmPlayer {
  const latest = useLatest(onTime)
  const [player] = useState(() => new FilmPlayer((report) => latest.current?.(report)))
  return player
}

/** Draws the component again only when the chosen value changes, not with every picture. */
export const usePlayerValue = <Value extends string | number | boolean | object | undefined>(
  player: FilmPlayer,
  choose: (player: FilmPlayer) => Value,
): Value => useSyncExternalStore(player.subscribe, () => choose(player))

export interface StagedClip<Clip> {
  clip: Clip
  /** False while it only gets ready. */
  isShown: boolean
}

/** The clips that are seen now, and those that soon will be, so that they are there in time. */
export function useStagedClips<Clip extends Span>(
  player: FilmPlayer,
  clips: readonly Clip[],
  aheadSeconds: number,
): StagedClip<Clip>[] {
  const spans = useMemo(() => clips.map((clip) => onFrames(clip, player.film.frameRate)), [clips, player])
  const stages = usePlayerValue(player, ({ time }) =>
    spans.reduce((key, span, index) => {
      if (isWithin(span, time)) return `${key}${index}!`
      const isNear = span.timelineStart > time && span.timelineStart - aheadSeconds <= time + TIME_NOISE
      return isNear ? `${key}${index}?` : key
    }, ''),
  )
  return useMemo(
    () =>
      [...stages.matchAll(/(\d+)([!?])/g)].flatMap(([, index, stage]) => {
        const clip = clips[Number(index)]
        return clip ? [{ clip, isShown: stage === '!' }] : []
      }),
    [stages, clips],
  )
}

/** Plays this version of the film from now on. */
export function useLoadedFilm(player: FilmPlayer, film: Film): void {
  useEffect(() => player.load(film), [player, film])
}
