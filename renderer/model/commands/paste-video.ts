// Pasting videos into storyboard slots, one or several at a time.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { coverClips, edit, tickOf } from '../document/edit'
import { idStamp } from '../document/ids'
import {
  clipEnd,
  clipPlaces,
  compareClips,
  editTrackOf,
  findClip,
  speedOf,
  storyboardSlotAt,
  storyboardTrackOf,
} from '../document/lookup'
import { isOrdinaryVideoTrack } from '../document/track-rules'
import { fillEditTrack } from '../edit-track/fill'
import { normalizeTrackLayout, promoteVideoDropTarget } from '../tracks/track-layout'
import { addCandidate, ensureVideoCompanions, isShownOnEditTrack } from './drop-video'
import { appendSlot } from './insert'
import { clipOfMaterial } from './material-clip'
import { type CopiedClip, fieldsOf, materialOfClip, type PasteTarget } from './paste'

export interface VideoPasteTarget extends PasteTarget {
  /** Base of the ids of slots that the paste adds. */
  storyboardId: string
}

interface PasteOptions {
  /** The clip takes the room of its slot; else it keeps its copied length. */
  fitToStoryboard?: boolean
}

function trackForPaste(draft: MixProject, trackId: string | undefined): MixTrack | undefined {
  const videos = draft.tracks.filter((track) => isOrdinaryVideoTrack(track) && !track.locked)
  return videos.find((track) => track.id === trackId) ?? videos.find((track) => track.acceptsDrop) ?? videos[0]
}

/** How long the pasted clip plays, and how much of its source. */
function pastedLength(clip: MixClip, room: number, fitToStoryboard: boolean) {
  const speed = speedOf(clip)
  const sourceEnd = clip.sourceTotalDuration || clip.sourceStart + clip.sourceDuration
  const available = Math.max(0, sourceEnd - clip.sourceStart) || Number.POSITIVE_INFINITY
  const copied = (fitToStoryboard && clip.trimmedDuration) || clip.timelineDuration
  const takesRoom = fitToStoryboard && !clip.trimmedDuration && Math.abs(speed - 1) <= 0.001
  const longest = clip.placementMaxDuration || (Number.isFinite(available) ? Math.floor(available / speed) : copied)
  const wanted = takesRoom ? longest : copied
  const length = Math.max(1, Math.min(wanted, room || wanted))
  const sourceDuration = Math.max(1, Math.min(Math.round(length * speed), available))
  return {
    sourceDuration,
    timelineDuration: Math.max(1, Math.min(length, Math.round(sourceDuration / speed))),
    // Else it would take the room of those behind it as soon as its slot is packed again.
    ...(!takesRoom && { trimmedDuration: copied }),
  }
}

const TIMES = [
  'timelineStart',
  'timelineDuration',
  'sourceStart',
  'sourceDuration',
  'sourceTotalDuration',
  'placementMaxDuration',
] as const
const TAKEN_OVER = ['name', 'sourceStart', 'speed', 'volume', 'audioMuted', 'videoAdjust', 'trimmedDuration'] as const

/** Adds the copied clip to a slot; nothing, with the draft as it was, when the slot is full on that track. */
function pasteIntoSlot(
  draft: MixProject,
  { clip }: CopiedClip,
  track: MixTrack,
  slot: StoryboardSlot,
  clipId: string,
  fitToStoryboard: boolean,
): MixClip | undefined {
  const item = materialOfClip(clip, 'materials', clip.sourceTotalDuration || clip.timelineDuration)
  const pasted = clipOfMaterial(item, { id: clipId, importOrder: clip.importOrder ?? 0 }, slot.timelineStart)
  if (!addCandidate(track, slot, pasted)) return undefined
  const room = Math.max(0, clipEnd(slot) - pasted.timelineStart)
  Object.assign(pasted, fieldsOf(clip, TAKEN_OVER), pastedLength(clip, room, fitToStoryboard))
  pasted.sourceTotalDuration = clip.sourceTotalDuration || pasted.sourceTotalDuration
  pasted.placementMaxDuration = clip.placementMaxDuration || pasted.sourceTotalDuration
  promoteVideoDropTarget(draft, track)
  coverClips(draft, [pasted])
  return pasted
}

/** What a paste leaves in order: the tracks, and the edit track when it shows one of the slots. */
function settlePaste(draft: MixProject, pasted: readonly MixClip[]): void {
  ensureVideoCompanions(draft)
  normalizeTrackLayout(draft)
  for (const clip of pasted) {
    const track = findClip(draft, clip.id)?.track
    const slotId = clip.storyboardClipId ?? ''
    if (!track || !isShownOnEditTrack(draft, track, slotId)) continue
    if (fillEditTrack(draft, track.id, slotId, 'video', `${clip.id}-edit-${idStamp()}`)) showPackedClips(draft)
    return
  }
}

/** Copies stand as their sources do in the slot; what is hidden there is left out. */
function showPackedClips(draft: MixProject): void {
  const editTrack = editTrackOf(draft)
  if (!editTrack) return
  const places = clipPlaces(
    draft,
    editTrack.clips.map((copy) => copy.editSourceClipId),
  )
  editTrack.clips = editTrack.clips
    .flatMap((copy) => {
      const source = places.get(copy.editSourceClipId ?? '')?.clip
      return source && source.timelineDuration > 0 ? { ...copy, ...fieldsOf(source, TIMES) } : []
    })
    .sort(compareClips)
}

