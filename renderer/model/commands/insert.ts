// New slots, texts and stickers.
import type { MixClip, MixProject, MixTrack, StoryboardSlot } from '../../../common/records/mix-project'
import { translate } from '../../i18n/translate'
import { defaultStickerStyle, defaultTextStyle, FREE_TEXT_POSITION_Y, TEXT_CLIP_COLOR } from '../document/clip-defaults'
import { coverClips, edit, tickOf } from '../document/edit'
import { idStamp } from '../document/ids'
import { clipEnd, compositeVideoSpan, findClip, storyboardTrackOf, trackById } from '../document/lookup'
import { makeClip } from '../document/make-clip'
import {
  DEFAULT_SLOT_TICKS,
  DEFAULT_STICKER_SECONDS,
  DEFAULT_TEXT_SECONDS,
  MIN_CLIP_TICKS,
  measuredTicks,
  secondsToTicks,
} from '../document/time'
import { isCompositeTextTrack, isFreeTextTrack } from '../document/track-rules'
import { firstFreeStart, makeSlot } from '../slots/placement'
import { trackIdsOf } from '../tracks/make-track'
import { ensureStickerTracks, normalizeStickerTracks, pickStickerTrack } from '../tracks/sticker-tracks'
import { ensureTextTracks, MAX_TEXT_TRACKS_PER_GROUP, newFreeTextTrack, textGroupIdOf } from '../tracks/text-groups'
import { normalizeTrackLayout } from '../tracks/track-layout'
import { addClip } from './drop'
import { addToCompositeLane } from './drop-composite'

const TEXT_TICKS = secondsToTicks(DEFAULT_TEXT_SECONDS)

/** The next number that no slot has: after a deletion the count alone would name two slots alike. */
function freeSlotNumber(slots: readonly MixClip[]): number {
  const taken = new Set(slots.map(({ name }) => Number(/^分镜\s*(\d+)$/.exec(name)?.[1])))
  let number = slots.length + 1
  while (taken.has(number)) number++
  return number
}

/** Adds a slot behind the last one of the working copy; nothing when the storyboard can't take it. */
export function appendSlot(draft: MixProject, slotId: string, length: number): StoryboardSlot | undefined {
  const storyboard = storyboardTrackOf(draft)
  const ticks = tickOf(length)
  if (!storyboard || storyboard.locked || ticks === 0 || !slotId || findClip(draft, slotId)) return undefined
  const start = Math.max(0, ...storyboard.clips.map(clipEnd))
  const slot = makeSlot(slotId, `分镜 ${freeSlotNumber(storyboard.clips)}`, start, ticks)
  storyboard.clips.push(slot)
  coverClips(draft, [slot])
  return slot
}

export const appendStoryboardSlot = (project: MixProject, slotId: string, length = DEFAULT_SLOT_TICKS): MixProject =>
  edit(project, (draft) => {
    const slot = appendSlot(draft, slotId, length)
    ensureTextTracks(draft)
    return !!slot
  })

const newText = (id: string, start: number, length: number): MixClip =>
  makeClip('text', start, length, {
    id,
    name: translate('clipLabel.defaultText'),
    color: TEXT_CLIP_COLOR,
    textStyle: defaultTextStyle(FREE_TEXT_POSITION_Y),
  })

const isCovered = (track: MixTrack, tick: number): boolean =>
  track.clips.some((clip) => clip.timelineStart <= tick && tick < clipEnd(clip))

/** How long a text may be at a time; 0 when there is no room for the shortest one. */
function textRoom(track: MixTrack, tick: number, shortest: number): number {
  if (isCovered(track, tick)) return 0
  const later = track.clips.map((clip) => clip.timelineStart - tick).filter((distance) => distance > 0)
  const gap = Math.min(...later)
  return gap < shortest ? 0 : Math.min(TEXT_TICKS, gap)
}

/**
 * Adds a text at the playhead: on the track, or when that is taken there on another one of its group. Without room for
 * the shortest text before the next one it refuses.
 */
export const addFreeText = (
  project: MixProject,
  trackId: string,
  tick: number,
  { minDurationTicks = 1 }: { minDurationTicks?: number } = {},
): MixProject =>
  edit(project, (draft) => {
    const track = trackById(draft, trackId)
    if (!track || !isFreeTextTrack(track) || track.locked) return false
    const start = tickOf(tick)
    const shortest = Math.max(1, tickOf(minDurationTicks))
    const group = draft.tracks.filter(
      (other) => isFreeTextTrack(other) && textGroupIdOf(other) === textGroupIdOf(track),
    )
    const others = isCovered(track, start) ? group.filter((other) => other !== track && !other.locked) : []
    let home = [track, ...others].find((other) => textRoom(other, start, shortest) > 0)
    if (!home) {
      if (!isCovered(track, start) || group.length >= MAX_TEXT_TRACKS_PER_GROUP) return false
      home = newFreeTextTrack(draft, trackIdsOf(draft), textGroupIdOf(track))
      draft.tracks.splice(draft.tracks.indexOf(group.at(-1) ?? track) + 1, 0, home)
    }
    const id = `text-${home.id}-${idStamp()}-${home.clips.length}`
    const text = newText(id, start, textRoom(home, start, shortest))
    addClip(home, text)
    coverClips(draft, [text])
    return true
  })

/** Adds a text to the composite group, where its video starts or from the given time on. */
export const insertCompositeText = (project: MixProject, trackId: string, tick?: number): MixProject =>
  edit(project, (draft) => {
    const lane = trackById(draft, trackId)
    if (!lane || !isCompositeTextTrack(lane) || lane.locked) return false
    const span = compositeVideoSpan(draft)
    const length = Math.max(MIN_CLIP_TICKS, Math.min(TEXT_TICKS, span?.duration ?? TEXT_TICKS))
    const start = firstFreeStart(lane.clips, tickOf(tick ?? span?.start ?? 0), length)
    return addToCompositeLane(draft, lane, newText(`composite-text-${idStamp()}-${lane.clips.length}`, start, length))
  })

export interface NewSticker {
  assetId: string
  name: string
  mediaUrl: string
  thumbnailUrl: string
  durationSeconds?: number
}

/** Puts a sticker at the start of the project; stickers that stand there move on. */
export const addStickerAtStart = (project: MixProject, sticker: NewSticker, clipId?: string): MixProject =>
  edit(project, (draft) => {
    normalizeStickerTracks(draft)
    const length = measuredTicks(sticker.durationSeconds) ?? secondsToTicks(DEFAULT_STICKER_SECONDS)
    const track = pickStickerTrack(draft, 0, length)
    if (!track || track.locked || findClip(draft, clipId)) return false
    if (track.clips.some((clip) => clip.timelineStart < length)) {
      for (const clip of track.clips) clip.timelineStart += length
    }
    const id = clipId || `sticker-${idStamp()}-${track.clips.length}`
    const clip = makeClip('sticker', 0, length, {
      id,
      assetId: sticker.assetId || id,
      name: sticker.name || '贴纸',
      ...(sticker.mediaUrl && { mediaUrl: sticker.mediaUrl }),
      ...(sticker.thumbnailUrl && { thumbnailUrl: sticker.thumbnailUrl }),
      stickerStyle: defaultStickerStyle(),
    })
    addClip(track, clip)
    coverClips(draft, track.clips)
    normalizeTrackLayout(draft)
    ensureStickerTracks(draft)
    return true
  })
