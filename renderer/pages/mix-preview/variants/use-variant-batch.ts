import { useEffect, useState } from 'react'
import type { MixProject } from '../../../../common/records/mix-project'
import { loadFontsOf } from '../../../ui/theme/load-fonts'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { Dubbing } from '../dubbing/use-dubbing'
import type { RankedVariants } from './duplicate-rates'
import { inSlices } from './in-slices'
import { makeBatch } from './make-batch'

export interface VariantBatch extends RankedVariants {
  /** Another one for every batch. */
  number: number
}

const NO_VARIANTS: RankedVariants = { variants: [], rates: new Map() }

export interface VariantBatchOptions {
  project: MixProject | undefined
  count: number
  /** The variants are made anew whenever it changes. */
  generation: number
  dubbing: Dubbing
  /** After every generation, also of none. */
  onReady: () => void
}

/** The films of the page. While others are made it keeps those that it has, unless their voices are still to come. */
export function useVariantBatch(options: VariantBatchOptions) {
  const { count, generation, dubbing } = options
  const { toastError } = useToast()
  const [batch, setBatch] = useState<VariantBatch>({ ...NO_VARIANTS, number: 0 })
  const [isBuilding, setBuilding] = useState(true)
  const latest = useLatest(options)

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a hand-over makes other films, not every edit
  useEffect(() => {
    const show = (made: RankedVariants) => setBatch(({ number }) => ({ ...made, number: number + 1 }))
    setBuilding(true)
    if (!dubbing.isReady) return show(NO_VARIANTS)
    const stop = new AbortController()
    const build = async () => {
      const { project, dubbing } = latest.current
      if (project) await loadFontsOf(project)
      return inSlices(makeBatch(project, count, dubbing.spoken), stop.signal)
    }
    build()
      .catch((failure: unknown) => {
        if (!stop.signal.aborted) toastError(failure)
        return NO_VARIANTS
      })
      .then((made) => {
        if (stop.signal.aborted) return
        show(made)
        setBuilding(false)
        latest.current.onReady()
        latest.current.dubbing.tellEnd()
      })
    return () => stop.abort()
  }, [generation, count, dubbing.isReady, latest, toastError])

  return { batch, isBuilding }
}
