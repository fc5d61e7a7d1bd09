// From a project to the films that the page shows, in steps.
import type { MixProject } from '../../../../common/records/mix-project'
import type { PreviewVariant } from '../../../../common/records/variant'
import { voiceSpeedFromMap } from '../../../model/tidy/voice-speed'
import { shiftFarVariants } from '../../../model/variants/far-variants'
import { eachPreviewVariant } from '../../../model/variants/generate'
import type { VoiceRequest } from '../../../shell/preview-tab'
import type { DubbedSources } from '../../../workbench/dubbing/run-dubbing'
import { assignVoices, buildVoicePool, KEEP_NARRATION_VOICE } from '../dubbing/assign-voices'
import { dubbedClips } from '../dubbing/dubbed-clips'
import { type RankedVariants, rankVariantsByDuplicateRate } from './duplicate-rates'

export interface BatchDubbing {
  request: VoiceRequest
  sources: DubbedSources
  /** The project with its shots fitted to the voices. */
  tidied: MixProject
}

/** What a variant consists of, whatever its number: its choices, and the video that each shot begins with. */
const combinationKey = ({ combination, segments }: PreviewVariant): string => {
  const { videoIndexes, voiceIndexes, bgmIndex } = combination
  const beginnings = segments.filter(
    ({ storyboardClipId }, index) => storyboardClipId !== segments[index - 1]?.storyboardClipId,
  )
  const pictures = beginnings.map(({ storyboardClipId, materialId }) => [storyboardClipId, materialId])
  return JSON.stringify([videoIndexes, voiceIndexes, bgmIndex, pictures])
}

function* generate(project: MixProject | undefined, count: number): Generator<void, PreviewVariant[]> {
  const variants: PreviewVariant[] = []
  for (const variant of eachPreviewVariant(project, { maxVariants: count })) {
    variants.push(variant)
    yield
  }
  return variants
}

/** The same films from the tidied project; none when it gives others. */
function* tidiedVariants(
  { tidied }: BatchDubbing,
  variants: readonly PreviewVariant[],
): Generator<void, ReadonlyMap<string, PreviewVariant>> {
  const found = new Map((yield* generate(tidied, variants.length)).map((variant) => [combinationKey(variant), variant]))
  const isSameBatch = found.size === variants.length && variants.every((variant) => found.has(combinationKey(variant)))
  return isSameBatch ? found : new Map()
}

function* dub(
  project: MixProject,
  variants: readonly PreviewVariant[],
  dubbing: BatchDubbing,
): Generator<void, readonly PreviewVariant[]> {
  const { request, sources } = dubbing
  const { voiceIds, speeds } = request.config
  const voiceAt = assignVoices(buildVoicePool(voiceIds, sources), `${project.id}|${request.id}`)
  const tidied = dubbing.tidied === project ? new Map() : yield* tidiedVariants(dubbing, variants)
  const fitted = variants.map((variant, position): PreviewVariant => {
    const other = voiceAt(position) === KEEP_NARRATION_VOICE ? undefined : tidied.get(combinationKey(variant))
    const { id, index, combination } = variant
    return other ? { ...other, id, index, combination } : variant
  })
  const dubbed: PreviewVariant[] = []
  for (const [position, variant] of shiftFarVariants(fitted).entries()) {
    const voice = voiceAt(position)
    const isDubbed = voice !== KEEP_NARRATION_VOICE
    const audioClips = isDubbed && dubbedClips(variant, voice, voiceSpeedFromMap(speeds, voice), sources)
    dubbed.push(audioClips ? { ...variant, audioClips } : variant)
    yield
  }
  return dubbed
}

export function* makeBatch(
  project: MixProject | undefined,
  count: number,
  dubbing: BatchDubbing | undefined,
): Generator<void, RankedVariants> {
  const { variants, rates } = yield* rankVariantsByDuplicateRate(yield* generate(project, count))
  const shown = project && dubbing && variants.length ? yield* dub(project, variants, dubbing) : undefined
  return { variants: shown ?? shiftFarVariants(variants), rates }
}
