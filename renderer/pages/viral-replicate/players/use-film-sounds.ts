import { type RefObject, useEffect, useState } from 'react'
import type { Playable } from '../../../playback/controls/playable'
import { UNHEARD } from '../../../playback/engine/timed-media'
import { FilmSounds } from './film-sounds'
import type { AudioTrack } from './result-tracks'

interface FilmSoundOptions {
  playable: Playable
  tracks: readonly AudioTrack[]
  muted: boolean
  /** The tracks take the place of the film's own sound, as they do in the file that is saved. */
  replacesOwn: boolean
}

/** Lets the tracks sound under the video. */
export function useFilmSounds(
  video: RefObject<HTMLVideoElement | null>,
  { playable, tracks, muted, replacesOwn }: FilmSoundOptions,
): void {
  const [sounds] = useState(() => new FilmSounds())
  useEffect(() => () => sounds.close(), [sounds])
  useEffect(() => {
    if (video.current) video.current.volume = replacesOwn ? UNHEARD : 1
  }, [video, replacesOwn])
  useEffect(() => {
    sounds.load(tracks)
    const step = () => {
      if (video.current) sounds.follow(video.current, muted)
    }
    step()
    return playable.subscribe(step)
  }, [sounds, video, playable, tracks, muted])
}
