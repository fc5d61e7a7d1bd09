import { newClientUuid } from '../../voice/tts-client'

/** One sentence in one voice, for all films that use the two together. */
export interface DubbingRequest {
  key: string
  clientUuid: string
  voiceId: number
  text: string
}

export const dubbingKey = (voiceId: number, text: string): string => `${voiceId}|${text}`

export const distinctVoiceIds = (voiceIds: readonly number[]): number[] => [
  ...new Set(voiceIds.filter((id) => Number.isFinite(id))),
]

export function buildDubbingRequests(texts: readonly string[], voiceIds: readonly number[]): DubbingRequest[] {
  const voices = distinctVoiceIds(voiceIds)
  const sentences = new Set(texts.map((text) => text.trim()).filter(Boolean))
  return [...sentences].flatMap((text) =>
    voices.map((voiceId) => ({ key: dubbingKey(voiceId, text), clientUuid: newClientUuid(), voiceId, text })),
  )
}
