import type { MixProject } from '../../../common/records/mix-project'
import { addFreeText } from '../../model/commands/insert'
import type { CopiedClip, PasteTarget } from '../../model/commands/paste'
import { edit } from '../../model/document/edit'
import { clipPlaces } from '../../model/document/lookup'
import { isFreeTextTrack } from '../../model/document/track-rules'

/** A free text goes where a new one would go, with what room there is up to its own length. */
export function pasteFreeText(project: MixProject, { clip, trackId }: CopiedClip, target: PasteTarget): MixProject {
  const wished = [target.trackId, trackId].map((id) =>
    project.tracks.find((track) => track.id === id && isFreeTextTrack(track)),
  )
  const track = wished.find((candidate) => candidate) ?? project.tracks.find(isFreeTextTrack)
  const added = track ? addFreeText(project, track.id, target.ticks) : project
  if (added === project) return project
  const known = clipPlaces(project)
  return edit(added, (draft) => {
    for (const other of draft.tracks) {
      const text = other.clips.find((candidate) => !known.has(candidate.id))
      if (!text) continue
      const later = other.clips
        .map((candidate) => candidate.timelineStart)
        .filter((start) => start > text.timelineStart)
      const length = Math.min(clip.timelineDuration, Math.min(...later) - text.timelineStart)
      Object.assign(text, { ...clip, id: target.clipId, timelineStart: text.timelineStart, timelineDuration: length })
      for (const field of ['sourceDuration', 'sourceTotalDuration', 'placementMaxDuration'] as const)
        text[field] = length
      draft.duration = Math.max(draft.duration, text.timelineStart + length)
      return true
    }
    return false
  })
}
