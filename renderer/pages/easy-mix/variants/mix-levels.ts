// What the user can still change on variants: how fast their voices speak, and how loud voices and music are.
import { clampBgmVolume, clampVoiceVolume } from '../document/export-config'
import type { EasyMixVariant } from './easy-mix-variant'
import { hasToLoop } from './make-variant'
import { clampEasyMixVoiceSpeed } from './voice-speed'

export interface MixLevels {
  voiceVolume: number
  bgmVolume: number
  /** Null leaves every variant its own. */
  voiceSpeed?: number | null
}

/** Pictures keep their speed: behind slower voices more of them is seen, or the last one is held. */
export function retimeEasyMixVariant(variant: EasyMixVariant, speed: number): EasyMixVariant {
  const voiceSpeed = clampEasyMixVoiceSpeed(speed)
  const scale = variant.voiceSpeed / voiceSpeed
  if (Math.abs(variant.voiceSpeed - voiceSpeed) < 0.001) return { ...variant, voiceSpeed }
  return {
    ...variant,
    voiceSpeed,
    durationSeconds: variant.durationSeconds * scale,
    segments: variant.segments.map((segment) => ({
      ...segment,
      timelineStart: segment.timelineStart * scale,
      durationSeconds: segment.durationSeconds * scale,
    })),
    textClips: variant.textClips.map((clip) => ({
      ...clip,
      timelineStart: clip.timelineStart * scale,
      timelineDuration: clip.timelineDuration * scale,
    })),
    audioClips: variant.audioClips?.map((clip) => ({
      ...clip,
      startSeconds: clip.startSeconds * scale,
      durationSeconds: clip.durationSeconds * scale,
      speed: voiceSpeed,
    })),
    bgmClips: variant.bgmClips?.map((clip) => {
      const timelineDuration = clip.timelineDuration * scale
      return { ...clip, timelineDuration, loop: hasToLoop(clip.sourceDuration, timelineDuration) }
    }),
  }
}

export function applyMixLevels(variant: EasyMixVariant, levels: MixLevels): EasyMixVariant {
  const { voiceSpeed } = levels
  const timed = typeof voiceSpeed === 'number' ? retimeEasyMixVariant(variant, voiceSpeed) : variant
  const [voiceVolume, bgmVolume] = [clampVoiceVolume(levels.voiceVolume), clampBgmVolume(levels.bgmVolume)]
  return {
    ...timed,
    audioClips: timed.audioClips?.map((clip) => ({ ...clip, volume: voiceVolume })),
    bgmClips: timed.bgmClips?.map((clip) => ({ ...clip, volume: bgmVolume })),
  }
}
