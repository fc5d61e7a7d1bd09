import type { MixClip, MixProject } from '../../../common/records/mix-project'
import { idStamp } from '../../model/document/ids'
import { type ClipPlace, clipEnd, storyboardSlotById } from '../../model/document/lookup'
import { isCompositeLane } from '../../model/document/track-rules'
import { copySlotToEditTrack } from '../../model/edit-track/fill'
import type { Editor } from '../state/editor'
import { seekToStart } from '../state/seek'

/** Shows what the clip's track, or its voice group, has for the clip's slot. The very same project: there is no such thing. */
export function showOnEditTrack(project: MixProject, { clip, track }: ClipPlace): MixProject {
  const { kind } = clip
  const isShowable = kind === 'video' || kind === 'voice' || kind === 'text'
  if (!clip.storyboardClipId || !isShowable || track.kind === 'edit' || isCompositeLane(track)) return project
  return copySlotToEditTrack(project, track.id, clip.storyboardClipId, kind, `edit-${idStamp()}`)
}

export function openOnEditTrack(editor: Editor, place: ClipPlace): void {
  if (editor.edit((project) => showOnEditTrack(project, place))) lookCloser(editor, place.clip)
  else editor.say('timeline.toast.addEditTrackFailed')
}

/** The closer look begins at the slot's first picture, unless the playhead already is in the slot. */
export function lookCloser(editor: Editor, clip: MixClip): void {
  const slot = storyboardSlotById(editor.project, clip.storyboardClipId)
  const { tick } = editor.playhead
  if (slot && (tick < slot.timelineStart || tick >= clipEnd(slot))) seekToStart(editor, slot)
  else editor.look()
}
