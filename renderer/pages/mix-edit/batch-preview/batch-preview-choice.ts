import { clamp } from '../../../../common/numbers'
import type { TtsVoice } from '../../../../common/records/voice'
import { fromChinese } from '../../../i18n/translate'
import { MAX_VARIANT_COUNT, MIN_VARIANT_COUNT } from '../../../model/variants/counts'
import type { BatchVoiceRequest } from '../../../shell/preview-tab'

export interface BatchPreviewChoice {
  variantCount: number
  voiceEnabled: boolean
  /** In the order of their choice; kept when the switch is off. */
  voiceIds: number[]
  voiceSpeeds: Record<number, number>
}

/** The most variants that may be asked for. A timeline without any combination still gives one. */
export const variantCap = (combinations = MAX_VARIANT_COUNT): number =>
  clamp(Math.round(combinations), MIN_VARIANT_COUNT, MAX_VARIANT_COUNT)

/** What a typed number means; anything that is none means all there are. */
export function variantCountOf(text: string, cap: number): number {
  const wanted = text.trim() === '' ? 0 : Number(text)
  return Number.isFinite(wanted) && wanted > 0 ? clamp(Math.round(wanted), MIN_VARIANT_COUNT, cap) : cap
}

export function matchingVoices(voices: readonly TtsVoice[], query: string): readonly TtsVoice[] {
  const wanted = query.trim().toLowerCase()
  return voices.filter(({ voiceName, sceneName }) =>
    `${voiceName ?? ''} ${fromChinese(sceneName ?? '')}`.toLowerCase().includes(wanted),
  )
}

export const voiceRequestOf = ({ voiceEnabled, voiceIds, voiceSpeeds }: BatchPreviewChoice): BatchVoiceRequest => ({
  enabled: voiceEnabled,
  voiceIds,
  speeds: voiceSpeeds,
})
