// Draws a batch of films that are all different, as long as there are enough choices.
import { translate } from '../../../i18n/translate'
import type { DubbedSource } from '../../../workbench/dubbing/dubbed-audio'
import { clampBgmVolume, clampExportCount, clampVoiceVolume } from '../document/export-config'
import type { EasyMixPreviewSession } from '../document/preview-session'
import type { EasyMixVariant } from './easy-mix-variant'
import { type ChosenFilm, choicesOf, countPossible, drawFilm, signatureOf } from './film-choices'
import { type FilmSettings, makeFilm, namesOf } from './make-film'

const ATTEMPTS_PER_VARIANT = 40
const DRIFT_WARNING_RATIO = 0.15

export interface EasyMixBatch {
  variants: EasyMixVariant[]
  /** What the user should know of them. */
  warnings: string[]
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
