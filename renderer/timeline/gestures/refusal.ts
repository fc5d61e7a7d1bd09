// Commands only refuse; the reason is read off the clip and the track.
import type { MixClipKind, MixProject, MixTrack, MixTrackKind } from '../../../common/records/mix-project'
import type { I18nKey } from '../../i18n/translate'
import { type ClipPlace, isClipLocked, storyboardSlotAtOrEnd } from '../../model/document/lookup'
import { isOrdinaryVideoTrack, trackAcceptsClip } from '../../model/document/track-rules'

const WRONG_CLIP: Partial<Record<MixClipKind, I18nKey>> = {
  edit: 'timeline.toast.storyboardDropOnly',
  video: 'timeline.toast.videoDropOnly',
  text: 'timeline.toast.textDropOnly',
}
const WRONG_TRACK: Partial<Record<MixTrackKind, I18nKey>> = {
  storyboard: 'timeline.toast.storyboardRejectsClip',
  edit: 'timeline.toast.addEditTrackFailed',
  video: 'timeline.refusal.videoOnly',
  voice: 'timeline.refusal.voiceOnly',
  text: 'timeline.refusal.textOnly',
  bgm: 'timeline.refusal.musicOnly',
  sticker: 'timeline.refusal.stickerOnly',
}
const NO_ROOM: Partial<Record<MixTrackKind, I18nKey>> = {
  bgm: 'timeline.toast.bgmTrackFull',
  text: 'timeline.toast.textNoSpace',
}

/** Videos belong to slots: behind the last one there is nothing to be full. */
export const noRoomForVideo = (project: MixProject, tick: number): I18nKey =>
  storyboardSlotAtOrEnd(project, tick) ? 'timeline.toast.storyboardFull' : 'timeline.refusal.noSlotHere'

/** Why a dragged clip can't lie on a track at that time. */
export function dropRefusal(
  project: MixProject,
  { clip, track: source }: ClipPlace,
  target: MixTrack,
  tick: number,
): I18nKey {
  if (target.locked || isClipLocked(project, { clip, track: source })) return 'timeline.refusal.locked'
  if (source !== target && (target.kind === 'edit' || target.kind === 'storyboard')) {
    return WRONG_TRACK[target.kind] ?? 'timeline.toast.cannotDropClip'
  }
  if (source === target || trackAcceptsClip(target, clip)) {
    if (isOrdinaryVideoTrack(target)) return noRoomForVideo(project, tick)
    return NO_ROOM[target.kind] ?? 'timeline.refusal.taken'
  }
  return WRONG_CLIP[clip.kind] ?? WRONG_TRACK[target.kind] ?? 'timeline.toast.cannotDropClip'
}