const isVideo = ({ clip }: CopiedClip): boolean => clip.kind === 'video' && clip.timelineDuration > 0

const canPaste = (draft: MixProject, clipId: string): boolean =>
  storyboardTrackOf(draft)?.locked === false && !!clipId && !findClip(draft, clipId)

/** Pastes one video into the slot at the time, or into a new one behind the last. */
export const placeCopiedVideoClip = (
  project: MixProject,
  copied: CopiedClip,
  target: VideoPasteTarget,
  { fitToStoryboard = true }: PasteOptions = {},
): MixProject =>
  edit(project, (draft) => {
    const track = trackForPaste(draft, target.trackId)
    if (!isVideo(copied) || !track || !canPaste(draft, target.clipId)) return false
    const slot =
      storyboardSlotAt(draft, tickOf(target.ticks)) ??
      appendSlot(draft, target.storyboardId, copied.clip.timelineDuration)
    const pasted = slot && pasteIntoSlot(draft, copied, track, slot, target.clipId, fitToStoryboard)
    if (pasted) settlePaste(draft, [pasted])
    return !!pasted
  })

interface PasteItem {
  copied: CopiedClip
  clipId: string
  /** Chosen track; without one, the item gets a track of its own. */
  track?: MixTrack
}

/** Copies from several tracks keep their distance from the topmost one, starting at the chosen track. */
function itemsForPaste(
  draft: MixProject,
  copies: readonly CopiedClip[],
  target: VideoPasteTarget,
  isFromOneTrack: boolean,
): PasteItem[] {
  const rows = draft.tracks.filter(isOrdinaryVideoTrack)
  const rowOf = (trackId: string | undefined) => rows.findIndex((track) => track.id === trackId)
  const copiedRows = copies.map(({ trackId }) => rowOf(trackId)).filter((row) => row >= 0)
  const topRow = copiedRows.length > 0 ? Math.min(...copiedRows) : 0
  const baseRow = rowOf(target.trackId) >= 0 ? rowOf(target.trackId) : topRow
  const trackFor = ({ trackId }: CopiedClip) => {
    if (isFromOneTrack) return rows[rowOf(target.trackId)]
    return rows[baseRow + Math.max(0, rowOf(trackId) - topRow)] ?? rows[rowOf(trackId)]
  }
  return copies
    .map((copied, index) => ({ copied, clipId: `${target.clipId}-${index}`, track: trackFor(copied) }))
    .sort((a, b) => a.copied.clip.timelineStart - b.copied.clip.timelineStart)
}

const MAX_PROBES = 64

/**
 * Pastes several videos, one behind the other on each track, each into the next slot with room. When the slots run out,
 * one that holds all the rest is added.
 */
export function pasteVideoClips(
  project: MixProject,
  copies: readonly CopiedClip[],
  target: VideoPasteTarget,
): MixProject {
  const [first] = copies
  if (!first || copies.length === 1) return first ? placeCopiedVideoClip(project, first, target) : project
  const isFromOneTrack = copies.every(({ trackId }) => trackId === first.trackId)
  return edit(project, (draft) => {
    const items = itemsForPaste(draft, copies, target, isFromOneTrack).filter(
      ({ copied, clipId }) => isVideo(copied) && canPaste(draft, clipId),
    )
    const lengthOf = (some: readonly PasteItem[]) =>
      some.reduce((sum, { copied }) => sum + copied.clip.timelineDuration, 0)
    const perTrack = items.map((item) => lengthOf(items.filter((other) => other.track === item.track)))
    const ends = new Map<MixTrack | undefined, number>()
    const pasted: MixClip[] = []
    items.forEach((item, index) => {
      const tailLength = isFromOneTrack ? lengthOf(items.slice(index)) : Math.max(...perTrack)
      const start = ends.get(item.track) ?? tickOf(target.ticks)
      const tail = { id: `${target.storyboardId}-tail-${index}`, length: tailLength }
      const clip = pasteBatchItem(draft, item, start, tail, !isFromOneTrack)
      if (!clip) return
      ends.set(item.track, clipEnd(clip))
      pasted.push(clip)
    })
    if (pasted.length > 0) settlePaste(draft, pasted)
    return pasted.length > 0
  })
}

/** `tail` is the slot to add when the others don't suffice. */
function pasteBatchItem(
  draft: MixProject,
  { copied, clipId, track: chosen }: PasteItem,
  start: number,
  tail: { id: string; length: number },
  fitToStoryboard: boolean,
): MixClip | undefined {
  const track = chosen && !chosen.locked ? chosen : trackForPaste(draft, undefined)
  if (!track) return undefined
  let position = start
  for (let probe = 0; probe < MAX_PROBES; probe++) {
    const found = storyboardSlotAt(draft, position)
    const slot = found ?? appendSlot(draft, tail.id, tail.length)
    const pasted = slot && pasteIntoSlot(draft, copied, track, slot, clipId, fitToStoryboard)
    if (pasted || !found) return pasted
    position = clipEnd(found)
  }
  return undefined
}
