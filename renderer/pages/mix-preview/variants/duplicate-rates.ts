// How much the variants of a batch repeat one another. Computed in steps: a large batch has half a million pairs.
import { finiteOr } from '../../../../common/numbers'
import type { PreviewVariant, VariantSegment } from '../../../../common/records/variant'

/** In percent: how much a variant is like the others of its batch, on average. */
export interface DuplicateRate {
  overall: number
  video: number
  text: number
  voice: number
  bgm: number
  /** With how many others it was compared. */
  compared: number
}

export type DuplicateRates = ReadonlyMap<string, DuplicateRate>

export interface RankedVariants {
  variants: readonly PreviewVariant[]
  rates: DuplicateRates
}

export const DUPLICATE_WEIGHTS = { video: 0.9, text: 0.05, voice: 0.025, bgm: 0.025 } as const
const WEIGHTS = Object.values(DUPLICATE_WEIGHTS)
/** Marks a component that a pair can't be compared in. */
const ABSENT = -1

const thousandths = (value: number | undefined, missing: number) => Math.round(finiteOr(value, missing) * 1000)

export const segmentSignature = ({ materialId, url, playbackSpeed, sourceStart, durationSeconds }: VariantSegment) =>
  [
    materialId || url,
    `x${thousandths(playbackSpeed, 1)}`,
    `in${thousandths(sourceStart, 0)}`,
    `dur${thousandths(durationSeconds, 0)}`,
  ].join('|')

/** Texts as numbers from 1, so that comparing them costs nothing. 0 stands for none. */
class Numbering {
  readonly #numbers = new Map<string, number>()

  of(text: string): number {
    const known = this.#numbers.get(text)
    if (known) return known
    const number = this.#numbers.size + 1
    this.#numbers.set(text, number)
    return number
  }
}

interface Signature {
  /** What each slot shows, at the slot's own number. */
  slots: readonly number[]
  slotCount: number
  texts: readonly number[]
  voices: readonly number[]
  bgm: number
}

class Signatures {
  readonly #slotKeys = new Numbering()
  readonly #contents = new Numbering()

  #slotsOf({ segments }: PreviewVariant): number[] {
    const bySlot = new Map<string, string>()
    for (const [position, segment] of segments.entries()) {
      const key = segment.storyboardClipId || `slot-${position}`
      const before = bySlot.get(key)
      const signature = segmentSignature(segment)
      bySlot.set(key, before === undefined ? signature : `${before}>${signature}`)
    }
    const slots: number[] = []
    for (const [key, signature] of bySlot) slots[this.#slotKeys.of(key)] = this.#contents.of(signature)
    return Array.from(slots, (content) => content ?? 0)
  }

  of(variant: PreviewVariant): Signature {
    const { textClips, audioClips = [], bgmClips = [] } = variant
    const soundOf = (id: string, speed: number) => `${id}|x${thousandths(speed, 1)}`
    const slots = this.#slotsOf(variant)
    // A song that was cut is still one.
    const music = new Set(bgmClips.map(({ materialId, file, speed }) => soundOf(materialId || file, speed)))
    return {
      slots,
      slotCount: slots.filter(Boolean).length,
      texts: textClips.map(({ text }) => this.#contents.of(text.trim())),
      voices: audioClips.map(({ materialId, url, speed }) => this.#contents.of(soundOf(materialId || url, speed))),
      bgm: music.size ? this.#contents.of([...music].join('|')) : 0,
    }
  }
}

/** The share of identical slots among all slots of the two. */
function slotSimilarity(a: Signature, b: Signature): number {
  let shared = 0
  let matches = 0
  const length = Math.min(a.slots.length, b.slots.length)
  for (let slot = 0; slot < length; slot++) {
    const content = a.slots[slot]
    if (!content || !b.slots[slot]) continue
    shared++
    if (content === b.slots[slot]) matches++
  }
  const all = a.slotCount + b.slotCount - shared
  return all ? matches / all : ABSENT
}

function positionalSimilarity(a: readonly number[], b: readonly number[]): number {
  const length = Math.max(a.length, b.length)
  let matches = 0
  for (let position = 0; position < length; position++) if (a[position] === b[position]) matches++
  return length ? matches / length : ABSENT
}

/** In the order of the weights. Writes into `values`: half a million pairs must not leave as many lists behind. */
function compare(a: Signature, b: Signature, values: number[]): void {
  values[0] = slotSimilarity(a, b)
  values[1] = positionalSimilarity(a.texts, b.texts)
  values[2] = positionalSimilarity(a.voices, b.voices)
  values[3] = a.bgm || b.bgm ? Number(a.bgm === b.bgm) : ABSENT
}

class Average {
  #sum = 0
  count = 0

  add(value: number): void {
    this.#sum += value
    this.count++
  }

  /** With four decimals. */
  get percent(): number {
    return this.count ? Math.round((this.#sum / this.count) * 1e6) / 1e4 : 0
  }
}

/** By the id of the variant; empty for fewer than two. */
export function* computeDuplicateRates(variants: readonly PreviewVariant[]): Generator<void, DuplicateRates> {
  const signatures = new Signatures()
  const entries = variants.map((variant) => ({
    signature: signatures.of(variant),
    overall: new Average(),
    components: WEIGHTS.map(() => new Average()),
  }))
  const values: number[] = []
  for (const [index, first] of entries.entries()) {
    for (let other = index + 1; other < entries.length; other++) {
      const second = entries[other] as typeof first
      compare(first.signature, second.signature, values)
      let weighted = 0
      let weights = 0
      for (let component = 0; component < WEIGHTS.length; component++) {
        const value = values[component] as number
        if (value === ABSENT) continue
        weighted += (WEIGHTS[component] as number) * value
        weights += WEIGHTS[component] as number
        first.components[component]?.add(value)
        second.components[component]?.add(value)
      }
      if (!weights) continue
      first.overall.add(weighted / weights)
      second.overall.add(weighted / weights)
    }
    yield
  }
  return new Map(
    entries.flatMap(({ overall, components }, index) => {
      const [video = 0, text = 0, voice = 0, bgm = 0] = components.map(({ percent }) => percent)
      const rate: DuplicateRate = { overall: overall.percent, video, text, voice, bgm, compared: overall.count }
      return overall.count ? [[variants[index]?.id ?? '', rate] as const] : []
    }),
  )
}

/** The least repetitive variant comes first; ids and numbers follow the new order. */
export function* rankVariantsByDuplicateRate(variants: readonly PreviewVariant[]): Generator<void, RankedVariants> {
  const rates = yield* computeDuplicateRates(variants)
  if (rates.size === 0) return { variants, rates }
  const rateOf = ({ id }: PreviewVariant) => rates.get(id)?.overall ?? 0
  const ranked = variants.toSorted((a, b) => rateOf(a) - rateOf(b) || a.index - b.index)
  const idAt = (position: number) => `local-mix-${position + 1}`
  return {
    variants: ranked.map((variant, position) => ({ ...variant, id: idAt(position), index: position + 1 })),
    rates: new Map(
      ranked.flatMap(({ id }, position) => {
        const rate = rates.get(id)
        return rate ? [[idAt(position), rate] as const] : []
      }),
    ),
  }
}
