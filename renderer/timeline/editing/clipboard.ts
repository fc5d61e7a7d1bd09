import type { MixClip, MixProject, MixTrack } from '../../../common/records/mix-project'
import type { I18nKey, MessageValues } from '../../i18n/translate'
import { deleteClips } from '../../model/commands/delete'
import {
  type CopiedClip,
  type PasteTarget,
  pasteStickerClip,
  placeCopiedAudioClip,
  placeCopiedVoiceClip,
} from '../../model/commands/paste'
import { pasteVideoClips } from '../../model/commands/paste-video'
import { idStamp } from '../../model/document/ids'
import {
  type ClipPlace,
  clipEnd,
  clipPlaces,
  compareClips,
  storyboardTrackOf,
  trackById,
} from '../../model/document/lookup'
import { formatTimecode } from '../../model/document/time'
import { isCompositeLane, isFreeTextTrack, isOrdinaryVideoTrack } from '../../model/document/track-rules'
import { localizedClipLabel } from '../labels'
import type { CopyKind } from '../state/copied-clips'
import type { Editor } from '../state/editor'
import { pasteFreeText } from './paste-free-text'

export interface PastePlace {
  tick: number
  trackId?: string
}

/** Which clipboard takes a clip; slots and the videos of the composite group are in none. */
function copyKindOf({ clip, track }: ClipPlace): CopyKind | undefined {
  if (isCompositeLane(track)) return undefined
  if (clip.kind === 'audio') return 'music'
  if (clip.kind === 'text') return clip.storyboardClipId ? 'voice' : 'text'
  return clip.kind === 'video' || clip.kind === 'voice' || clip.kind === 'sticker' ? clip.kind : undefined
}

/** Which clipboard a track takes clips from. */
export function pasteKindOf(track: MixTrack): CopyKind | undefined {
  if (isOrdinaryVideoTrack(track) || track.kind === 'storyboard') return 'video'
  if (isFreeTextTrack(track)) return 'text'
  if (track.voiceLane) return 'voice'
  if (track.kind === 'bgm') return 'music'
  return track.kind === 'sticker' && !isCompositeLane(track) ? 'sticker' : undefined
}

export const EMPTY_CLIPBOARD: Readonly<Record<CopyKind, I18nKey>> = {
  video: 'clipCtx.pasteEmpty',
  music: 'clipCtx.pasteEmptyAudio',
  voice: 'clipCtx.pasteEmptyVoice',
  text: 'clipCtx.pasteEmptyText',
  sticker: 'clipCtx.pasteEmptySticker',
}
const COPIED: Record<CopyKind, I18nKey> = {
  video: 'timeline.toast.videoCopied',
  music: 'timeline.toast.musicCopied',
  voice: 'timeline.toast.voiceCopied',
  text: 'timeline.toast.textCopied',
  sticker: 'timeline.toast.stickerCopied',
}

export function copyRefusal(places: readonly ClipPlace[]): I18nKey | undefined {
  const [first] = places
  if (!first) return 'timeline.refusal.nothingSelected'
  const kind = copyKindOf(first)
  if (!kind) return first.clip.kind === 'edit' ? 'timeline.refusal.slotCopy' : 'timeline.refusal.notCopied'
  if (places.some((place) => copyKindOf(place) !== kind)) return 'timeline.refusal.copyAlike'
  const slots = new Set(places.map(({ clip }) => clip.storyboardClipId))
  return kind === 'video' && slots.size > 1 ? 'timeline.toast.videoBatchCopyCrossStoryboard' : undefined
}

/** A copy on the edit track is copied as the clip that it stands for. */
function sourceOf(project: MixProject, place: ClipPlace): ClipPlace {
  if (place.track.kind !== 'edit') return place
  return clipPlaces(project, [place.clip.editSourceClipId]).get(place.clip.editSourceClipId ?? '') ?? place
}

export function copyClips(editor: Editor, places: readonly ClipPlace[], isQuiet = false): void {
  const refusal = copyRefusal(places)
  const kind = places[0] && copyKindOf(places[0])
  if (refusal || !kind) {
    editor.say(refusal ?? 'timeline.refusal.notCopied')
    return
  }
  const sources = places.map((place) => sourceOf(editor.project, place))
  const copied = sources.map(({ clip, track }) => ({ clip, trackId: track.id }))
  copied.sort((a, b) => compareClips(a.clip, b.clip))
  editor.clipboard = { last: kind, byKind: { ...editor.clipboard?.byKind, [kind]: copied } }
  if (isQuiet) return
  if (kind === 'video' && copied.length > 1) editor.say('timeline.toast.videoBatchCopied', { count: copied.length })
  else editor.say(COPIED[kind])
}

