import type { MixProject, MixSettings } from '../../../common/records/mix-project'
import { mixSettingsOf, sameMixSettings } from '../document/mix-settings'

/** How films are put together; equal settings leave the very same project. */
export function setMixSettings(project: MixProject, settings: MixSettings): MixProject {
  const mixSettings = mixSettingsOf({ mixSettings: settings })
  return sameMixSettings(mixSettingsOf(project), mixSettings) ? project : { ...project, mixSettings }
}
