// What holds for every document at rest, as a check for tests. Where a command may bend a rule on purpose, the check lets
// it pass and says so.
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { groupBy } from '../document/group-by'
import { clipEnd, clipPlaces, compareClips, slotsOf } from '../document/lookup'
import { slotLengthLabel } from '../document/time'
import {
  isCompositeHeader,
  isCompositeLane,
  isFreeTextTrack,
  isOrdinaryVideoTrack,
  isStickerTrack,
  isSubtitleLane,
  isVoiceLane,
} from '../document/track-rules'
import { MAX_STICKER_TRACKS } from '../tracks/sticker-tracks'
import { MAX_TEXT_GROUPS, MAX_TEXT_TRACKS_PER_GROUP, textGroupsOf } from '../tracks/text-groups'

export interface Violation {
  /** 1 ids, 2 slots, 3 candidates, 4 overlaps, 5 drop targets, 6 edit copies, 7 duration, 8 order, 9 limits, 10 lengths. */
  invariant: number
  text: string
}
type Report = (text: string) => void

const duplicates = (ids: readonly string[]): string[] => [
  ...new Set(ids.filter((id, index) => ids.indexOf(id) !== index)),
]

function checkIds(project: MixProject, report: Report): void {
  for (const id of duplicates(project.tracks.map((track) => track.id))) report(`two tracks "${id}"`)
  const clips = groupBy(
    project.tracks.flatMap((track) => track.clips),
    (clip) => clip.id,
  )
  for (const [id, sharing] of clips) if (!id || sharing.length > 1) report(`${sharing.length} clips "${id}"`)
}

function checkSlots(project: MixProject, report: Report): void {
  let end = 0
  for (const slot of slotsOf(project)) {
    if (slot.kind !== 'edit') report(`${slot.kind} clip "${slot.id}" on the storyboard`)
    if (slot.timelineStart !== end) report(`slot "${slot.id}" starts at ${slot.timelineStart}, not at ${end}`)
    if (slot.secondaryLabel !== slotLengthLabel(slot.timelineDuration)) report(`slot "${slot.id}" has a wrong label`)
    end = clipEnd(slot)
  }
}

/**
 * Candidates of fixed length may reach past their slot and over others, and so may pasted and slowed ones: readers cut at
 * the slot. Without slots, video clips belong to none.
 */
function checkCandidates(project: MixProject, report: Report): void {
  const slots = new Map(slotsOf(project).map((slot) => [slot.id, slot]))
  if (slots.size === 0) return
  for (const clip of project.tracks.filter(isOrdinaryVideoTrack).flatMap((track) => track.clips)) {
    const slot = slots.get(clip.storyboardClipId ?? '')
    if (!slot) report(`candidate "${clip.id}" has no slot`)
    else if (clip.timelineStart < slot.timelineStart) report(`candidate "${clip.id}" starts before its slot`)
  }
  for (const track of project.tracks.filter(isOrdinaryVideoTrack)) {
    const shown = track.clips.filter((clip) => !clip.storyboardHidden).sort(compareClips)
    for (const [slotId, candidates] of groupBy(shown, (clip) => clip.storyboardClipId)) {
      const ranks = candidates.map((clip) => clip.storyboardOrder ?? -1)
      if (ranks.some((rank, index) => rank <= (ranks[index - 1] ?? -1)))
        report(`candidates of "${slotId}" on "${track.id}" are ranked ${ranks}`)
    }
  }
}

function overlapping(clips: readonly MixClip[]): MixClip[] {
  let end = Number.NEGATIVE_INFINITY
  return [...clips].sort(compareClips).filter((clip) => {
    const overlaps = clip.timelineStart < end
    end = Math.max(end, clipEnd(clip))
    return overlaps
  })
}

/** Slower music may run over later music, and free texts may be moved over each other. */
function checkOverlaps(project: MixProject, report: Report): void {
  for (const track of project.tracks) {
    const isLane = isVoiceLane(track) || isStickerTrack(track) || isCompositeLane(track)
    const groups = isSubtitleLane(track)
      ? [...groupBy(track.clips, (clip) => clip.storyboardClipId || clip).values()]
      : [isLane ? track.clips : []]
    for (const clip of groups.flatMap(overlapping)) report(`"${clip.id}" overlaps another clip of "${track.id}"`)
  }
}

function checkDropTargets(project: MixProject, report: Report): void {
  for (const track of project.tracks) {
    if (track.acceptsDrop && track.clips.length > 0) report(`drop target "${track.id}" holds clips`)
  }
}

function checkEditCopies(project: MixProject, report: Report): void {
  const copies = project.tracks.filter((track) => track.kind === 'edit').flatMap((track) => track.clips)
  const places = clipPlaces(
    project,
    copies.map((copy) => copy.editSourceClipId),
  )
  for (const copy of copies) {
    const source = places.get(copy.editSourceClipId ?? '')
    if (!source) report(`edit track clip "${copy.id}" is a copy of nothing`)
    else if (copy.editSourceTrackId !== source.track.id || copy.editSourceTimelineStart !== source.clip.timelineStart)
      report(`edit track clip "${copy.id}" has lost sight of its source`)
  }
}

