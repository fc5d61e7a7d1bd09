import type { CoverFrameItem } from '../../../common/records/compose'
import type { PreviewVariant, VariantSegment } from '../../../common/records/variant'
import { Store } from '../../ui/store'
import { LATER_PICTURES_MS } from '../engine/media-failure'
import { materialCoverKey, resolveVariantCover, type VariantCover, variantCoverTime } from './variant-cover'

/** Frames that are asked for together. */
export const COVER_BATCH_SIZE = 8

export interface GrabbedCovers {
  /** Addresses by their cover key. */
  covers: ReadonlyMap<string, string>
  failures: ReadonlySet<string>
}

/** Until its own frame is there, a variant shows the picture of its first material. */
export const coverOf = (variant: PreviewVariant, { covers, failures }: GrabbedCovers): VariantCover =>
  resolveVariantCover(variant, {
    materialCovers: covers,
    materialCoverFailures: failures,
    materialCoverReady: true,
  })

function segmentItem(index: number, segment: VariantSegment): CoverFrameItem | undefined {
  const { materialId, url, sourceStart, sourceDuration } = segment
  if (!url) return undefined
  const key = materialCoverKey(materialId, index, sourceStart)
  return { key, url, atSeconds: variantCoverTime(sourceStart, index, sourceDuration), materialId }
}

/** Variants with the same beginning share their cover. */
const coverItemOf = ({ index, coverUrl, segments: [first] }: PreviewVariant) =>
  coverUrl || !first ? undefined : segmentItem(index, first)

/** Has frames of the materials grabbed for the cards that are seen: a few at a time, and none twice in a row. */
export class MaterialCovers extends Store<GrabbedCovers> {
  #wanted: readonly CoverFrameItem[] = []
  readonly #settled = new Set<string>()
  /** When they were last asked for in vain. */
  readonly #failedAt = new Map<string, number>()
  #isBusy = false

  constructor() {
    super({ covers: new Map(), failures: new Set() })
  }

  /** Takes the place of what was wanted before; those under way still arrive. Of one variant all shots are seen. */
  want(variants: readonly PreviewVariant[], opened?: PreviewVariant): void {
    const shots = opened?.segments.flatMap((segment) => segmentItem(opened.index, segment) ?? []) ?? []
    const items = [...variants.flatMap((variant) => coverItemOf(variant) ?? []), ...shots]
    this.#wanted = [...new Map(items.map((item) => [item.key, item])).values()]
    this.#forgiveFailures()
    if (!this.#isBusy) void this.#work()
  }

  #forgiveFailures(): void {
    for (const [key, at] of this.#failedAt) {
      if (performance.now() - at < LATER_PICTURES_MS) continue
      this.#failedAt.delete(key)
      this.#settled.delete(key)
    }
  }

  async #work(): Promise<void> {
    this.#isBusy = true
    for (let batch = this.#next(); batch.length; batch = this.#next()) {
      const { frames } = await window.timeline.requestMaterialCovers({ items: batch }).catch(() => ({ frames: [] }))
      const found = new Map(frames.filter(({ coverUrl }) => coverUrl).map(({ key, coverUrl }) => [key, coverUrl]))
      for (const { key } of batch) this.#settled.add(key)
      const { covers, failures } = this.state
      const failed = batch.map(({ key }) => key).filter((key) => !found.has(key))
      for (const key of failed) this.#failedAt.set(key, performance.now())
      this.set({
        covers: new Map([...covers, ...found]),
        ...(failed.length && { failures: new Set([...failures, ...failed]) }),
      })
    }
    this.#isBusy = false
  }

  #next(): CoverFrameItem[] {
    return this.#wanted.filter(({ key }) => !this.#settled.has(key)).slice(0, COVER_BATCH_SIZE)
  }
}
