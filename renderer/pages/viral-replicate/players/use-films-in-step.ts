import { type RefObject, useEffect, useState } from 'react'
import { UNHEARD } from '../../../playback/engine/timed-media'
import type { AudioTrack } from '../../../playback/in-step/film-sounds'
import { FilmsInStep } from '../../../playback/in-step/films-in-step'
import { useLatest } from '../../../ui/use-latest'

export interface FilmSoundProps {
  /** What is heard under the film. */
  tracks?: readonly AudioTrack[]
  /** The tracks take the place of the film's own sound, as they do in the file that is saved. */
  replacesOwnSound?: boolean
}

interface FilmOptions extends FilmSoundProps {
  muted: boolean
  onEnd?: () => void
}

const NO_TRACKS: readonly AudioTrack[] = []

/** The films of these elements on one clock; the tracks belong to the last one. */
export function useFilmsInStep(
  videos: readonly RefObject<HTMLVideoElement | null>[],
  { tracks = NO_TRACKS, replacesOwnSound = false, muted, onEnd }: FilmOptions,
): FilmsInStep {
  const elements = useLatest(videos)
  const end = useLatest(onEnd)
  const [films] = useState(() => new FilmsInStep(() => end.current?.()))
  useEffect(() => {
    const letGo = elements.current.map(({ current }) => current && films.attach(current))
    return () => {
      for (const film of letGo) film?.()
    }
  }, [films, elements])
  useEffect(() => films.setTracks(tracks, muted), [films, tracks, muted])
  useEffect(() => {
    const video = elements.current.at(-1)?.current
    if (video) video.volume = replacesOwnSound ? UNHEARD : 1
  }, [elements, replacesOwnSound])
  return films
}
