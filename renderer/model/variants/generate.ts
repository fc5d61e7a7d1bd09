import { finiteOr } from '../../../common/numbers'
import type { MixProject, MixSettings } from '../../../common/records/mix-project'
import type { PreviewVariant } from '../../../common/records/variant'
import { withoutDisabledClips } from '../document/clone'
import { mixSettingsOf } from '../document/mix-settings'
import { VariantAssembler } from './assemble'
import { chooseVariants } from './choices'
import { DEFAULT_MAX_VARIANTS, MIN_VARIANT_COUNT } from './counts'
import { buildCombinationSpace } from './space'

export interface VariantOptions extends Partial<MixSettings> {
  maxVariants?: number
  /** Another whole number gives another choice. */
  salt?: number
}

/** A batch of films from a timeline. The same project and options give the same batch on every machine. */
export const generatePreviewVariants = (
  project: MixProject | null | undefined,
  options?: VariantOptions,
): PreviewVariant[] => [...eachPreviewVariant(project, options)]

/** The same batch, for callers that let their page draw in between. */
export function* eachPreviewVariant(
  project: MixProject | null | undefined,
  { maxVariants = DEFAULT_MAX_VARIANTS, salt = 0, ...overrides }: VariantOptions = {},
): Generator<PreviewVariant, void> {
  if (!project) return
  const enabled = withoutDisabledClips(project)
  const own = mixSettingsOf(enabled)
  const settings = {
    compositionMode: overrides.compositionMode ?? own.compositionMode,
    voiceRule: overrides.voiceRule ?? own.voiceRule,
  }
  const space = buildCombinationSpace(enabled, settings.voiceRule)
  if (!space) return
  const assembler = new VariantAssembler(enabled, space, settings.compositionMode)
  const wanted = Math.max(MIN_VARIANT_COUNT, Math.round(finiteOr(maxVariants, DEFAULT_MAX_VARIANTS)))
  for (const [position, choice] of chooseVariants(enabled.id, space, settings, wanted, salt).entries()) {
    const variant = assembler.assemble(choice, position + 1)
    if (variant) yield variant
  }
}
