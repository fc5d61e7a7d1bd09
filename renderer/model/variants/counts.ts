/*
 * Drops disabled clips, builds the combination space and multiplies its video radices; voices and
 * music do not enter the count, and a project without a space gives 0.
 */
import type { MixProject } from '../../../common/records/mix-project'
import { withoutDisabledClips } from '../document/clone'
import { productOf } from './combination'
import { buildCombinationSpace } from './space'

export const DEFAULT_MAX_VARIANTS = 200
export const MIN_VARIANT_COUNT = 1
export const MAX_VARIANT_COUNT = 1000

/** How many variants with different pictures a timeline offers, at most 1000. */
export function countPreviewCombinations(project: MixProject | null | undefined): number {
  const space = project && buildCombinationSpace(withoutDisabledClips(project), 'random')
  if (!space) return 0
  const pictures = productOf(space.radices.video)
  // Comparing as BigInt first keeps a huge product out of Number: 48 stays 48, 5000 becomes 1000.
  return pictures < BigInt(MAX_VARIANT_COUNT) ? Number(pictures) : MAX_VARIANT_COUNT
}
