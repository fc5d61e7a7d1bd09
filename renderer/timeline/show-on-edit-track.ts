import type { MixProject } from '../../common/records/mix-project'
import { idStamp } from '../model/document/ids'
import type { ClipPlace } from '../model/document/lookup'
import { isCompositeLane } from '../model/document/track-rules'
import { copySlotToEditTrack } from '../model/edit-track/fill'

/** Shows what the clip's track, or its voice group, has for the clip's slot. The very same project: there is no such thing. */
export function showOnEditTrack(project: MixProject, { clip, track }: ClipPlace): MixProject {
  const { kind } = clip
  const isShowable = kind === 'video' || kind === 'voice' || kind === 'text'
  if (!clip.storyboardClipId || !isShowable || track.kind === 'edit' || isCompositeLane(track)) return project
  return copySlotToEditTrack(project, track.id, clip.storyboardClipId, kind, `edit-${idStamp()}`)
}