function checkDuration(project: MixProject, report: Report): void {
  const last = slotsOf(project).at(-1)
  if (last && project.duration < clipEnd(last)) report(`duration ${project.duration} ends before the last slot`)
}

const isContiguous = (tracks: readonly MixTrack[], belongs: (track: MixTrack) => boolean): boolean => {
  const first = tracks.findIndex(belongs)
  return tracks.slice(first, tracks.findLastIndex(belongs) + 1).every(belongs)
}

/** The default voice group stands between composite group and music until the document is opened again. */
function checkOrder({ tracks }: MixProject, report: Report): void {
  const videos = tracks.filter(isOrdinaryVideoTrack)
  if (videos.some((track, index) => track.acceptsDrop && index > 0)) report('the video drop target is not on top')
  const named = videos.filter((track) => track.preserveName)
  if (videos.slice(videos.length - named.length).some((track) => !track.preserveName)) {
    report('a numbered video track stands below one that keeps its name')
  }
  if (!isContiguous(tracks, isOrdinaryVideoTrack)) report('the video tracks are torn apart')
  const lastSticker = tracks.findLastIndex(isStickerTrack)
  if (lastSticker >= 0 && (!isContiguous(tracks, isStickerTrack) || tracks[lastSticker + 1]?.kind !== 'storyboard')) {
    report('the sticker tracks do not stand directly above the storyboard')
  }
  tracks.forEach((track, index) => {
    const subtitles = tracks.findIndex((other) => isSubtitleLane(other) && other.voiceGroupId === track.voiceGroupId)
    if (isVoiceLane(track) && subtitles >= 0 && subtitles !== index - 1)
      report(`"${track.id}" is away from its subtitles`)
  })
  if (!isContiguous(tracks, isFreeTextTrack)) report('the free text tracks are torn apart')
  const header = tracks.findIndex(isCompositeHeader)
  const roles = tracks.slice(header, header + 4).map((track) => track.compositeRole)
  if (header >= 0 && roles.join() !== 'header,video,text,sticker') report('the composite group is out of order')
  const music = tracks.filter((track) => track.kind === 'bgm')
  if (music.some((track, index) => track.acceptsDrop && index < music.length - 1)) {
    report('the music drop target is not the last music track')
  }
}

function checkLimits(project: MixProject, report: Report): void {
  const { tracks } = project
  const expectOne = (what: string, belongs: (track: MixTrack) => boolean) => {
    const count = tracks.filter(belongs).length
    if (count !== 1) report(`${count} ${what}`)
  }
  expectOne('storyboard tracks', (track) => track.kind === 'storyboard')
  expectOne('edit tracks', (track) => track.kind === 'edit')
  expectOne('composite groups', isCompositeHeader)
  expectOne('video drop targets', (track) => isOrdinaryVideoTrack(track) && track.acceptsDrop)
  expectOne('music drop targets', (track) => track.kind === 'bgm' && track.acceptsDrop)
  const groups = textGroupsOf(project)
  if (groups.length > MAX_TEXT_GROUPS) report(`${groups.length} text groups`)
  for (const group of groups) {
    if (group.tracks.length > MAX_TEXT_TRACKS_PER_GROUP) report(`${group.tracks.length} tracks in "${group.id}"`)
  }
  const stickers = tracks.filter(isStickerTrack).length
  if (stickers > MAX_STICKER_TRACKS) report(`${stickers} sticker tracks`)
}

const TICK_FIELDS = [
  'timelineStart',
  'timelineDuration',
  'sourceStart',
  'sourceDuration',
  'sourceTotalDuration',
  'placementMaxDuration',
] as const

function checkLengths(project: MixProject, report: Report): void {
  for (const track of project.tracks) {
    for (const clip of track.clips) {
      const isHidden = isOrdinaryVideoTrack(track) && clip.storyboardHidden
      if (clip.timelineDuration < 1 && !isHidden) report(`"${clip.id}" on "${track.id}" has no length`)
      if (clip.timelineDuration > 0 && isHidden)
        report(`"${clip.id}" on "${track.id}" is hidden in spite of its length`)
      for (const field of TICK_FIELDS) {
        if (!Number.isInteger(clip[field]) || clip[field] < 0) report(`"${clip.id}": ${field} is ${clip[field]}`)
      }
    }
  }
}

const CHECKS = [
  checkIds,
  checkSlots,
  checkCandidates,
  checkOverlaps,
  checkDropTargets,
  checkEditCopies,
  checkDuration,
  checkOrder,
  checkLimits,
  checkLengths,
]

export function findViolations(project: MixProject): Violation[] {
  return CHECKS.flatMap((check, index) => {
    const found: Violation[] = []
    check(project, (text) => found.push({ invariant: index + 1, text }))
    return found
  })
}
