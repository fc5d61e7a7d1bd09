// What the variants of a batch choose from: a text and a material for each shot, one voice and its music.
import type { DubbedSource } from '../../../workbench/dubbing/dubbed-audio'
import type { EasyMixPreviewSession } from '../document/preview-session'
import { type EasyMixBgm, type EasyMixLocalVideo, isPlayableLocalVideo } from '../document/records'
import { shotSeconds, shotVoiceTexts } from '../document/shot-texts'
import type { EasyMixVoiceSource } from '../document/voice-sources'
import { ttsKey } from './voice-jobs'
import { asrSpeechRate, countSpokenChars, spokenSecondsInRange } from './voice-speed'

/** A shot with everything that variants choose from. */
export interface ShotChoices {
  shotId: string
  startSeconds: number
  /** In the source video. */
  seconds: number
  texts: readonly { text: string; wantedSeconds: number }[]
  /** Empty where the source video is played. */
  materials: readonly EasyMixLocalVideo[]
}

export interface ChosenShot {
  shot: ShotChoices
  text: string
  spoken: DubbedSource
  wantedSeconds: number
  material?: EasyMixLocalVideo
}

export interface DrawnVariant {
  voice: EasyMixVoiceSource
  bgm?: EasyMixBgm
  shots: readonly ChosenShot[]
}

const drawFrom = <Value>(values: readonly Value[]): Value | undefined =>
  values[Math.floor(Math.random() * values.length)]

export function choicesOf(session: EasyMixPreviewSession): ShotChoices[] {
  const { asrJson, localByShot, useOriginalVideoByShot } = session
  const rate = asrSpeechRate(asrJson)
  return session.shots.flatMap((shot) => {
    const usesOriginal = useOriginalVideoByShot[shot.shotId] === true
    const materials = usesOriginal ? [] : (localByShot[shot.shotId] ?? []).filter(isPlayableLocalVideo)
    if (!usesOriginal && !materials.length) return []
    const wantedFor = (text: string) => {
      const characters = countSpokenChars(text)
      return rate > 0 && characters > 0 ? characters / rate : spokenSecondsInRange(asrJson, shot)
    }
    return {
      shotId: shot.shotId,
      startSeconds: Math.max(0, shot.startMs / 1000),
      seconds: shotSeconds(shot),
      texts: shotVoiceTexts(shot).map((text) => ({ text, wantedSeconds: wantedFor(text) })),
      materials,
    }
  })
}

/** How many variants there can be without one that repeats another. */
export const countPossible = (shots: readonly ShotChoices[], voices: number, music: number): number =>
  shots.reduce(
    (count, { texts, materials }) => count * texts.length * Math.max(1, materials.length),
    voices * Math.max(1, music),
  )

export function drawVariant(
  shots: readonly ShotChoices[],
  { selectedVoiceSources, selectedBgms }: EasyMixPreviewSession,
  spoken: ReadonlyMap<string, DubbedSource>,
): DrawnVariant | undefined {
  const voice = drawFrom(selectedVoiceSources)
  if (!voice) return undefined
  const chosen: ChosenShot[] = []
  for (const shot of shots) {
    const drawn = drawFrom(shot.texts)
    const sound = drawn && spoken.get(ttsKey(shot.shotId, voice, drawn.text))
    if (!sound) return undefined
    chosen.push({ shot, ...drawn, spoken: sound, material: drawFrom(shot.materials) })
  }
  return { voice, bgm: drawFrom(selectedBgms), shots: chosen }
}

export const signatureOf = ({ voice, bgm, shots }: DrawnVariant): string =>
  JSON.stringify([voice.key, bgm?.id, ...shots.flatMap(({ text, material }) => [text, material?.id])])
