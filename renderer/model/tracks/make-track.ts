import type { MixClip, MixProject, MixTrack, MixTrackKind } from '../../../common/records/mix-project'
import { numberedId } from '../document/ids'
import { scaledTrackHeight, TRACK_HEIGHTS } from '../document/track-height'

export function makeTrack(
  id: string,
  kind: MixTrackKind,
  name: string,
  height: number,
  clips: MixClip[] = [],
  helperText?: string,
  acceptsDrop = false,
): MixTrack {
  return {
    id,
    kind,
    name,
    height,
    clips,
    ...(helperText && { helperText }),
    acceptsDrop,
    locked: false,
    muted: false,
    visible: true,
  }
}

export const VIDEO_DROP_TARGET_ID = 'video-drop-target'
export const VIDEO_DROP_HINT = '从素材库拖入视频'
/** On the drop target that takes the place of one that was just filled. */
export const NEW_VIDEO_DROP_HINT = '拖入新视频素材'
export const MUSIC_DROP_HINT = '从音乐库拖入背景音乐'

export const makeVideoDropTarget = (
  helperText = VIDEO_DROP_HINT,
  id = VIDEO_DROP_TARGET_ID,
  height: number = TRACK_HEIGHTS.video,
): MixTrack => makeTrack(id, 'video', '拖入视频', height, [], helperText, true)

export const makeMusicDropTarget = (id: string, height: number = TRACK_HEIGHTS.musicDropTarget): MixTrack =>
  makeTrack(id, 'bgm', '拖入音频', height, [], MUSIC_DROP_HINT, true)

export const makeEditTrack = (): MixTrack =>
  makeTrack(
    'edit-main',
    'edit',
    '剪辑轨道',
    TRACK_HEIGHTS.edit,
    [],
    '单槽剪辑轨：空轨可拖入视频或整段口播，双击其他素材可替换当前内容',
  )

export const makeStoryboardTrack = (slots: MixClip[] = []): MixTrack =>
  makeTrack(
    'storyboard-main',
    'storyboard',
    '预设分镜轨道',
    TRACK_HEIGHTS.storyboard,
    slots,
    '首个视频入轨后自动建立初始分镜',
  )

export const trackIdsOf = (project: MixProject): Set<string> => new Set(project.tracks.map((track) => track.id))

/** A row height that fits the height mode the project is shown in. */
export const heightFor = (project: MixProject, kind: keyof typeof TRACK_HEIGHTS): number =>
  scaledTrackHeight(project, TRACK_HEIGHTS[kind])

/** Changes the working copy: tracks of one family get a missing name, and an id of their own when theirs is missing or taken. */
export function repairNamesAndIds(
  project: MixProject,
  belongs: (track: MixTrack) => boolean,
  name: string,
  idBase: string,
): void {
  const used = new Set(project.tracks.filter((track) => !belongs(track)).map((track) => track.id))
  const family = project.tracks.filter(belongs)
  const known = new Set([...used, ...family.map((track) => track.id)])
  for (const track of family) {
    track.name ||= name
    if (!track.id || used.has(track.id)) {
      track.id = numberedId(idBase, known)
      known.add(track.id)
    }
    used.add(track.id)
  }
}
