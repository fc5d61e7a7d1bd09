// Pasting stickers, music, voice and subtitles; videos have a file of their own.
import type { MaterialPayload } from '../../../common/material'
import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import { defaultStickerStyle } from '../document/clip-defaults'
import { coverClips, edit, tickOf } from '../document/edit'
import {
  clipEnd,
  clipsOverlapOnTrack,
  compareClips,
  editTrackOf,
  findClip,
  storyboardSlotAt,
  trackById,
} from '../document/lookup'
import { ticksToSeconds } from '../document/time'
import { copyOf, withoutSource } from '../edit-track/fill'
import { laneAcceptsCopiedClip } from '../edit-track/voice-copies'
import { slotCandidates } from '../slots/packing'
import { ensureStickerTracks, normalizeStickerTracks, pickStickerTrack } from '../tracks/sticker-tracks'
import { addClip, dropMusic } from './drop'
import { clipOfMaterial } from './material-clip'

export interface CopiedClip {
  clip: MixClip
  /** Where it was copied from. */
  trackId: string
}

export interface PasteTarget {
  /** Id of the new clip. */
  clipId: string
  /** Preferred track. */
  trackId?: string
  ticks: number
}

/** Clips that reach past a time move right, behind what is pasted there and behind each other. */
function makeRoom(track: MixTrack, start: number, length: number): void {
  let cursor = start + length
  for (const clip of track.clips.filter((other) => clipEnd(other) > start).sort(compareClips)) {
    clip.timelineStart = Math.max(clip.timelineStart + length, cursor)
    cursor = clipEnd(clip)
  }
}

const isUsable = (project: MixProject, { clip }: CopiedClip, kind: MixClip['kind'], clipId: string): boolean =>
  clip.kind === kind && clip.timelineDuration > 0 && !!clipId && !findClip(project, clipId)

export const pasteStickerClip = (project: MixProject, copied: CopiedClip, target: PasteTarget): MixProject =>
  edit(project, (draft) => {
    if (!isUsable(draft, copied, 'sticker', target.clipId)) return false
    normalizeStickerTracks(draft)
    if (trackById(draft, target.trackId)?.locked) return false
    const start = tickOf(target.ticks)
    const length = copied.clip.timelineDuration
    const track = pickStickerTrack(draft, start, length, target.trackId)
    if (!track) return false
    if (clipsOverlapOnTrack(track, undefined, start, length)) makeRoom(track, start, length)
    addClip(track, {
      ...copied.clip,
      id: target.clipId,
      timelineStart: start,
      sourceDuration: copied.clip.sourceDuration || length,
      sourceTotalDuration: copied.clip.sourceTotalDuration || length,
      placementMaxDuration: copied.clip.placementMaxDuration || length,
      stickerStyle: { ...(copied.clip.stickerStyle ?? defaultStickerStyle()) },
    })
    draft.duration = Math.max(draft.duration, start + length)
    ensureStickerTracks(draft)
    return true
  })

/** What a copied clip was once dropped as. */
export const materialOfClip = (clip: MixClip, kind: 'materials' | 'music', ticks: number): MaterialPayload => ({
  kind,
  id: clip.assetId,
  name: clip.name,
  meta: clip.mediaMeta ?? '',
  cover: clip.thumbnailUrl ?? '',
  file: clip.mediaUrl ?? '',
  preview: clip.previewSpriteUrl ?? '',
  durationSec: ticksToSeconds(ticks),
  spriteIndexJson: clip.spriteIndexJson,
  spriteSheetUrls: clip.spriteSheetUrls,
  spriteUrl: clip.previewSpriteUrl,
})

/** Fields of a copied clip that the pasted one takes over, as far as the copy has them. */
export function fieldsOf<K extends keyof MixClip>(clip: MixClip, fields: readonly K[]): Partial<MixClip> {
  return Object.fromEntries(fields.flatMap((field) => (clip[field] === undefined ? [] : [[field, clip[field]]])))
}

