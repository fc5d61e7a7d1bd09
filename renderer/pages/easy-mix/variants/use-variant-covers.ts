import { useEffect, useState } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { coverOf, MaterialCovers } from '../../../playback/variant-player/material-covers'
import type { VariantCover } from '../../../playback/variant-player/variant-cover'
import { useStore } from '../../../ui/store'

/** Variants that begin with a material show its cover; for the others a picture of the source video is grabbed. */
export function useVariantCovers(variants: readonly PreviewVariant[]): (variant: PreviewVariant) => VariantCover {
  const [covers] = useState(() => new MaterialCovers())
  useEffect(() => covers.want(variants.filter(({ segments }) => !segments[0]?.thumbnailUrl)), [covers, variants])
  const grabbed = useStore(covers, (state) => state)
  return (variant) => coverOf(variant, grabbed)
}
