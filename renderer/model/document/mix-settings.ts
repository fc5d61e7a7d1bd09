import type { MixProject, MixSettings } from '../../../common/records/mix-project'

export const DEFAULT_MIX_SETTINGS: Readonly<MixSettings> = { compositionMode: 'voice', voiceRule: 'random' }

export function mixSettingsOf(project: Pick<MixProject, 'mixSettings'>): MixSettings {
  const { compositionMode, voiceRule } = project.mixSettings ?? {}
  return {
    compositionMode: compositionMode === 'visual' ? compositionMode : DEFAULT_MIX_SETTINGS.compositionMode,
    voiceRule: voiceRule === 'ordered' ? voiceRule : DEFAULT_MIX_SETTINGS.voiceRule,
  }
}

export const sameMixSettings = (a: MixSettings, b: MixSettings): boolean =>
  a.compositionMode === b.compositionMode && a.voiceRule === b.voiceRule
