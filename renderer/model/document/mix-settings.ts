import type { MixProject, MixSettings } from '../../../common/records/mix-project'

export const DEFAULT_MIX_SETTINGS: Readonly<MixSettings> = { compositionMode: 'voice', voiceRule: 'random' }

export function mixSettingsOf(project: Pick<MixProject, 'mixSettings'>): MixSettings {
  return {
    compositionMode: project.mixSettings?.compositionMode === 'visual' ? 'visual' : 'voice',
    voiceRule: project.mixSettings?.voiceRule === 'ordered' ? 'ordered' : 'random',
  }
}

export const sameMixSettings = (a: MixSettings, b: MixSettings): boolean =>
  a.compositionMode === b.compositionMode && a.voiceRule === b.voiceRule
