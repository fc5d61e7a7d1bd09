import type { MixProject } from '../../../common/records/mix-project'
import { withoutDisabledClips } from '../document/clone'
import { compareClips } from '../document/lookup'
import { isOrdinaryVideoTrack } from '../document/track-rules'

export const slotHasUsableVideo = (project: MixProject, slotId: string): boolean =>
  project.tracks.some(
    (track) =>
      isOrdinaryVideoTrack(track) &&
      track.visible &&
      track.clips.some(
        (clip) =>
          clip.kind === 'video' && clip.storyboardClipId === slotId && !!clip.mediaUrl && !clip.storyboardHidden,
      ),
  )

/** The numbers of slots without a video, as their names give them. */
export function emptyStoryboardNumbers(project: MixProject): number[] {
  const enabled = withoutDisabledClips(project)
  const slots = enabled.tracks.filter((track) => track.kind === 'storyboard').flatMap((track) => track.clips)
  return slots.sort(compareClips).flatMap((slot, index) => {
    if (slotHasUsableVideo(enabled, slot.id)) return []
    const named = /分镜\s*(\d+)/.exec(slot.name)?.[1]
    return [named ? Number(named) : index + 1]
  })
}

export const emptyStoryboardMessage = (numbers: readonly number[]): string =>
  `${numbers.map((number) => `分镜${number}`).join('、')}视频为空，请调整后再导出哦~~`
