import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { freeId } from '../document/ids'
import { isCompositeHeader, isFreeTextTrack } from '../document/track-rules'
import { heightFor, makeTrack, repairNamesAndIds, trackIdsOf } from './make-track'

export const MAX_TEXT_TRACKS_PER_GROUP = 7
export const MAX_TEXT_GROUPS = 12
const LEGACY_GROUP_ID = 'text-group-legacy'
const TRACK_NAME = '文本'

export interface TextGroup {
  id: string
  tracks: MixTrack[]
  /** Place of the first track in the project. */
  firstIndex: number
  hasClips: boolean
}

export const textGroupIdOf = (track: Pick<MixTrack, 'textGroupId'>): string => track.textGroupId || LEGACY_GROUP_ID

export function textGroupsOf(project: Pick<MixProject, 'tracks'>): TextGroup[] {
  const groups = new Map<string, TextGroup>()
  project.tracks.forEach((track, firstIndex) => {
    if (!isFreeTextTrack(track)) return
    const id = textGroupIdOf(track)
    const group = groups.get(id) ?? { id, tracks: [], firstIndex, hasClips: false }
    group.tracks.push(track)
    group.hasClips ||= track.clips.length > 0
    groups.set(id, group)
  })
  return [...groups.values()]
}

/** The new id joins `usedTrackIds`. */
export function newFreeTextTrack(project: MixProject, usedTrackIds: Set<string>, groupId?: string): MixTrack {
  const id = freeId('text-free', usedTrackIds)
  usedTrackIds.add(id)
  return { ...makeTrack(id, 'text', TRACK_NAME, heightFor(project, 'text')), ...(groupId && { textGroupId: groupId }) }
}

export function nextTextGroupId(usedGroupIds: ReadonlySet<string>): string {
  let count = 1
  while (usedGroupIds.has(`text-group-${count}`)) count++
  return `text-group-${count}`
}

/** Free text tracks without a group join one new group together. */
function withGroupIds(tracks: readonly MixTrack[]): MixTrack[] {
  const ungrouped = (track: MixTrack) => isFreeTextTrack(track) && !track.textGroupId
  if (!tracks.some(ungrouped)) return [...tracks]
  const used = tracks.flatMap((track) => (isFreeTextTrack(track) && track.textGroupId ? [track.textGroupId] : []))
  const textGroupId = nextTextGroupId(new Set(used))
  return tracks.map((track) => (ungrouped(track) ? { ...track, textGroupId } : track))
}

/** The tracks of a group that hold clips and one empty one below them, as long as the group may grow. */
function shapeGroup(project: MixProject, group: TextGroup, usedTrackIds: Set<string>): MixTrack[] {
  if (!group.hasClips) return group.tracks.slice(-1)
  const used = group.tracks.filter((track) => track.clips.length > 0)
  if (used.length >= MAX_TEXT_TRACKS_PER_GROUP) return used
  const spare = group.tracks.findLast((track) => track.clips.length === 0)
  return [...used, spare ?? newFreeTextTrack(project, usedTrackIds, group.id)]
}

/** One empty group to write into, then those with clips. */
function shapeGroups(project: MixProject, groups: readonly TextGroup[], usedTrackIds: Set<string>): MixTrack[] {
  const filled = groups.filter((group) => group.hasClips).flatMap((group) => shapeGroup(project, group, usedTrackIds))
  const empty = groups.find((group) => !group.hasClips)
  if (empty) return [...shapeGroup(project, empty, usedTrackIds), ...filled]
  if (groups.length >= MAX_TEXT_GROUPS) return filled
  const id = nextTextGroupId(new Set(groups.map((group) => group.id)))
  return [newFreeTextTrack(project, usedTrackIds, id), ...filled]
}

/** Keeps every text group in shape and the groups together above music and composite group. */
export function regroupTextTracks(project: MixProject): MixProject {
  const grouped = withGroupIds(project.tracks)
  const groups = textGroupsOf({ tracks: grouped })
  if (groups.length === 0) return project
  const texts = shapeGroups(project, groups, trackIdsOf(project))
  const tracks = grouped.filter((track) => !isFreeTextTrack(track))
  const below = tracks.findIndex((track) => track.kind === 'bgm' || isCompositeHeader(track))
  tracks.splice(below < 0 ? tracks.length : below, 0, ...texts)
  const unchanged =
    tracks.length === project.tracks.length && tracks.every((track, index) => track === project.tracks[index])
  return unchanged ? project : { ...project, tracks }
}

/** Changes the working copy: there is a free text track, each has a name and an id of its own, and the groups are in shape. */
export function ensureTextTracks(project: MixProject): void {
  if (!project.tracks.some(isFreeTextTrack)) {
    project.tracks.push(newFreeTextTrack(project, trackIdsOf(project), nextTextGroupId(new Set())))
  }
  repairNamesAndIds(project, isFreeTextTrack, TRACK_NAME, 'text-free')
  project.tracks = regroupTextTracks(project).tracks
}
