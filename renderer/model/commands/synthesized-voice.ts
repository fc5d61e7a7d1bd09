// Synthesised speech as a voice clip: what it remembers of its making, and how long it speaks in a slot.
import type { MixClip, StoryboardSlot, TtsMediaMeta } from '../../../common/records/mix-project'
import { setPlacementLimit } from '../document/edit'
import { measuredTicks } from '../document/time'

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

/** The text that a voice clip keeps in its `mediaMeta`. */
export const ttsMetaText = (tts: TtsMediaMeta): string => JSON.stringify({ tts })

export const VOICE_LABEL = '口播配音'

/**
 * Lets a voice clip speak the audio from the slot's start, as much of it as fits into the slot at the speed. Changes the
 * clip.
 */
export function speakInSlot(
  clip: MixClip,
  slot: StoryboardSlot,
  audio: SynthesizedAudio,
  sourceText: string,
  speed: number,
): void {
  const fitting = Math.round(slot.timelineDuration * speed)
  clip.sourceTotalDuration = measuredTicks(audio.durationSec) ?? fitting
  clip.sourceStart = 0
  clip.sourceDuration = Math.max(1, Math.min(clip.sourceTotalDuration, fitting))
  clip.speed = speed
  clip.timelineStart = slot.timelineStart
  clip.timelineDuration = Math.max(1, Math.min(slot.timelineDuration, Math.round(clip.sourceDuration / speed)))
  setPlacementLimit(clip, clip.timelineDuration)

  const { clientUuid, voiceId, userVoiceId, ossKey, voiceName, audioExpireTime, localPath } = audio
  clip.assetId = clientUuid || clip.id
  clip.mediaUrl = audio.audioUrl || localPath
  clip.mediaMeta = ttsMetaText({
    clientUuid,
    voiceId,
    userVoiceId,
    ossKey: ossKey || undefined,
    voiceName: voiceName || undefined,
    sourceText,
    audioExpireTime: audioExpireTime || undefined,
    localPath: localPath || undefined,
  })
}