export function cutClips(editor: Editor, places: readonly ClipPlace[]): void {
  const refusal = copyRefusal(places)
  if (refusal) {
    editor.say(refusal)
    return
  }
  copyClips(editor, places, true)
  const isCut = editor.edit((project) =>
    deleteClips(
      project,
      places.map(({ clip }) => clip.id),
    ),
  )
  editor.say(isCut ? 'timeline.toast.clipCut' : 'timeline.refusal.locked')
}

type PasteOne = (project: MixProject, copied: CopiedClip, target: PasteTarget) => MixProject
const PASTE_ONE: Record<Exclude<CopyKind, 'video'>, PasteOne> = {
  music: placeCopiedAudioClip,
  voice: placeCopiedVoiceClip,
  text: pasteFreeText,
  sticker: pasteStickerClip,
}

const PASTED_ID: Record<CopyKind, string> = {
  video: 'clip-paste-',
  music: 'clip-paste-audio-',
  voice: 'clip-paste-voice-',
  text: 'clip-paste-text-',
  sticker: 'clip-paste-sticker-',
}

/** Clips keep their distances; when one finds no room, none is pasted. */
function pasteAll(project: MixProject, kind: CopyKind, copied: readonly CopiedClip[], place: PastePlace): MixProject {
  const stamp = idStamp()
  const target = { clipId: `${PASTED_ID[kind]}${stamp}`, trackId: place.trackId, ticks: place.tick }
  if (kind === 'video') {
    const pasteOn = (trackId?: string) =>
      pasteVideoClips(project, copied, { ...target, trackId, storyboardId: `storyboard-paste-${stamp}` })
    const pasted = pasteOn(place.trackId)
    // A slot is full on a track as soon as one video fills it, as the copied one itself mostly does.
    return pasted === project ? pasteOn() : pasted
  }
  const start = copied[0]?.clip.timelineStart ?? 0
  let pasted = project
  for (const [index, one] of copied.entries()) {
    const ticks = place.tick + one.clip.timelineStart - start
    const next = PASTE_ONE[kind](pasted, one, { ...target, clipId: `${target.clipId}-${index}`, ticks })
    if (next === pasted) return project
    pasted = next
  }
  return pasted
}

const REFUSED: Record<CopyKind, I18nKey> = {
  video: 'timeline.toast.storyboardNoRoom',
  music: 'timeline.toast.musicTrackFull',
  voice: 'timeline.toast.voicePasteFailed',
  text: 'timeline.toast.textNoSpace',
  sticker: 'timeline.toast.voicePasteFailed',
}

function pastedMessage(kind: CopyKind, count: number, place: PastePlace, behind?: MixClip): [I18nKey, MessageValues?] {
  if (kind === 'video')
    return count > 1 ? ['timeline.toast.videoBatchPasted', { count }] : ['timeline.toast.videoPasted']
  if (kind === 'voice') {
    if (behind) return ['timeline.toast.voicePastedAfterClip', { name: localizedClipLabel(behind) }]
    return ['timeline.toast.voicePastedAt', { time: formatTimecode(place.tick).slice(3) }]
  }
  if (kind === 'music') return ['timeline.toast.musicPasted']
  return [kind === 'text' ? 'timeline.toast.textPasted' : 'timeline.toast.stickerPasted']
}

/** Voice pasted onto other voice goes behind it. */
function clipBelow(project: MixProject, kind: CopyKind, { tick, trackId }: PastePlace): MixClip | undefined {
  if (kind !== 'voice') return undefined
  return trackById(project, trackId)?.clips.find((clip) => clip.timelineStart <= tick && tick < clipEnd(clip))
}

export function pasteClips(editor: Editor, place: PastePlace, kind = editor.clipboard?.last): void {
  const copied = kind && editor.clipboard?.byKind[kind]
  if (!kind || !copied) {
    editor.say(EMPTY_CLIPBOARD[kind ?? 'video'])
    return
  }
  const behind = clipBelow(editor.project, kind, place)
  const at = behind ? { ...place, tick: clipEnd(behind) } : place
  const before = clipPlaces(editor.project)
  if (!editor.edit((project) => pasteAll(project, kind, copied, at))) {
    const isLocked = kind === 'video' && storyboardTrackOf(editor.project)?.locked
    editor.say(isLocked ? 'timeline.toast.storyboardLocked' : REFUSED[kind])
    return
  }
  const pasted = [...clipPlaces(editor.project).keys()]
  editor.select(pasted.filter((id) => !before.has(id) && id.startsWith('clip-paste-')))
  editor.say(...pastedMessage(kind, copied.length, at, behind))
}
