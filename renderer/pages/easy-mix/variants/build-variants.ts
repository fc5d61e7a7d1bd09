// Draws a batch of films from the shots: for each shot a text and a material, for each film a voice and its music.
import type { VariantAudioClip, VariantBgmClip, VariantTextClip } from '../../../../common/records/variant'
import { translate } from '../../../i18n/translate'
import type { DubbedSource } from '../../../workbench/dubbing/dubbed-audio'
import { clampBgmVolume, clampExportCount, clampVoiceVolume } from '../document/export-config'
import type { EasyMixPreviewSession } from '../document/preview-session'
import { type EasyMixBgm, type EasyMixLocalVideo, isPlayableLocalVideo } from '../document/records'
import { shotSeconds, shotVoiceTexts } from '../document/shot-texts'
import type { EasyMixVoiceSource } from '../document/voice-sources'
import { EASY_MIX_SUBTITLE_STYLE, type EasyMixVariant } from './easy-mix-variant'
import { fitShotVideo, originalVideoPiece, type ShotPiece } from './shot-video'
import { ttsKey } from './voice-jobs'
import { asrSpeechRate, autoVoiceSpeed, countSpokenChars, spokenSecondsInRange } from './voice-speed'

const ATTEMPTS_PER_VARIANT = 40
/** A voice that misses its shot by no more lets the shot keep its length. */
const PAUSE_WINDOW = 0.3
const SHORTEST_PAUSE = 0.05
const DRIFT_WARNING_RATIO = 0.15

/** A shot with everything that films choose from. */
interface ShotChoices {
  shotId: string
  startSeconds: number
  /** In the source video. */
  seconds: number
  texts: readonly { text: string; wantedSeconds: number }[]
  /** Empty where the source video is played. */
  materials: readonly EasyMixLocalVideo[]
}

interface ChosenShot {
  shot: ShotChoices
  text: string
  spoken: DubbedSource
  wantedSeconds: number
  material?: EasyMixLocalVideo
}

interface ChosenFilm {
  voice: EasyMixVoiceSource
  bgm?: EasyMixBgm
  shots: readonly ChosenShot[]
}

export interface EasyMixBatch {
  variants: EasyMixVariant[]
  /** What the user should know of them. */
  warnings: string[]
}

const drawFrom = <Value>(values: readonly Value[]): Value | undefined =>
  values[Math.floor(Math.random() * values.length)]

