// What a drag looks like at each of its steps, and what its release leaves. Every step runs the real command on the
// document of the press: what was seen is what happens.
import { clamp } from '../../../common/numbers'
import type { MixClip, MixTrack } from '../../../common/records/mix-project'
import type { ClipTiming } from '../../model/commands/move'
import { moveClip } from '../../model/commands/move-clip'
import { joinsSlotAt, moveClips, tracksBeside, tracksLike } from '../../model/commands/move-clips'
import {
  type ClipPlace,
  clipEnd,
  clipPlaces,
  editTrackOf,
  findClip,
  speedOf,
  trackById,
} from '../../model/document/lookup'
import { MIN_CLIP_TICKS, snapTicksToFrame } from '../../model/document/time'
import { isCompositeLane, isOrdinaryVideoTrack } from '../../model/document/track-rules'
import { moveStoryboardSlot } from '../../model/slots/relay'
import { showOnEditTrack } from '../editing/show-on-edit-track'
import type { Place, Press } from './gesture'
import { clipsInBand, type Hit, rowAt, shownEnd } from './layout'
import type { Live } from './live'
import { dropRefusal } from './refusal'
import { type Snap, snap, snapTicks } from './snap'

export function liveOf(press: Press, at: Place, pixelsPerSecond: number, before?: Live): Live {
  const still: Live = { shown: press.project, result: press.project, ghosts: [], selection: press.ids }
  const snapEdges = (edges: readonly number[]) => {
    const row = press.rows.findIndex(({ track }) => track === rowAt(press.rows, at.top, press.hit?.track)?.track)
    const beside = press.rows.slice(Math.max(0, row - 1), row + 2)
    const ticks = snapTicks(press.project, new Set(press.ids), press.playhead, beside, press.slotEnds)
    return snap(edges, ticks, pixelsPerSecond, before?.snap)
  }
  if (!press.hit) return { ...still, ...bandOf(press, at) }
  if (press.hit.grip !== 'move') return { ...still, ...trimOf(press, press.hit, at, snapEdges) }
  return { ...still, ...moveOf(press, press.hit, at, snapEdges) }
}

function bandOf({ at: from, rows, slotEnds, ids }: Press, to: Place): Partial<Live> {
  const band = {
    start: Math.min(from.tick, to.tick),
    end: Math.max(from.tick, to.tick),
    rows: { top: Math.min(from.top, to.top), height: Math.abs(from.top - to.top) },
  }
  return { band, selection: [...new Set([...ids, ...clipsInBand(rows, slotEnds, band)])] }
}

type SnapEdges = (edges: readonly number[]) => Snap | undefined

function moveOf(press: Press, hit: Hit, at: Place, snapEdges: SnapEdges): Partial<Live> {
  const { project, rows, ids, at: from, slotEnds } = press
  const { clip, track } = hit
  const places = [...clipPlaces(project, ids).values()]
  const first = Math.min(...places.map((place) => place.clip.timelineStart))
  const last = Math.max(...places.map((place) => shownEnd(place.track, place.clip, slotEnds)))
  // The group stops at 0.
  const free = Math.max(at.tick - from.tick, -first)
  // Slots and their candidates get their place from the order, so no edge of theirs means anything.
  const isPacked = isOrdinaryVideoTrack(track) || track.kind === 'storyboard'
  const edges = [clip.timelineStart, shownEnd(track, clip, slotEnds), first, last].map((edge) => edge + free)
  const snapped = isPacked ? undefined : snapEdges(edges)
  const start = snapped
    ? clip.timelineStart + free + snapped.shift
    : snapTicksToFrame(clip.timelineStart + free, project.frameRate)
  const target = rowAt(rows, at.top, track)?.track ?? track
  const drop = places.length > 1 ? dropGroup(press, hit, places, target, start) : dropOne(press, hit, target, start, at)
  return { snap: snapped, targetId: target.id, ...drop }
}

/** Several clips go together or not at all. */
function dropGroup(
  { project, ids }: Press,
  { clip, track }: Hit,
  places: readonly ClipPlace[],
  target: MixTrack,
  start: number,
): Partial<Live> {
  const ticks = start - clip.timelineStart
  const alike = tracksLike(project, track)
  const lanes = alike.includes(target) ? alike.indexOf(target) - alike.indexOf(track) : undefined
  const result = lanes === undefined ? project : moveClips(project, ids, ticks, lanes)
  const beside = tracksBeside(project, lanes ?? 0)
  const ghosts = places.map((place) => ({
    clip: place.clip,
    track: beside.get(place.track) ?? place.track,
    start: place.clip.timelineStart + ticks,
  }))
  const isLocked = places.some((place) => place.track.locked) || target.locked
  const reason = isLocked ? 'timeline.refusal.locked' : 'timeline.toast.groupDropInvalid'
  return {
    result,
    ghosts,
    time: { tick: start, change: ticks },
    reason: result === project ? reason : undefined,
  }
}

