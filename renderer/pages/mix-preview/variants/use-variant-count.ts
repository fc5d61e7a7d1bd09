import { useMemo } from 'react'
import { clamp } from '../../../../common/numbers'
import type { MixProject } from '../../../../common/records/mix-project'
import { countPreviewCombinations, MIN_VARIANT_COUNT } from '../../../model/variants/counts'

/** As many as were asked for, and never more than the project gives. */
export function useVariantCount(project: MixProject | undefined, asked: number | undefined): number {
  const most = useMemo(() => Math.max(MIN_VARIANT_COUNT, countPreviewCombinations(project)), [project])
  return asked === undefined ? most : clamp(Math.round(asked), MIN_VARIANT_COUNT, most)
}