function choicesOf(session: EasyMixPreviewSession): ShotChoices[] {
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

/** How many films there can be without one that repeats another. */
const countPossible = (shots: readonly ShotChoices[], voices: number, music: number): number =>
  shots.reduce(
    (count, { texts, materials }) => count * texts.length * Math.max(1, materials.length),
    voices * Math.max(1, music),
  )

function drawFilm(
  shots: readonly ShotChoices[],
  { selectedVoiceSources, selectedBgms }: EasyMixPreviewSession,
  spoken: ReadonlyMap<string, DubbedSource>,
): ChosenFilm | undefined {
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

const signatureOf = ({ voice, bgm, shots }: ChosenFilm): string =>
  JSON.stringify([voice.key, bgm?.id, ...shots.flatMap(({ text, material }) => [text, material?.id])])

/** A near fit keeps the rhythm of the source video, after a much shorter voice there is only a breath. */
export function shotPause(voiceSeconds: number, shotSeconds: number): number {
  const rest = shotSeconds - voiceSeconds
  if (rest > PAUSE_WINDOW) return SHORTEST_PAUSE
  return Math.max(0, rest)
}

function musicClip({ id, url, durationSeconds }: EasyMixBgm, filmSeconds: number, volume: number): VariantBgmClip {
  const sourceDuration = Math.max(0.05, durationSeconds > 0 ? durationSeconds : filmSeconds)
  return {
    ...{ materialId: id, file: url, timelineStart: 0, timelineDuration: filmSeconds, sourceStart: 0, sourceDuration },
    ...{ muted: false, volume, speed: 1, loop: sourceDuration + 0.05 < filmSeconds },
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
const namesOf = (index: number) => ({ id: `easy-${index}-${Date.now()}`, index })

interface FilmSettings {
  originalVideoUrl: string
  showSubtitles: boolean
  voiceVolume: number
  bgmVolume: number
}

function makeFilm({ voice, bgm, shots }: ChosenFilm, index: number, settings: FilmSettings): EasyMixVariant {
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
      ...{ materialId: spoken.materialId, url: spoken.url, startSeconds: start, durationSeconds: voiceSeconds },
      ...{ sourceStart: 0, speed: voiceSpeed, volume: settings.voiceVolume },
    })
    if (settings.showSubtitles)
      textClips.push({
        ...{ id: `sub-${shot.shotId}`, text, timelineStart: start, timelineDuration: voiceSeconds },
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
        ...{ storyboardClipId: shot.shotId, playbackSpeed: piece.speed, muted: true, volume: 0 },
        // Frames are counted from here: rounded lengths would let the picture drift away from its voices.
        ...{ timelineStart: pieceStart, transitionSeconds: 0 },
      })
      pieceStart += piece.durationSeconds
    }
    start += slotSeconds
  }
  return {
    ...namesOf(index),
    ...{ durationSeconds: start, segments, textClips, audioClips },
    bgmClips: bgm?.url ? [musicClip(bgm, start, settings.bgmVolume)] : [],
    combination: { videoIndexes: [], voiceIndexes: [], bgmIndex: 0 },
    ...{ voiceName: voice.name, voiceSpeed, bgmName: bgm?.name },
  }
}

function drifts({ audioClips = [] }: EasyMixVariant, { shots }: ChosenFilm): boolean {
  const voices = audioClips.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0)
  const wanted = shots.reduce((sum, { shot }) => sum + shot.seconds, 0)
  return Math.abs(voices - wanted) / wanted > DRIFT_WARNING_RATIO + 0.001
}

/** Films that repeat others fill up a batch for which there are not enough choices. */
export function buildEasyMixVariants(
  session: EasyMixPreviewSession,
  spoken: ReadonlyMap<string, DubbedSource>,
): EasyMixBatch {
  const { exportConfig, selectedVoiceSources, selectedBgms } = session
  const shots = choicesOf(session)
  const wanted = clampExportCount(exportConfig.exportCount)
  const distinct = Math.min(
    wanted,
    shots.length && countPossible(shots, selectedVoiceSources.length, selectedBgms.length),
  )
  const settings: FilmSettings = {
    originalVideoUrl: session.originalVideoUrl,
    showSubtitles: exportConfig.showSubtitles,
    voiceVolume: clampVoiceVolume(exportConfig.voiceVolume),
    bgmVolume: clampBgmVolume(exportConfig.bgmVolume),
  }
  const variants: EasyMixVariant[] = []
  const warnings = new Set<string>()
  const taken = new Set<string>()
  for (let attempt = 0; attempt < wanted * ATTEMPTS_PER_VARIANT && variants.length < distinct; attempt++) {
    const film = drawFilm(shots, session, spoken)
    const signature = film && signatureOf(film)
    if (!signature || taken.has(signature)) continue
    taken.add(signature)
    const variant = makeFilm(film, variants.length + 1, settings)
    if (drifts(variant, film)) warnings.add(translate('easyMixBatch.warning.drift'))
    variants.push(variant)
  }
  const skipped = session.shots.length - shots.length
  if (skipped && variants.length) warnings.add(translate('easyMixBatch.warning.skipped', { count: skipped }))
  const found = variants.length
  if (found && found < wanted) {
    for (let index = found; index < wanted; index++) {
      const again = variants[index % found] as EasyMixVariant
      variants.push({ ...again, ...namesOf(index + 1) })
    }
    warnings.add(translate('easyMixBatch.warning.repeated', { found, count: wanted }))
  }
  return { variants, warnings: [...warnings] }
}
