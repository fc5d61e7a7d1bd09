// Synthesised speech as a voice clip: what it remembers of its making, and how long it speaks in a slot.
import type { MixClip, StoryboardSlot, TtsMediaMeta } from '../../../common/records/mix-project'
import { secondsToTicks } from '../units/time'

export interface SynthesizedAudio {
  audioUrl?: string
  localPath?: string
  /** Measured length of the audio in seconds. */
  durationSec: number
  clientUuid: string
  voiceId?: number
  userVoiceId?: number
  ossKey?: string
  voiceName?: string
  audioExpireTime?: string
}

type SpokenLength = Pick<
  MixClip,
  | 'speed'
  | 'timelineStart'
  | 'timelineDuration'
  | 'sourceStart'
  | 'sourceDuration'
  | 'sourceTotalDuration'
  | 'placementMaxDuration'
>

/** From the slot's start, as much of the audio as fits into the slot at the speed. */
export function spokenLength(slot: StoryboardSlot, { durationSec }: SynthesizedAudio, speed: number): SpokenLength {
  const fitting = Math.round(slot.timelineDuration * speed)
  const sourceTotalDuration = durationSec > 0 ? Math.max(1, secondsToTicks(durationSec)) : fitting
  const sourceDuration = Math.max(1, Math.min(sourceTotalDuration, fitting))
  const timelineDuration = Math.max(1, Math.min(slot.timelineDuration, Math.round(sourceDuration / speed)))
  return {
    speed,
    timelineStart: slot.timelineStart,
    timelineDuration,
    sourceStart: 0,
    sourceDuration,
    sourceTotalDuration,
    placementMaxDuration: timelineDuration,
  }
}

const isKnown = (value: unknown): boolean => value !== undefined && value !== null && value !== ''

/** The text that a voice clip keeps in its `mediaMeta`. */
export const ttsMetaText = (meta: TtsMediaMeta): string =>
  JSON.stringify({ tts: Object.fromEntries(Object.entries(meta).filter(([, value]) => isKnown(value))) })

export const VOICE_LABEL = '口播配音'

export function voiceFields(audio: SynthesizedAudio, sourceText: string, spoken: SpokenLength): Partial<MixClip> {
  const { clientUuid, voiceId, userVoiceId, ossKey, voiceName, audioExpireTime, localPath } = audio
  return {
    ...(clientUuid && { assetId: clientUuid }),
    mediaUrl: audio.audioUrl || localPath,
    secondaryLabel: voiceName || VOICE_LABEL,
    mediaMeta: ttsMetaText({
      clientUuid,
      voiceId,
      userVoiceId,
      ossKey,
      voiceName,
      sourceText,
      audioExpireTime,
      localPath,
    }),
    ...spoken,
  }
}
