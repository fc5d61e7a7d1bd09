import type { MixClip, MixProject } from '../../../../common/records/mix-project'
import { type ClipPlace, findClip } from '../../../model/document/lookup'
import { useStore } from '../../../ui/store'
import type { EditorSession } from '../session/editor-session'

export interface SelectedClips {
  project?: MixProject
  /** The clip whose values are shown, as it is now; the first of several. */
  clip?: MixClip
  track?: ClipPlace['track']
  /** All clips of a selection of several; else empty. */
  clips: readonly MixClip[]
}

export function useSelectedClips({ selection, shown }: EditorSession): SelectedClips {
  const { clip, clips } = useStore(selection, (state) => state)
  const project = useStore(shown, ({ snapshot }) => snapshot?.project)
  const place = project && findClip(project, clip?.id)
  return { project, clip: place?.clip ?? clip, track: place?.track, clips }
}
