import type { MixProject } from '../../../../common/records/mix-project'
import { type SelectionState, selectedClips } from '../session/selection'

/** The selected clips, their slots, their tracks, or the whole timeline. */
export type SpeedFitScope = 'video' | 'storyboard' | 'track' | 'all'

/** The video clips whose speed is to be fitted. */
export function speedFitTargets(
  project: MixProject,
  selection: Pick<SelectionState, 'clip' | 'clips' | 'trackId'>,
  scope: SpeedFitScope,
): string[] {
  const videos = project.tracks
    .filter((track) => track.kind === 'video')
    .flatMap((track) => track.clips.filter(({ kind }) => kind === 'video').map((video) => ({ video, track })))
  const shown = videos.filter(({ video }) => !video.storyboardHidden)
  const chosen = selectedClips(selection)
  const chosenIds = new Set(chosen.map(({ id }) => id))
  const idsOf = (targets: typeof videos) => targets.map(({ video }) => video.id)

  if (scope === 'video') return [...chosenIds]
  if (scope === 'storyboard') {
    const slots = new Set(chosen.flatMap(({ storyboardClipId }) => storyboardClipId ?? []))
    return idsOf(shown.filter(({ video }) => slots.has(video.storyboardClipId ?? '')))
  }
  if (scope === 'track') {
    // One clip speaks for its whole track, with all that waits there.
    if (selection.clips.length === 0) return idsOf(videos.filter(({ track }) => track.id === selection.trackId))
    const tracks = new Set(videos.filter(({ video }) => chosenIds.has(video.id)).map(({ track }) => track))
    return idsOf(shown.filter(({ track }) => tracks.has(track)))
  }
  return idsOf(shown)
}
