import type { MixProject } from '../../../common/records/mix-project'
import type { Translate } from '../../i18n/locale'
import { emptyStoryboardMessage, emptyStoryboardNumbers } from '../../model/variants/empty-slots'

const hasUsableVideo = (project: MixProject): boolean =>
  project.tracks.some(
    ({ visible, clips }) =>
      visible &&
      clips.some(
        ({ kind, mediaUrl, storyboardHidden, disabled }) =>
          kind === 'video' && !!mediaUrl && !storyboardHidden && !disabled,
      ),
  )

/** Why no films can be made of a timeline yet; nothing when they can. */
export function exportRefusal(project: MixProject, t: Translate): string | undefined {
  if (!hasUsableVideo(project)) return t('mixEdit.toast.putVideoFirst')
  const empty = emptyStoryboardNumbers(project)
  return empty.length > 0 ? emptyStoryboardMessage(empty) : undefined
}
