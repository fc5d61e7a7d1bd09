// Draws a batch of variants that are all different, as long as there are enough choices.
import type { I18nKey, MessageValues } from '../../../i18n/translate'
import type { DubbedSource } from '../../../workbench/dubbing/dubbed-audio'
import { clampBgmVolume, clampExportCount, clampVoiceVolume } from '../document/export-config'
import type { EasyMixPreviewSession } from '../document/preview-session'
import type { EasyMixVariant } from './easy-mix-variant'
import { makeVariant, namesOf, type VariantSettings } from './make-variant'
import { choicesOf, countPossible, type DrawnVariant, drawVariant, signatureOf } from './variant-choices'

const ATTEMPTS_PER_VARIANT = 40
const DRIFT_WARNING_RATIO = 0.15

/** Put into words where it is shown: the language can change while the variants are there. */
export interface BatchWarning {
  key: I18nKey
  values?: MessageValues
}

export interface EasyMixBatch {
  variants: EasyMixVariant[]
  /** What the user should know of them. */
  warnings: BatchWarning[]
}

function drifts({ audioClips = [] }: EasyMixVariant, { shots }: DrawnVariant): boolean {
  const voices = audioClips.reduce((sum, { durationSeconds }) => sum + durationSeconds, 0)
  const wanted = shots.reduce((sum, { shot }) => sum + shot.seconds, 0)
  return Math.abs(voices - wanted) / wanted > DRIFT_WARNING_RATIO + 0.001
}

/** Variants that repeat others fill up a batch for which there are not enough choices. */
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
  const settings: VariantSettings = {
    originalVideoUrl: session.originalVideoUrl,
    showSubtitles: exportConfig.showSubtitles,
    voiceVolume: clampVoiceVolume(exportConfig.voiceVolume),
    bgmVolume: clampBgmVolume(exportConfig.bgmVolume),
  }
  const variants: EasyMixVariant[] = []
  const warnings: BatchWarning[] = []
  let isDrifting = false
  const taken = new Set<string>()
  for (let attempt = 0; attempt < wanted * ATTEMPTS_PER_VARIANT && variants.length < distinct; attempt++) {
    const drawn = drawVariant(shots, session, spoken)
    const signature = drawn && signatureOf(drawn)
    if (!signature || taken.has(signature)) continue
    taken.add(signature)
    const variant = makeVariant(drawn, variants.length + 1, settings)
    isDrifting ||= drifts(variant, drawn)
    variants.push(variant)
  }
  if (isDrifting) warnings.push({ key: 'easyMixBatch.warning.drift' })
  const skipped = session.shots.length - shots.length
  if (skipped && variants.length) warnings.push({ key: 'easyMixBatch.warning.skipped', values: { count: skipped } })
  const found = variants.length
  if (found && found < wanted) {
    for (let index = found; index < wanted; index++) {
      const again = variants[index % found] as EasyMixVariant
      variants.push({ ...again, ...namesOf(index + 1) })
    }
    warnings.push({ key: 'easyMixBatch.warning.repeated', values: { found, count: wanted } })
  }
  return { variants, warnings }
}
