import type { MaterialKind } from '../../../common/material'
import type { MixClip, MixTrack, MixTrackKind } from '../../../common/records/mix-project'

type Role = Pick<MixTrack, 'compositeRole'>

export const isCompositeHeader = (track: Role): boolean => track.compositeRole === 'header'
export const isCompositeLane = (track: Role): boolean => !!track.compositeRole && track.compositeRole !== 'header'
export const isCompositeVideoTrack = (track: Role): boolean => track.compositeRole === 'video'
export const isCompositeTextTrack = (track: Role): boolean => track.compositeRole === 'text'
export const isCompositeStickerTrack = (track: Role): boolean => track.compositeRole === 'sticker'

/** Video tracks outside the composite group, the drop target included. */
export const isOrdinaryVideoTrack = (track: MixTrack): boolean => track.kind === 'video' && !isCompositeLane(track)
export const isFreeTextTrack = (track: MixTrack): boolean =>
  track.kind === 'text' && !track.voiceLane && !isCompositeLane(track)
export const isStickerTrack = (track: MixTrack): boolean => track.kind === 'sticker' && !isCompositeLane(track)
export const isSubtitleLane = (track: MixTrack): boolean => track.kind === 'text' && track.voiceLane === 'subtitle'
export const isVoiceLane = (track: MixTrack): boolean => track.kind === 'voice' && track.voiceLane === 'audio'

const isFreeLane = (track: MixTrack): boolean =>
  track.kind === 'edit' || track.kind === 'bgm' || isFreeTextTrack(track) || isStickerTrack(track)

export const isEditableTrack = (track: MixTrack): boolean =>
  !track.locked && (isCompositeLane(track) || track.kind === 'storyboard' || isFreeLane(track))

export const canTrimStart = (track: MixTrack): boolean => isCompositeLane(track) || (!track.locked && isFreeLane(track))

export const isSplittableTrack = (track: MixTrack): boolean =>
  !isCompositeLane(track) && !track.locked && (track.kind === 'edit' || track.kind === 'bgm')

export const canReceiveClips = (track: MixTrack): boolean =>
  !isCompositeHeader(track) && !track.locked && (isCompositeLane(track) || track.kind !== 'guide')

const LASTING_KINDS: readonly MixTrackKind[] = ['guide', 'storyboard', 'edit', 'composite']

export function canDeleteTrack(track: MixTrack): boolean {
  if (track.compositeRole) return false
  if (isFreeTextTrack(track) || isStickerTrack(track)) return true
  return !track.acceptsDrop && !LASTING_KINDS.includes(track.kind)
}

/** Whether a clip may lie on a track; locks are the caller's business. */
export function trackAcceptsClip(track: MixTrack, clip: Pick<MixClip, 'kind' | 'storyboardClipId'>): boolean {
  if (isCompositeHeader(track)) return false
  switch (track.kind) {
    case 'video':
      return clip.kind === 'video'
    case 'storyboard':
      return clip.kind === 'edit'
    case 'edit':
      return (clip.kind === 'video' || clip.kind === 'voice') && track.clips.length === 0
    case 'voice':
      return clip.kind === 'voice'
    case 'text':
      return clip.kind === 'text' && !!clip.storyboardClipId === (!!track.voiceLane && !isCompositeLane(track))
    case 'sticker':
      return clip.kind === 'sticker'
    case 'bgm':
      return clip.kind === 'audio'
    case 'effect':
      return clip.kind === 'effect'
    case 'composite':
      return clip.kind === 'composite' || clip.kind === 'video' || clip.kind === 'text' || clip.kind === 'effect'
    default:
      return false
  }
}

/** Where an item of the material panels may be dropped. */
export const MATERIAL_KIND_TRACKS: Readonly<Record<MaterialKind, readonly MixTrackKind[]>> = {
  materials: ['video', 'storyboard'],
  music: ['bgm'],
  sticker: ['sticker'],
}

export function trackAcceptsMaterialKind(kind: string, track: Pick<MixTrack, 'kind' | 'locked'>): boolean {
  if (track.locked || !Object.hasOwn(MATERIAL_KIND_TRACKS, kind)) return false
  return MATERIAL_KIND_TRACKS[kind as MaterialKind].includes(track.kind)
}

/** Names a slot's part of a voice group; nothing when either is missing. */
export const voiceSlotKey = (groupId: string | undefined, slotId: string | undefined): string | undefined =>
  groupId && slotId ? `${groupId}|${slotId}` : undefined