function dropOne({ project }: Press, { clip, track }: Hit, target: MixTrack, start: number, at: Place): Partial<Live> {
  const ghosts = [{ clip, track: target, start }]
  if (target.kind === 'edit' && track.kind !== 'edit') {
    const result = showOnEditTrack(project, { clip, track })
    const copy = editTrackOf(result)?.clips.find((other) => other.editSourceClipId === clip.id)
    const isRefused = result === project
    const landing = !isRefused && copy ? { clip: copy, trackId: target.id } : undefined
    return {
      result,
      ghosts,
      landing,
      reason: isRefused ? dropRefusal(project, { clip, track }, target, at.tick) : undefined,
    }
  }
  const isCandidate = isOrdinaryVideoTrack(track)
  const patch = { timelineStart: isCandidate ? Math.max(0, at.tick) : start }
  const moved = moveClip(project, clip.id, track.id, target.id, patch, Math.max(0, at.tick))
  const landed = findClip(moved, clip.id)
  // The composite group leaves a clip where it is instead of refusing it.
  const isStill = target === track && start === clip.timelineStart
  const isIgnored = [track, target].some(isCompositeLane) && moved.tracks === project.tracks && !isStill
  const isRefused = moved === project || isIgnored || (isCandidate && !joinsSlotAt(project, landed?.clip, at.tick))
  const isSlot = track.kind === 'storyboard'
  // Dropped where it was: the tidying after each move would leave an undo step in which nothing is seen to change.
  const isBack = !isSlot && !isCandidate && target === track && landed?.clip.timelineStart === clip.timelineStart
  const landing = landed && { clip: landed.clip, trackId: target.id }
  const change = (isRefused ? start : (landed?.clip.timelineStart ?? start)) - clip.timelineStart
  return {
    result: isRefused || isBack ? project : moved,
    ghosts,
    shown: isSlot && !isRefused ? moveStoryboardSlot(project, track.id, clip.id, start) : project,
    landing: isRefused || isSlot ? undefined : landing,
    time: { tick: clip.timelineStart + change, change },
    reason: isRefused ? dropRefusal(project, { clip, track }, target, at.tick) : undefined,
  }
}

function trimOf(
  { project, at: from }: Press,
  { clip, track, grip }: Hit,
  at: Place,
  snapEdges: SnapEdges,
): Partial<Live> {
  const isEnd = grip === 'end'
  const edge = isEnd ? clipEnd(clip) : clip.timelineStart
  const free = edge + at.tick - from.tick
  const snapped = snapEdges([free])
  const wanted = snapped ? snapped.tick : snapTicksToFrame(free, project.frameRate)
  const [least, most] = trimRange(track, clip, isEnd)
  const tick = clamp(wanted, least, most)
  const change = tick - edge
  const timelineDuration = clip.timelineDuration + (isEnd ? change : -change)
  const sourceDuration = Math.round(timelineDuration * speedOf(clip))
  const sourceStart = Math.max(0, clip.sourceStart + Math.round(change * speedOf(clip)))
  const isCopy = track.kind === 'edit' && clip.kind === 'video'
  const patch: ClipTiming = {
    timelineDuration,
    sourceDuration,
    ...(!isEnd && { sourceStart }),
    ...(!isEnd && !isCopy && { timelineStart: tick }),
  }
  const result = moveClip(project, clip.id, track.id, track.id, patch)
  const [start, end] = isEnd ? [tick, Math.min(most, clipEnd(clip))] : [Math.max(least, clip.timelineStart), tick]
  // What a slot takes along stays until the drop: its edge is set by the clips below, which must not run away from it.
  const trimmed = trackById(result, track.id) ?? track
  const tracks = project.tracks.map((other) => (other === track ? trimmed : other))
  return {
    result,
    shown: track.kind === 'storyboard' ? { ...project, tracks } : result,
    snap: tick === wanted ? snapped : undefined,
    rest:
      end > start && track.kind !== 'storyboard' && track.kind !== 'edit'
        ? { clip, trackId: track.id, start, end }
        : undefined,
    time: { tick, length: timelineDuration, change: timelineDuration - clip.timelineDuration },
    reason: result === project ? 'timeline.toast.overlapKept' : undefined,
  }
}

/** A trimmed edge stops at the neighbour, at the source's end and before the clip is too short to be taken hold of. */
function trimRange(track: MixTrack, clip: MixClip, isEnd: boolean): readonly [number, number] {
  const [start, end] = [clip.timelineStart, clipEnd(clip)]
  const shortest = Math.min(MIN_CLIP_TICKS, clip.timelineDuration)
  const isMedia = clip.kind === 'video' || clip.kind === 'voice' || clip.kind === 'audio'
  const others =
    track.kind === 'edit' || track.kind === 'storyboard' ? [] : track.clips.filter((other) => other !== clip)
  if (isEnd) {
    const source = isMedia ? start + (clip.sourceTotalDuration - clip.sourceStart) / speedOf(clip) : Infinity
    const next = others.map((other) => other.timelineStart).filter((tick) => tick >= end)
    return [start + shortest, Math.max(end, Math.floor(Math.min(source, ...next)))]
  }
  const source = isMedia ? start - clip.sourceStart / speedOf(clip) : 0
  const previous = others.map(clipEnd).filter((tick) => tick <= start)
  return [Math.min(start, Math.ceil(Math.max(0, source, ...previous))), end - shortest]
}
