// What each variant of a batch takes from the combination space.
import type { MixSettings, StoryboardSlot } from '../../../common/records/mix-project'
import type { VariantBgmClip, VariantCombination } from '../../../common/records/variant'
import type { CandidateGroup, UsableSlot } from './candidates'
import { chooseCombinationIndexes } from './chooser'
import { decodeCombination, productOf } from './combination'
import { seededRandom } from './random'
import type { CombinationSpace } from './space'
import { EMPTY_VOICE_OPTION, type VoiceSlotSource } from './voice-options'

/**
 * Pictures and voice are the space's own objects, not copies; VariantAssembler finds its cached
 * segments by their identity.
 */
export interface SlotChoice {
  storyboard?: StoryboardSlot
  pictures: CandidateGroup
  voice: VoiceSlotSource
}

/**
 * `combination` records the indexes behind the choice, while the other fields hold what they lead
 * to. `textGroupId` is missing when the space has no text groups.
 */
export interface VariantChoice {
  slots: readonly SlotChoice[]
  music: readonly VariantBgmClip[]
  textGroupId?: string
  combination: VariantCombination
}

/**
 * Equal input gives the same batch again, and a change to any of these parts draws a new one. The
 * wanted number is left out, so that a larger batch begins like a smaller one. Salts are rounded:
 * 1.2 and 1.4 count as the same.
 */
function seedOf(
  projectId: string,
  space: CombinationSpace,
  { compositionMode, voiceRule }: MixSettings,
  salt: number,
): string {
  const pictures = space.slots.map(({ groups }) =>
    groups.map((group) => group.map(({ clip }) => clip.id).join('>')).join(','),
  )
  const voices = space.voiceOptions.map((options) => options.map(({ groupId }) => groupId).join(','))
  const music = space.bgmCandidates.map((clips) => clips.map(({ file }) => file).join('>'))
  const settings = [`mode:${compositionMode}`, `rule:${voiceRule}`, `salt:${Math.round(salt)}`]
  return [projectId, pictures.join(';'), voices.join(';'), music.join(','), ...settings].join('|')
}

export function chooseVariants(
  projectId: string,
  space: CombinationSpace,
  settings: MixSettings,
  wanted: number,
  salt: number,
): VariantChoice[] {
  const { video, voice, bgm } = space.radices
  const { slots, storyboards, voiceOptions, voiceSources, voiceGroupOrder, textGroupIds, bgmCandidates } = space
  const allPictures = productOf(video)
  // Keeps the chooser's precondition: with 2 × 3 picture combinations and 10 wanted, 6 are made.
  // The comparison is in bigint, and only a product below `wanted` becomes a number.
  const count = allPictures < BigInt(wanted) ? Number(allPictures) : wanted
  // The slices below rely on this order: videos, voices, then music as the last digit.
  const radices = [...video, ...voice, bgm]
  const seed = seedOf(projectId, space, settings, salt)
  const { indexes } = chooseCombinationIndexes(count, seed, radices, video.length)

  // Voices are listed by storyboard, but slots without videos are missing from `slots`. If B of A,
  // B, C has none, the places are 0 and 2. A slot without a storyboard gets -1 and so the empty
  // voice.
  const storyboardPlaces = slots.map(({ storyboard }) => (storyboard ? storyboards.indexOf(storyboard) : -1))
  // The start is random, then the groups take turns: of three, a start at 2 gives 2, 0, 1. With no
  // groups the remainder is NaN and the lookup gives undefined.
  const firstTextGroup = Math.floor(seededRandom(`${seed}|text-group`)() * textGroupIds.length)
  const isOrdered = settings.voiceRule === 'ordered'
  return indexes.map((index, position) => {
    const digits = decodeCombination(index, radices)
    const videoIndexes = digits.slice(0, video.length)
    const bgmIndex = digits.at(-1) ?? 0
    const voiceTurn = position % Math.max(1, voiceGroupOrder.length)
    // When ordered, the drawn voice digits are ignored and one voice group speaks the whole
    // variant; two groups alternate 0, 1, 0, 1.
    const voiceIndexes = isOrdered ? storyboards.map(() => voiceTurn) : digits.slice(video.length, -1)
    const voiceOf = ({ storyboard }: UsableSlot, place: number) =>
      isOrdered
        ? voiceSources.get(storyboard?.id ?? '')?.get(voiceGroupOrder[voiceTurn] ?? '')
        : voiceOptions[place]?.[voiceIndexes[place] ?? 0]
    return {
      slots: slots.map((slot, place) => ({
        storyboard: slot.storyboard,
        pictures: slot.groups[videoIndexes[place] ?? 0] ?? [],
        voice: voiceOf(slot, storyboardPlaces[place] ?? -1) ?? EMPTY_VOICE_OPTION,
      })),
      music: bgmCandidates[bgmIndex] ?? [],
      textGroupId: textGroupIds[(firstTextGroup + position) % textGroupIds.length],
      combination: { videoIndexes, voiceIndexes, bgmIndex },
    }
  })
}
