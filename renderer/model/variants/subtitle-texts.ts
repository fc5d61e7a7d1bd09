import type { MixProject } from '../../../common/records/mix-project'
import { withoutDisabledClips } from '../document/clone'
import { compareClips, slotsOf } from '../document/lookup'
import { shownTextsOf } from './shown-texts'

/** Every text that a voice speaks, once, in the order of the slots. */
export function uniqueSubtitleTexts(project: MixProject | null | undefined): string[] {
  if (!project) return []
  const enabled = withoutDisabledClips(project)
  const places = new Map([...slotsOf(enabled)].sort(compareClips).map((slot, place) => [slot.id, place]))
  const placeOf = (slotId: string | undefined) => places.get(slotId ?? '') ?? places.size
  const spoken = shownTextsOf(enabled)
    .filter(({ voiceGroupId }) => voiceGroupId)
    .map(({ clip }) => clip)
    .sort((a, b) => placeOf(a.storyboardClipId) - placeOf(b.storyboardClipId) || compareClips(a, b))
  return [...new Set(spoken.map((clip) => clip.name.trim()))]
}
