// Subtitles of the storyboard slots, and the texts of clips.
import type { MixClip, MixProject, MixTrack, StoryboardSlot, TextStyle } from '../../../common/records/mix-project'
import { translate } from '../../i18n/translate'
import { coverClips, edit, findUnlockedClip, tickOf } from '../document/edit'
import { idStamp } from '../document/ids'
import { clipEnd, editTrackOf, findClip, slotsOf, storyboardSlotAt, trackById } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import { secondsToTicks } from '../document/time'
import { isSubtitleLane } from '../document/track-rules'
import { copyOf } from '../edit-track/fill'
import { editCopiesOf } from '../edit-track/follow-clip'
import { subtitleLaneOfEditCopies, voiceGroupOfEditCopies } from '../edit-track/voice-copies'
import { markedTextOf, retyped, setMarkedText } from '../text/marked-text'
import { fixSubtitleOverlaps } from '../tracks/repairs'
import { addClip } from './drop'

const SEGMENT_TICKS = secondsToTicks(1.5)

/** Behind the text that covers the tick or ends before it, up to the next one. */
function segmentRoom(texts: readonly MixClip[], slot: StoryboardSlot, tick: number): { start: number; length: number } {
  const before = texts.filter((clip) => clip.timelineStart <= tick && clip.timelineStart < clipEnd(slot))
  const start = Math.max(slot.timelineStart, ...before.map(clipEnd))
  const later = texts.map((clip) => clip.timelineStart).filter((other) => other >= start)
  return { start, length: Math.min(SEGMENT_TICKS, Math.min(clipEnd(slot), ...later) - start) }
}

/**
 * Adds a subtitle to the slot under the tick. On the edit track it joins the lane whose clips are shown there, since the
 * edit track itself is never saved.
 */
export const addSubtitleSegment = (project: MixProject, trackId: string, tick: number): MixProject =>
  edit(project, (draft) => {
    const track = trackById(draft, trackId)
    const at = tickOf(tick)
    const slot = storyboardSlotAt(draft, at) ?? slotsOf(draft).find((candidate) => clipEnd(candidate) === at)
    if (!track || track.locked || !slot) return false
    const lane = track.kind === 'edit' ? laneBehindEditTrack(draft, track, slot.id) : track
    if (!lane || !isSubtitleLane(lane) || lane.locked) return false
    const texts = [...lane.clips, ...track.clips].filter(
      (clip) => clip.kind === 'text' && clip.storyboardClipId === slot.id,
    )
    const { start, length } = segmentRoom(texts, slot, at)
    if (length <= 0) return false
    const segment = newSegment(slot, start, length, track)
    addClip(lane, segment)
    const editTrack = editTrackOf(draft)
    const isShown = track.kind === 'edit' || voiceGroupOfEditCopies(draft, editTrack, slot.id) === lane.voiceGroupId
    if (editTrack && isShown) addClip(editTrack, copyOf(segment, lane, `${segment.id}-mirror`))
    fixSubtitleOverlaps(draft)
    coverClips(draft, [segment])
    return true
  })

const laneBehindEditTrack = (draft: MixProject, editTrack: MixTrack, slotId: string): MixTrack | undefined =>
  subtitleLaneOfEditCopies(draft, editTrack, slotId) ?? draft.tracks.find(isSubtitleLane)

/** Looks like the first text of its track. */
function newSegment(slot: StoryboardSlot, start: number, length: number, track: MixTrack): MixClip {
  const id = `subtitle-${slot.id}-${idStamp()}`
  const { keywords, ...textStyle } = track.clips.find((clip) => clip.kind === 'text')?.textStyle ?? {}
  return makeClip('text', start, length, {
    id,
    name: translate('clipLabel.defaultSubtitle'),
    storyboardClipId: slot.id,
    ...(Object.keys(textStyle).length > 0 && { textStyle: textStyle as TextStyle }),
  })
}

/** The name of a text is the text itself. A copy and its source always read the same, and keywords stay marked. */
export const renameClipText = (project: MixProject, clipId: string, name: string): MixProject =>
  edit(project, (draft) => {
    const place = findUnlockedClip(draft, clipId)
    if (!place) return false
    const { clip, track } = place
    const source = findClip(draft, clip.editSourceClipId)?.clip
    const copies = track.kind === 'text' ? editCopiesOf(draft, clip.id) : []
    const linked = [...copies, ...(source ? [source] : [])].filter((other) => other.kind === 'text')
    for (const text of [clip, ...linked]) setMarkedText(text, retyped(markedTextOf(text), name))
    return true
  })
