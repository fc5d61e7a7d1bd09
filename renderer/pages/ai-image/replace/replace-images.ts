import { aiImageFormCache, type ImageReplaceFormState } from '../form-cache'
import { type AiImageInput, isImageReady } from '../images/ai-image-input'
import type { ImageSlots } from '../images/use-image-inputs'

export const replaceForm = aiImageFormCache[4]

type Change = Partial<ImageReplaceFormState>

const isSameList = (before: readonly AiImageInput[], now: readonly AiImageInput[]) =>
  before.length === now.length && before.every(({ id }, index) => id === now[index]?.id)

const keepOf = <Value>(values: Readonly<Record<string, Value>>, images: readonly AiImageInput[]) =>
  Object.fromEntries(images.flatMap(({ id }) => (Object.hasOwn(values, id) ? [[id, values[id] as Value]] : [])))

/** The texts of the images that stay are kept; the first image takes over what was written before it came. */
export function withReferences(state: ImageReplaceFormState, referenceImages: readonly AiImageInput[]): Change {
  if (isSameList(state.referenceImages, referenceImages)) return { referenceImages }
  const prompts = keepOf(state.prompts, referenceImages)
  const [first] = referenceImages
  const takesPending = first && !prompts[first.id]?.trim() && state.pendingPrompt.trim() !== ''
  return {
    referenceImages,
    prompts: takesPending ? { ...prompts, [first.id]: state.pendingPrompt } : prompts,
    pendingPrompt: takesPending ? '' : state.pendingPrompt,
    referenceSizes: keepOf(state.referenceSizes, referenceImages),
    remarks: keepOf(state.remarks, referenceImages),
    activeId: (referenceImages.find(({ id }) => id === state.activeId) ?? first)?.id ?? '',
    reuseTaskIds: [],
    activeMention: 0,
    submitError: '',
  }
}

/** Texts name these images by number, so another list makes them wrong. */
export function withReplacements(state: ImageReplaceFormState, replacementImages: readonly AiImageInput[]): Change {
  if (isSameList(state.replacementImages, replacementImages)) return { replacementImages }
  return {
    replacementImages,
    prompts: {},
    pendingPrompt: replacementImages.length < state.replacementImages.length ? '' : state.pendingPrompt,
    remarks: {},
    reuseTaskIds: [],
    activeMention: 0,
    submitError: '',
  }
}

export const hasPrompts = ({ referenceImages, prompts }: ImageReplaceFormState): boolean =>
  referenceImages.some(({ id }) => prompts[id]?.trim())

export const REFERENCE_SLOTS: ImageSlots = {
  max: 10,
  read: () => replaceForm.state.referenceImages,
  write: (images) => replaceForm.set(withReferences(replaceForm.state, images)),
}

export const replacementSlots = (onTextsLost: () => void): ImageSlots => ({
  max: 5,
  read: () => replaceForm.state.replacementImages,
  write(images) {
    const change = withReplacements(replaceForm.state, images)
    const losesTexts = change.prompts && hasPrompts(replaceForm.state)
    replaceForm.set(change, losesTexts ? replaceForm.atRest : undefined)
    if (losesTexts) onTextsLost()
  },
})

/** Everything that writing texts and generating needs is there. */
export const hasAllImages = ({ referenceImages, replacementImages }: ImageReplaceFormState): boolean =>
  referenceImages.length > 0 &&
  replacementImages.length > 0 &&
  [...referenceImages, ...replacementImages].every(isImageReady)

export const activeReference = ({ referenceImages, activeId }: ImageReplaceFormState): AiImageInput | undefined =>
  referenceImages.find(({ id }) => id === activeId) ?? referenceImages[0]
