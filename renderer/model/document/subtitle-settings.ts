import type { KeywordStyle, MixProject, SubtitleSettings } from '../../../common/records/mix-project'
import { TEXT_RANGES } from '../../../common/text/style'

export const DEFAULT_SUBTITLE_SETTINGS: Readonly<SubtitleSettings> = { mode: 'standard' }

/** Without a font family, keywords are drawn in the text's own. */
const DEFAULT_KEYWORD_STYLE: Readonly<KeywordStyle> = {
  fontSize: 32,
  color: '#ffd400',
  bold: false,
  underline: false,
  italic: false,
  stroke: true,
  strokeColor: '#000000',
  strokeWidth: 30,
  shadow: false,
  shadowColor: '#000000',
  shadowOpacity: 0.8,
  shadowBlur: 33,
  shadowDistance: 8,
  shadowAngle: -45,
}

export interface EditorRange {
  min: number
  max: number
  step: number
}
export const KEYWORD_FONT_SIZE_RANGE: EditorRange = { min: 1, max: 100, step: 1 }
export const KEYWORD_STROKE_RANGE: EditorRange = { min: 0, max: 100, step: 1 }
export const KEYWORD_SHADOW_OPACITY_RANGE: EditorRange = { min: 0, max: 1, step: 0.1 }
export const KEYWORD_SHADOW_BLUR_RANGE: EditorRange = { min: 0, max: 100, step: 1 }
export const KEYWORD_SHADOW_DISTANCE_RANGE: EditorRange = { min: 0, max: TEXT_RANGES.shadowDistance[1], step: 1 }
export const KEYWORD_SHADOW_ANGLE_RANGE: EditorRange = { min: -180, max: 180, step: 1 }

export function withKeywordStyleDefaults(style?: Partial<KeywordStyle> | null): KeywordStyle {
  const given = Object.entries(style ?? {}).filter(([, value]) => value !== undefined)
  return { ...DEFAULT_KEYWORD_STYLE, ...Object.fromEntries(given) }
}

export function subtitleSettingsOf(
  project: Pick<MixProject, 'subtitleSettings'>,
): SubtitleSettings & { keywordStyle: KeywordStyle } {
  const { mode, keywordStyle } = project.subtitleSettings ?? DEFAULT_SUBTITLE_SETTINGS
  return {
    mode: mode === 'keyword' ? mode : DEFAULT_SUBTITLE_SETTINGS.mode,
    keywordStyle: withKeywordStyleDefaults(keywordStyle),
  }
}
