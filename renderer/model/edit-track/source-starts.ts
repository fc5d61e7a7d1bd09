import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { clipPlaces, editTrackOf } from '../document/lookup'
import { syncEditMirrors } from './write-back'

/** Copies on the edit track with the clips they stand for. */
function copiesWithSources(project: MixProject): { copy: MixClip; source: MixClip }[] {
  const copies = editTrackOf(project)?.clips ?? []
  if (copies.length === 0) return []
  const places = clipPlaces(
    project,
    copies.map((copy) => copy.editSourceClipId),
  )
  return copies.flatMap((copy) => {
    const source = places.get(copy.editSourceClipId ?? '')?.clip
    return source ? [{ copy, source }] : []
  })
}

/** Copies note where their sources stand; one that differs later is known to be out of date. */
export function noteSourceStarts(project: MixProject): void {
  for (const { copy, source } of copiesWithSources(project)) copy.editSourceTimelineStart = source.timelineStart
}

/** Copies of voice and subtitles stand where their sources do, also after the slots changed. */
export function followSources(project: MixProject): void {
  for (const { copy, source } of copiesWithSources(project)) {
    if (copy.kind === 'video') copy.editSourceTimelineStart = source.timelineStart
    else syncEditMirrors(project, source)
  }
}
