import type { MixClip, MixClipKind, MixProject, MixTrack } from '../../../common/records/mix-project'
import { clipEnd, compareClips, findClip, storyboardTrackOf, trackById } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import { secondsToTicks, ticksToSeconds } from '../document/time'
import { createEmptyProject } from '../new-project/remix-project'
import { makeSlot } from '../slots/placement'

/** Times in seconds; `fields` hold ticks as in the document. */
export const testClip = (
  id: string,
  kind: MixClipKind,
  start: number,
  length: number,
  fields: Partial<MixClip> = {},
): MixClip =>
  makeClip(kind, secondsToTicks(start), secondsToTicks(length), { id, assetId: `asset-${id}`, name: id, ...fields })

/** The empty template with slots "s0", "s1" ... of the given seconds, and further tracks below the storyboard. */
export function testProject(slotSeconds: readonly number[], ...tracks: readonly MixTrack[]): MixProject {
  const project = createEmptyProject()
  const storyboard = storyboardTrackOf(project)
  for (const [index, seconds] of slotSeconds.entries()) {
    const last = storyboard?.clips.at(-1)
    const start = last ? clipEnd(last) : 0
    storyboard?.clips.push(makeSlot(`s${index}`, `分镜 ${index + 1}`, start, secondsToTicks(seconds)))
  }
  project.tracks.splice(project.tracks.findIndex((track) => track.kind === 'storyboard') + 1, 0, ...tracks)
  return project
}

export function clipOf(project: MixProject, id: string): MixClip {
  const place = findClip(project, id)
  if (!place) throw new Error(`No clip "${id}"`)
  return place.clip
}

/** What stands on a track, in time order: id, start and end in seconds. */
export const spansOf = (project: MixProject, trackId: string): [string, number, number][] =>
  [...(trackById(project, trackId)?.clips ?? [])]
    .sort(compareClips)
    .map((clip) => [clip.id, ticksToSeconds(clip.timelineStart), ticksToSeconds(clipEnd(clip))])
