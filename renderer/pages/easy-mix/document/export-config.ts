import { ASPECT_PRESETS, DEFAULT_ASPECT_PRESET } from '../../../../common/export-settings'
import { clamp } from '../../../../common/numbers'

export const DEFAULT_EXPORT_COUNT = 50
export const MIN_EXPORT_COUNT = 1
export const MAX_EXPORT_COUNT = 1000
const DEFAULT_VOLUME = 50

export interface EasyMixExportConfig {
  exportCount: number
  showSubtitles: boolean
  voiceVolume: number
  bgmVolume: number
  /** Id of an aspect preset. */
  aspectPreset: string
}

export const EASY_MIX_EXPORT_DEFAULTS: Readonly<EasyMixExportConfig> = {
  exportCount: DEFAULT_EXPORT_COUNT,
  showSubtitles: true,
  voiceVolume: DEFAULT_VOLUME,
  bgmVolume: DEFAULT_VOLUME,
  aspectPreset: DEFAULT_ASPECT_PRESET,
}

export const EASY_MIX_ASPECT_OPTIONS = ASPECT_PRESETS.map(({ id, label }) => ({ id, label }))

export const clampExportCount = (count: number): number =>
  Number.isFinite(count) ? clamp(Math.round(count), MIN_EXPORT_COUNT, MAX_EXPORT_COUNT) : DEFAULT_EXPORT_COUNT

const clampVolume = (volume: unknown): number =>
  typeof volume === 'number' && Number.isFinite(volume) ? clamp(Math.round(volume), 0, 100) : DEFAULT_VOLUME

export { clampVolume as clampBgmVolume, clampVolume as clampVoiceVolume }

/** For players, from 0 to 1. */
const gainOf = (volume: unknown): number => clampVolume(volume) / 100

export { gainOf as bgmGainOf, gainOf as voiceGainOf }
