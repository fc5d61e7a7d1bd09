// Lays out one variant: its pictures one after the other, and with each what the timeline has there.
import type { MixClip, MixProject, MixSettings } from '../../../common/records/mix-project'
import type {
  PreviewVariant,
  VariantAudioClip,
  VariantSegment,
  VariantStickerClip,
  VariantTextClip,
} from '../../../common/records/variant'
import { normalizeTransition } from '../../../common/transitions'
import { originalVideoClipIds, originalVoiceGroupIds } from '../document/queries'
import { subtitleSettingsOf } from '../document/subtitle-settings'
import { resolveKeywordStyle } from '../text/keyword-paint'
import type { CandidateGroup } from './candidates'
import type { SlotChoice, VariantChoice } from './choices'
import { type CompositeClips, compositeClipsOf } from './composite'
import { placeStickers, placeTexts, placeVoice } from './place-clips'
import { type SlotSegment, slotSegments } from './segments'
import { cumulativeStarts, sequenceDuration, transitionDurations } from './sequence'
import { SlotTexts } from './slot-texts'
import type { CombinationSpace } from './space'
import { type VoiceSlotSource, voiceExtentTicks } from './voice-options'

/**
 * The constructor works out what holds for the whole batch, and assemble then runs once per
 * choice. Project and space must not change in between, since texts, composite clips and segments
 * are kept from one variant to the next.
 */
export class VariantAssembler {
  readonly #texts: SlotTexts
  readonly #stickerClips: readonly MixClip[]
  readonly #composite: CompositeClips
  readonly #originalVoiceGroups: ReadonlySet<string>
  readonly #originalVideoClips: ReadonlySet<string>
  readonly #isFittedToVoice: boolean
  /** The same pictures under the same voice come again in many variants. */
  readonly #segments = new Map<CandidateGroup, Map<VoiceSlotSource, SlotSegment[]>>()

  constructor(project: MixProject, space: CombinationSpace, compositionMode: MixSettings['compositionMode']) {
    const subtitles = subtitleSettingsOf(project)
    // Slot texts and composite texts get the same paint, so keywords look alike in both; outside
    // keyword mode there is none.
    const paint = subtitles.mode === 'keyword' ? resolveKeywordStyle(subtitles.keywordStyle) : undefined
    this.#texts = new SlotTexts(space.fixedTexts, paint)
    this.#stickerClips = space.stickerClips
    this.#composite = compositeClipsOf(project, paint)
    this.#originalVoiceGroups = originalVoiceGroupIds(project)
    this.#originalVideoClips = originalVideoClipIds(project)
    this.#isFittedToVoice = compositionMode === 'voice'
  }

  #segmentsOf({ storyboard, pictures, voice }: SlotChoice): SlotSegment[] {
    // Both maps go by object identity, which works because choices hand on the space's own groups
    // and voices; copies would miss the cache. The slot needs no part in the key, as a candidate
    // group is built for a single slot.
    const byVoice = this.#segments.get(pictures) ?? new Map<VoiceSlotSource, SlotSegment[]>()
    this.#segments.set(pictures, byVoice)
    const known = byVoice.get(voice)
    // Several variants share this array, so its segments must not be changed; assemble copies each
    // one before it adds times.
    if (known) return known
    const voiceTicks = this.#isFittedToVoice && storyboard ? voiceExtentTicks(voice, storyboard) : 0
    // The video's own sound would speak along with the voice that was taken from it.
    const isOwnVoice = this.#originalVoiceGroups.has(voice.groupId)
    // Sound the user has set by hand stays, even under the voice taken from the same video.
    const isSilenced = (clip: MixClip) =>
      isOwnVoice && this.#originalVideoClips.has(clip.id) && !clip.audioManualOverride
    const segments = slotSegments(pictures, voiceTicks, isSilenced, normalizeTransition(storyboard?.transition))
    byVoice.set(voice, segments)
    return segments
  }

  /** Nothing when none of the chosen videos shows anything. */
  assemble(choice: VariantChoice, number: number): PreviewVariant | undefined {
    // All slots are resolved first, because starts and transitions depend on the whole sequence.
    const bySlot = choice.slots.map((slot) => this.#segmentsOf(slot))
    const sequence = bySlot.flat().map(({ segment }) => segment)
    if (sequence.length === 0) return undefined
    const lengths = sequence.map((segment) => segment.durationSeconds)
    const starts = cumulativeStarts(lengths)
    const transitions = transitionDurations(
      lengths,
      sequence.map((segment) => segment.transition),
    )
    const segments: VariantSegment[] = []
    const textClips: VariantTextClip[] = []
    const stickerClips: VariantStickerClip[] = []
    const audioClips: VariantAudioClip[] = []
    for (const [place, slot] of choice.slots.entries()) {
      // Looked up once per slot and then cut to each of its segments.
      const slotTexts = this.#texts.of(slot, place, choice.textGroupId)
      for (const { segment, projectStart } of bySlot[place] ?? []) {
        // `segments.length` is the index in the flat sequence, as this loop runs in the same order
        // as the flattening above. If the first slot has two segments, the second slot begins with
        // starts[2]. The transition below is read before the push takes effect, so it belongs to
        // the same index.
        const timelineStart = starts[segments.length] ?? 0
        // Ties a stretch of the project to its place in the variant; the three placing functions
        // use it to fill the list they get last.
        const window = { projectStart, variantStart: timelineStart, duration: segment.durationSeconds }
        segments.push({ ...segment, timelineStart, transitionSeconds: transitions[segments.length] ?? 0 })
        placeTexts(slotTexts, place, window, textClips)
        placeStickers(this.#stickerClips, place, window, stickerClips)
        // A muted voice adds no audio, though the segments were still built with it.
        if (!slot.voice.muted) placeVoice(slot.voice.voiceClips, window, audioClips)
      }
    }

    const { videos, texts, stickers } = this.#composite
    // Composite clips keep their timeline times instead of moving with the pictures. One that ends
    // at 10 s makes a variant with 8 s of pictures last 10 s.
    const compositeEnds = [...videos, ...texts, ...stickers].map((clip) => clip.timelineStart + clip.timelineDuration)
    // Composite stickers, like composite texts, come after those of the slots. They are copied
    // into this variant's own list, because the composite lists serve all variants.
    stickerClips.push(...stickers)
    return {
      id: `local-mix-${number}`,
      index: number,
      durationSeconds: Math.max(sequenceDuration(lengths), ...compositeEnds),
      segments,
      textClips: [...textClips, ...texts],
      ...(stickerClips.length > 0 && { stickerClips }),
      ...(videos.length > 0 && { compositeVideoClips: videos }),
      ...(audioClips.length > 0 && { audioClips }),
      ...(choice.music.length > 0 && { bgmClips: [...choice.music] }),
      combination: choice.combination,
    }
  }
}
