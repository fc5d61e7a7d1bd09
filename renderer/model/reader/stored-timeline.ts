import type { MixProject, TimelineEditDocument } from '../../../common/records/mix-project'
import { clearEditTrackClips } from '../document/clone'
import { compareClips, slotsOf } from '../document/lookup'

/** The picture that lists of projects show: that of the first slot's first video. */
function coverUrlOf(project: MixProject): string {
  const [firstSlot] = [...slotsOf(project)].sort(compareClips)
  const candidates = project.tracks
    .filter((track) => track.kind === 'video')
    .flatMap((track) => track.clips)
    .filter((clip) => clip.kind === 'video' && !!firstSlot && clip.storyboardClipId === firstSlot.id)
  return candidates.sort(compareClips)[0]?.thumbnailUrl?.trim() ?? ''
}

/** A timeline as it is saved with its task. */
export const storedTimeline = (project: MixProject): TimelineEditDocument => ({
  schema: 'quorix.timeline',
  version: 1,
  savedAt: new Date().toISOString(),
  coverUrl: coverUrlOf(project),
  project: clearEditTrackClips(project),
})
