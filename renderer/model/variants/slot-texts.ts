// The texts that may be seen in a slot. Variants show the same ones again and again: each is measured once for a batch.
import type { MixClip } from '../../../common/records/mix-project'
import type { KeywordPaint, VariantTextClip } from '../../../common/records/variant'
import { compareClips } from '../document/lookup'
import type { SlotChoice } from './choices'
import type { ShownText } from './shown-texts'
import { layoutText } from './text-layout'

export interface SlotText {
  clip: MixClip
  layout: VariantTextClip
}

export class SlotTexts {
  readonly #fixedTexts: readonly ShownText[]
  readonly #paint: KeywordPaint | undefined
  readonly #layouts = new Map<MixClip, VariantTextClip>()
  readonly #lists = new Map<string, readonly SlotText[]>()

  constructor(fixedTexts: readonly ShownText[], paint: KeywordPaint | undefined) {
    this.#fixedTexts = fixedTexts
    this.#paint = paint
  }

  #withLayout(clip: MixClip, isSpoken: boolean): SlotText {
    const known = this.#layouts.get(clip)
    if (known) return { clip, layout: known }
    const layout = layoutText(clip.name, clip.textStyle, this.#paint)
    if (!isSpoken) layout.noDubbing = true
    this.#layouts.set(clip, layout)
    return { clip, layout }
  }

  /** In the order in which they lie over each other. */
  of({ storyboard, voice }: SlotChoice, place: number, textGroupId: string | undefined): readonly SlotText[] {
    const key = JSON.stringify([place, voice.groupId, textGroupId])
    const known = this.#lists.get(key)
    if (known) return known
    const isHere = ({ clip, textGroupId: group }: ShownText) =>
      (!group || group === textGroupId) &&
      (!storyboard || !clip.storyboardClipId || clip.storyboardClipId === storyboard.id)
    const texts = [
      ...voice.textClips.map((clip) => this.#withLayout(clip, true)),
      ...this.#fixedTexts
        .filter(isHere)
        .map(({ clip, voiceGroupId }) => this.#withLayout(clip, !storyboard && !!voiceGroupId)),
    ].sort((a, b) => compareClips(a.clip, b.clip))
    this.#lists.set(key, texts)
    return texts
  }
}
