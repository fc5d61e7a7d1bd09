import type { KeywordStyle, MixProject, SubtitleSettings } from '../../../common/records/mix-project'
import { sameValue } from '../document/share-unchanged'
import { subtitleSettingsOf, withKeywordStyleDefaults } from '../document/subtitle-settings'

export interface SubtitleSettingsPatch {
  mode?: SubtitleSettings['mode']
  /** A field without a value goes back to its default. */
  keywordStyle?: Partial<KeywordStyle>
}

/** Whether and how keywords are highlighted, everywhere in the project; equal settings leave the very same one. */
export function setSubtitleSettings(project: MixProject, { mode, keywordStyle }: SubtitleSettingsPatch): MixProject {
  const present = subtitleSettingsOf(project)
  const subtitleSettings = {
    mode: mode ?? present.mode,
    keywordStyle: withKeywordStyleDefaults({ ...present.keywordStyle, ...keywordStyle }),
  }
  return sameValue(present, subtitleSettings) ? project : { ...project, subtitleSettings }
}
