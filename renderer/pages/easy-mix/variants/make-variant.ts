// Lays the choices of one variant on its timeline: the voices say how long everything takes. Seconds.
import type { VariantAudioClip, VariantBgmClip, VariantTextClip } from '../../../../common/records/variant'
import type { EasyMixBgm, EasyMixLocalVideo } from '../document/records'
import { EASY_MIX_SUBTITLE_STYLE, type EasyMixVariant } from './easy-mix-variant'
import { fitShotVideo, originalVideoPiece, type ShotPiece } from './shot-video'
import type { ChosenShot, DrawnVariant } from './variant-choices'
import { autoVoiceSpeed } from './voice-speed'

/** A voice that misses its shot by no more lets the shot keep its length. */
const PAUSE_WINDOW = 0.3
const SHORTEST_PAUSE = 0.05

/** A near fit keeps the rhythm of the source video, after a much shorter voice there is only a breath. */
export function shotPause(voiceSeconds: number, shotSeconds: number): number {
  const rest = shotSeconds - voiceSeconds
  if (rest > PAUSE_WINDOW) return SHORTEST_PAUSE
  return Math.max(0, rest)
}

/** Music that is too short begins again. */
export const hasToLoop = (sourceSeconds: number, neededSeconds: number): boolean => sourceSeconds + 0.05 < neededSeconds

function musicClip(
  { id, url, name, durationSeconds }: EasyMixBgm,
  neededSeconds: number,
  volume: number,
): VariantBgmClip {
  const sourceDuration = Math.max(0.05, durationSeconds > 0 ? durationSeconds : neededSeconds)
  return {
    materialId: id,
    file: url,
    timelineStart: 0,
    timelineDuration: neededSeconds,
    sourceStart: 0,
    sourceDuration,
    name,
    muted: false,
    volume,
    speed: 1,
    loop: hasToLoop(sourceDuration, neededSeconds),
  }
}

/** Covers are made from what the chosen material shows; those of the source video have to be grabbed. */
function picturesOf(material: EasyMixLocalVideo | undefined) {
  const spriteUrl = material?.spriteUrl?.trim()
  const coverUrl = material?.coverUrl?.trim()
  return {
    ...(coverUrl && coverUrl !== spriteUrl && { thumbnailUrl: coverUrl }),
    ...(spriteUrl && { previewSpriteUrl: spriteUrl, spriteSheetUrls: [spriteUrl] }),
    ...(material?.indexJson && { spriteIndexJson: material.indexJson }),
  }
}

/** A later batch has other ids for the same numbers. */
export const namesOf = (index: number) => ({ id: `easy-${index}-${Date.now()}`, index })

export interface VariantSettings {
  originalVideoUrl: string
  showSubtitles: boolean
  voiceVolume: number
  bgmVolume: number
}

export function makeVariant(
  { voice, bgm, shots }: DrawnVariant,
  index: number,
  settings: VariantSettings,
): EasyMixVariant {
  const sumOf = (length: (shot: ChosenShot) => number) => shots.reduce((sum, shot) => sum + length(shot), 0)
  const voiceSpeed = autoVoiceSpeed(
    sumOf(({ spoken }) => spoken.durationSeconds),
    sumOf(({ wantedSeconds }) => wantedSeconds),
  )
  const segments: EasyMixVariant['segments'] = []
  const textClips: VariantTextClip[] = []
  const audioClips: VariantAudioClip[] = []
  let start = 0
  for (const { shot, text, spoken, material } of shots) {
    const voiceSeconds = spoken.durationSeconds / voiceSpeed
    const slotSeconds = voiceSeconds + shotPause(voiceSeconds, shot.seconds)
    audioClips.push({
      materialId: spoken.materialId,
      url: spoken.url,
      startSeconds: start,
      durationSeconds: voiceSeconds,
      sourceStart: 0,
      speed: voiceSpeed,
      volume: settings.voiceVolume,
    })
    if (settings.showSubtitles)
      textClips.push({
        id: `sub-${shot.shotId}`,
        text,
        timelineStart: start,
        timelineDuration: voiceSeconds,
        style: { ...EASY_MIX_SUBTITLE_STYLE },
        // Its own layout finds the size.
        box: { widthPercent: 0, heightPercent: 0 },
      })
    const pieces: readonly ShotPiece[] = material
      ? fitShotVideo(slotSeconds, material, shot.materials)
      : [originalVideoPiece(settings.originalVideoUrl, shot.startSeconds, slotSeconds)]
    const pictures = picturesOf(material)
    let pieceStart = start
    for (const piece of pieces) {
      segments.push({
        ...piece,
        ...pictures,
        storyboardClipId: shot.shotId,
        playbackSpeed: piece.speed,
        muted: true,
        volume: 0,
        // Frames are counted from here: rounded lengths would let the picture drift away from its voices.
        timelineStart: pieceStart,
        transitionSeconds: 0,
      })
      pieceStart += piece.durationSeconds
    }
    start += slotSeconds
  }
  return {
    ...namesOf(index),
    durationSeconds: start,
    segments,
    textClips,
    audioClips,
    bgmClips: bgm?.url ? [musicClip(bgm, start, settings.bgmVolume)] : [],
    combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 },
    voiceName: voice.name,
    voiceSpeed,
    bgmName: bgm?.name,
  }
}
