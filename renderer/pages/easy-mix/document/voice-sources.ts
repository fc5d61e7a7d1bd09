import type { TtsVoice } from '../../../../common/records/voice'
import { translate } from '../../../i18n/translate'
import type { EasyMixSelection } from './records'

export type VoiceSourceKey = `v:${number}` | `c:${string}`
export const catalogVoiceKey = (voiceId: number): VoiceSourceKey => `v:${voiceId}`
export const clonedVoiceKey = (id: string): VoiceSourceKey => `c:${id}`

/** A chosen voice as the variants need it: of the catalogue, or cloned. */
export interface EasyMixVoiceSource {
  key: VoiceSourceKey
  name: string
  voiceId?: number
  ossKey?: string
  userVoiceId?: number
}

type VoiceChoice = Pick<EasyMixSelection, 'selectedVoiceIds' | 'selectedCloneVoiceIds' | 'clonedVoices'>

export function easyMixVoiceSources(choice: VoiceChoice, catalogue: readonly TtsVoice[]): EasyMixVoiceSource[] {
  const names = new Map(catalogue.map(({ voiceId, voiceName }) => [voiceId, voiceName]))
  const cloned = new Map(choice.clonedVoices.map((voice) => [voice.id, voice]))
  return [
    ...choice.selectedVoiceIds.map((voiceId) => ({
      key: catalogVoiceKey(voiceId),
      name: names.get(voiceId) || translate('easyMix.audio.voiceNameFallback', { id: voiceId }),
      voiceId,
    })),
    ...choice.selectedCloneVoiceIds.flatMap((id) => {
      const voice = cloned.get(id)
      if (!voice) return []
      const { name, ossKey, userVoiceId } = voice
      return [{ key: clonedVoiceKey(id), name, ossKey, ...(userVoiceId && { userVoiceId }) }]
    }),
  ]
}
