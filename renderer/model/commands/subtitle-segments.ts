// The subtitle panel's edits. A slot's subtitles on one lane are the segments of what is spoken there.
import { clamp } from '../../../common/numbers'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { edit, findUnlockedClip } from '../document/edit'
import { type ClipPlace, clipEnd, clipPlaces, compareClips, editTrackOf } from '../document/lookup'
import { sameValue } from '../document/share-unchanged'
import { isSubtitleLane, isVoiceLane } from '../document/track-rules'
import { copyOf } from '../edit-track/fill'
import { editCopiesOf } from '../edit-track/follow-clip'
import { syncEditMirrors } from '../edit-track/write-back'
import { slotCandidates } from '../slots/packing'
import { type MarkedText, markedTextOf, retyped, setMarkedText, trimmedText } from '../text/marked-text'
import { fixSubtitleOverlaps } from '../tracks/repairs'
import { fitSubtitlesToVoice, setOwnLength, shareLength } from '../tracks/subtitle-fit'
import { applyTextStyleToClips } from '../tracks/text-style'
import { addClip } from './drop'
import { renameClipText } from './subtitles'

function findSegment(project: MixProject, clipId: string): ClipPlace | undefined {
  const place = findUnlockedClip(project, clipId)
  return place?.clip.kind === 'text' && isSubtitleLane(place.track) ? place : undefined
}

export const setSubtitleSegmentText = (project: MixProject, clipId: string, text: string): MixProject =>
  findSegment(project, clipId) ? renameClipText(project, clipId, text) : project

/** Highlights the graphemes with these indexes and no others. */
export function setSubtitleSegmentKeywords(
  project: MixProject,
  clipId: string,
  indexes: readonly number[],
): MixProject {
  const segment = findSegment(project, clipId)?.clip
  const wanted = indexes.filter((index) => Number.isInteger(index) && index >= 0)
  const keywords = [...new Set(wanted)].sort((a, b) => a - b)
  if (!segment || sameValue(segment.textStyle?.keywords ?? [], keywords)) return project
  return applyTextStyleToClips(project, [clipId], { keywords })
}

/** Writes a text with its marks into a segment and its copies. */
function write(draft: MixProject, segment: MixClip, text: MarkedText): void {
  for (const clip of [segment, ...editCopiesOf(draft, segment.id)]) setMarkedText(clip, text)
}

function freeSplitId(draft: MixProject, { clip, track }: ClipPlace): string {
  const taken = clipPlaces(draft)
  let number = Math.max(1, track.clips.length)
  while (taken.has(`${clip.id}--split-${number}`)) number++
  return `${clip.id}--split-${number}`
}

/**
 * Cuts a segment after that many graphemes of the given text, else of its own. The parts share its time by their lengths.
 * Refused when one of them would be blank.
 */
export const splitSubtitleSegment = (project: MixProject, clipId: string, offset: number, text?: string): MixProject =>
  edit(project, (draft) => {
    const place = findSegment(draft, clipId)
    if (!place) return false
    const { clip, track: lane } = place
    const whole = text === undefined ? markedTextOf(clip) : retyped(markedTextOf(clip), text)
    const cut = clamp(Math.round(offset) || 0, 0, whole.length)
    const [first, second] = [trimmedText(whole.slice(0, cut)), trimmedText(whole.slice(cut))]
    if (first.length === 0 || second.length === 0) return false

    const [length = 1, rest = 1] = shareLength(Math.max(2, clip.timelineDuration), [first.length, second.length])
    const id = freeSplitId(draft, place)
    const next: MixClip = { ...clip, id, assetId: id }
    setOwnLength(clip, clip.timelineStart, length)
    setOwnLength(next, clipEnd(clip), rest)
    write(draft, clip, first)
    setMarkedText(next, second)
    addClip(lane, next)
    syncEditMirrors(draft, clip)
    const editTrack = editTrackOf(draft)
    if (editTrack && editCopiesOf(draft, clip.id).length > 0) addClip(editTrack, copyOf(next, lane, `${id}-mirror`))
    fixSubtitleOverlaps(draft)
    return true
  })

const speaksIn = (draft: MixProject, lane: MixTrack, slotId: string): boolean =>
  draft.tracks.some(
    (track) =>
      isVoiceLane(track) && track.voiceGroupId === lane.voiceGroupId && slotCandidates(track, slotId).length > 0,
  )

/** The others of the slot share its voice anew, by their texts. */
function remove(draft: MixProject, { clip, track: lane }: ClipPlace): void {
  lane.clips = lane.clips.filter((other) => other !== clip)
  const editTrack = editTrackOf(draft)
  if (editTrack) editTrack.clips = editTrack.clips.filter((copy) => copy.editSourceClipId !== clip.id)
  fitSubtitlesToVoice(draft, {
    groupIds: lane.voiceGroupId ? new Set([lane.voiceGroupId]) : undefined,
    storyboardId: clip.storyboardClipId,
    weightMode: 'text',
  })
}

export const deleteSubtitleSegment = (project: MixProject, clipId: string): MixProject =>
  edit(project, (draft) => {
    const place = findSegment(draft, clipId)
    if (place) remove(draft, place)
    return !!place
  })

/** Joins a segment, with the given text in place of its own, to the one before it on its lane and in its slot. */
export const mergeSubtitleSegment = (project: MixProject, clipId: string, text?: string): MixProject =>
  edit(project, (draft) => {
    const place = findSegment(draft, clipId)
    const slotId = place?.clip.storyboardClipId
    if (!place || !slotId) return false
    const { clip, track: lane } = place
    const previous = slotCandidates(lane, slotId, clip.id)
      .filter((other) => other.kind === 'text' && other.timelineStart < clip.timelineStart)
      .sort(compareClips)
      .at(-1)
    if (!previous) return false
    const added = trimmedText(text === undefined ? markedTextOf(clip) : retyped(markedTextOf(clip), text))
    const head = trimmedText(markedTextOf(previous))
    const comma = head.length > 0 ? [{ text: '，', keyword: false }] : []
    if (added.length > 0) write(draft, previous, [...head, ...comma, ...added])
    const end = clipEnd(clip)
    remove(draft, place)
    if (!speaksIn(draft, lane, slotId)) {
      setOwnLength(previous, previous.timelineStart, end - previous.timelineStart)
      syncEditMirrors(draft, previous)
    }
    return true
  })
