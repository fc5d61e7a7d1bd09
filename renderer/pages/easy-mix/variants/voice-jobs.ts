// Which sentences have to be spoken for a batch of variants, each one once for all that say it in the same voice.
import { newClientUuid } from '../../../voice/tts-client'
import type { EasyMixVoiceSource } from '../document/voice-sources'

export interface TtsJob {
  /** Under which variants find the spoken sentence. */
  key: string
  clientUuid: string
  shotId: string
  voice: EasyMixVoiceSource
  text: string
}

export const ttsKey = (shotId: string, voice: EasyMixVoiceSource, text: string): string =>
  `${shotId}|${voice.key}|${text}`

export interface VoicedShot {
  shotId: string
  /** One of them is read in each variant. */
  texts: readonly string[]
}

export function buildEasyMixTtsJobs(shots: readonly VoicedShot[], voices: readonly EasyMixVoiceSource[]): TtsJob[] {
  const jobs = new Map<string, TtsJob>()
  for (const { shotId, texts } of shots)
    for (const text of texts)
      for (const voice of voices) {
        const key = ttsKey(shotId, voice, text)
        if (!jobs.has(key)) jobs.set(key, { key, clientUuid: newClientUuid(), shotId, voice, text })
      }
  return [...jobs.values()]
}