export const placeCopiedAudioClip = (project: MixProject, copied: CopiedClip, target: PasteTarget): MixProject =>
  edit(project, (draft) => {
    if (!isUsable(draft, copied, 'audio', target.clipId)) return false
    const music = draft.tracks.filter((track) => track.kind === 'bgm' && !track.locked)
    const track =
      music.find((other) => other.id === target.trackId) ?? music.find((other) => other.acceptsDrop) ?? music[0]
    if (!track) return false
    const { clip } = copied
    const start = tickOf(target.ticks)
    if (clipsOverlapOnTrack(track, undefined, start, clip.timelineDuration)) {
      makeRoom(track, start, clip.timelineDuration)
    }
    const item = materialOfClip(clip, 'music', clip.timelineDuration)
    const pasted: MixClip = {
      ...clipOfMaterial(item, { id: target.clipId, importOrder: clip.importOrder ?? 0 }, start, clip.timelineDuration),
      ...fieldsOf(clip, ['secondaryLabel', 'sourceStart', 'sourceDuration', 'volume', 'speed', 'audioMuted', 'color']),
    }
    pasted.sourceTotalDuration = clip.sourceTotalDuration || pasted.sourceTotalDuration
    pasted.placementMaxDuration = clip.placementMaxDuration || pasted.sourceTotalDuration
    dropMusic(draft, track, pasted)
    coverClips(draft, track.clips)
    return true
  })

/** The lane for a copied voice or subtitle: the chosen one, else one of its group, of the slot's voice, or its old one. */
function laneFor(draft: MixProject, copied: CopiedClip, trackId: string | undefined, slotId: string) {
  const accepts = (track: MixTrack | undefined) => !!track && laneAcceptsCopiedClip(track, copied.clip)
  const laneOfGroup = (groupId: string | undefined) =>
    groupId ? draft.tracks.find((track) => track.voiceGroupId === groupId && accepts(track)) : undefined
  const chosen = trackById(draft, trackId)
  if (accepts(chosen)) return chosen
  const speaking = draft.tracks.find(
    (track) => track.voiceGroupId && track.clips.some((clip) => clip.storyboardClipId === slotId),
  )
  const home = trackById(draft, copied.trackId)
  return (
    laneOfGroup(chosen?.voiceGroupId) ??
    laneOfGroup(speaking?.voiceGroupId) ??
    (accepts(home) ? home : draft.tracks.find(accepts))
  )
}

/** Subtitles of different slots may meet, voice may not. */
function isLaneTaken(lane: MixTrack, clip: MixClip): boolean {
  const others = clip.kind === 'voice' ? lane.clips : slotCandidates(lane, clip.storyboardClipId ?? '')
  return clipsOverlapOnTrack({ ...lane, clips: others }, clip.id, clip.timelineStart, clip.timelineDuration)
}

/** Pastes a voice clip or a subtitle into a voice group. */
export const placeCopiedVoiceClip = (project: MixProject, copied: CopiedClip, target: PasteTarget): MixProject =>
  edit(project, (draft) => {
    const kind = copied.clip.kind === 'voice' ? 'voice' : 'text'
    if (!isUsable(draft, copied, kind, target.clipId)) return false
    const timelineStart = tickOf(target.ticks)
    const slot = storyboardSlotAt(draft, timelineStart)
    // Outside the slots it would never be heard or seen in a film.
    const lane = slot && laneFor(draft, copied, target.trackId, slot.id)
    if (!lane) return false
    const { storyboardClipId, voiceGroupId, disabled, ...fields } = withoutSource(copied.clip)
    const pasted: MixClip = {
      ...fields,
      id: target.clipId,
      timelineStart,
      ...(fields.textStyle && { textStyle: { ...fields.textStyle } }),
      storyboardClipId: slot.id,
      ...(lane.voiceGroupId && { voiceGroupId: lane.voiceGroupId }),
    }
    if (isLaneTaken(lane, pasted)) return false
    addClip(lane, pasted)
    refreshEditCopies(draft, lane, slot.id, kind)
    coverClips(draft, [pasted])
    return true
  })

/** The edit track shows the lane's clips of a slot anew, if it showed them before. */
function refreshEditCopies(draft: MixProject, lane: MixTrack, slotId: string, kind: MixClip['kind']): void {
  const editTrack = editTrackOf(draft)
  const isOld = (copy: MixClip) =>
    copy.kind === kind && copy.storyboardClipId === slotId && copy.editSourceTrackId === lane.id
  if (!editTrack || editTrack.locked || !editTrack.clips.some(isOld)) return
  const copies = slotCandidates(lane, slotId)
    .sort(compareClips)
    .map((clip, index) => copyOf(clip, lane, `${editTrack.id}-mirror-${clip.id}-${index}`))
  editTrack.clips = [...editTrack.clips.filter((copy) => !isOld(copy)), ...copies].sort(compareClips)
}
