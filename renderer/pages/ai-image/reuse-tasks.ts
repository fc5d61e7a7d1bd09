// Fills a form as it was for earlier tasks.
import type { ImageGenTask } from '../../../common/records/image-gen'
import { fromChinese, type I18nKey } from '../../i18n/translate'
import type { AiImageCategory } from './codes'
import { aiImageFormCache, type FormCache, type ProductForm, type ProductText } from './form-cache'
import { writtenText } from './forms/write-text'
import type { AiImageInput } from './images/ai-image-input'
import { isTextAdjustTask } from './results/task-results'

const DEFAULT_HOT_COVER_PROMPT = '我是卖这个商品的电商商家，帮我生成一张爆款首图，文字要求简体中文。'

const imagesOf = ({ id, inputImageKeys, inputImages }: ImageGenTask, nameOf?: (index: number) => string) =>
  (inputImageKeys ?? []).map(
    (key, index): AiImageInput => ({
      id: `reuse-${id}-${index}`,
      name: nameOf?.(index) || key.split('/').at(-1) || `image-${index + 1}`,
      previewUrl: inputImages?.[index] ?? '',
      key,
      uploading: false,
    }),
  )

const OWN_TEXTS: readonly ProductText[] = ['productName', 'instruction']

/** Answers the category whose form is filled, or why it can't be. */
export function reuseTasks(tasks: readonly ImageGenTask[]): AiImageCategory | { refusal: I18nKey } {
  const [lead] = tasks
  if (!lead) return { refusal: 'aiImage.err.noSourceImages' }
  if (tasks.some(isTextAdjustTask)) return { refusal: 'aiImage.err.textNotReusable' }
  const reuseTaskIds = tasks.map(({ id }) => id)
  if (lead.genType === 4) return reuseReplacement(tasks, lead, reuseTaskIds)

  const images = tasks.flatMap((task) => imagesOf(task))
  if (!images.length) return { refusal: 'aiImage.err.noSourceImages' }
  const { productName = '', instruction = '', sizeCode = 0, generateCount, sceneTypes } = lead
  const common = { reuseTaskIds, images, productName, instruction, sizeCode, ownTexts: OWN_TEXTS }
  if (lead.genType === 2) {
    const form = aiImageFormCache[2]
    const fresh = form.create()
    const scenes = sceneTypes?.length ? sceneTypes : fresh.sceneTypes
    form.fill({ ...fresh, ...common, sceneTypes: scenes, insightMode: Boolean(lead.insightMode) })
    return 2
  }
  if (lead.genType === 3) {
    const { languageCode = 0, colorSchemeCode = 0 } = lead
    const form = aiImageFormCache[3]
    form.fill({ ...form.create(), ...common, languageCode, colorSchemeCode, generateCount: generateCount || 1 })
    return 3
  }
  const form = aiImageFormCache[1]
  const { images: none, batchImages, batchInstructions, mode } = form.create()
  const texts = tasks.flatMap((task) =>
    imagesOf(task).map(({ id }) => [id, task.instruction || fromChinese(DEFAULT_HOT_COVER_PROMPT)] as const),
  )
  const isBatch = tasks.length > 1
  form.fill({
    ...form.create(),
    ...common,
    instruction: instruction || fromChinese(DEFAULT_HOT_COVER_PROMPT),
    generateCount: generateCount || 1,
    mode: isBatch ? 'batch' : mode,
    images: isBatch ? none : images,
    batchImages: isBatch ? images : batchImages,
    batchInstructions: isBatch ? Object.fromEntries(texts) : batchInstructions,
  })
  return 1
}

function reuseReplacement(tasks: readonly ImageGenTask[], lead: ImageGenTask, reuseTaskIds: readonly number[]) {
  const references = tasks.flatMap((task, position) =>
    imagesOf(task, () => `原图 ${position + 1}`)
      .slice(0, 1)
      .map((image) => ({ image, text: task.instruction ?? '' })),
  )
  const replacementImages = imagesOf(lead).slice(1)
  if (!references.length || !replacementImages.length) return { refusal: 'aiImage.err.noReplaceImages' } as const
  const form = aiImageFormCache[4]
  form.fill({
    ...form.create(),
    reuseTaskIds,
    replacementImages,
    referenceImages: references.map(({ image }) => image),
    prompts: Object.fromEntries(references.map(({ image, text }) => [image.id, text])),
  })
  return 4
}

const takePrompt = <Form extends ProductForm>(form: FormCache<Form>, text: string) =>
  form.fill(writtenText(form, 'instruction', text))

/**
 * Puts a text into the form on show. Answers the number of the product it is for, 0 without
 * numbers, nothing when there is no product.
 */
export function writePrompt(genType: 1 | 2 | 3, text: string, position: number): number | undefined {
  if (genType === 2) takePrompt(aiImageFormCache[2], text)
  if (genType === 3) takePrompt(aiImageFormCache[3], text)
  if (genType !== 1) return 0
  const form = aiImageFormCache[1]
  const { mode, batchImages, batchInstructions } = form.state
  if (mode === 'single') {
    takePrompt(form, text)
    return 0
  }
  const index = batchImages[position] ? position : 0
  const image = batchImages[index]
  if (!image) return undefined
  form.fill({ batchInstructions: { ...batchInstructions, [image.id]: text } })
  return index + 1
}
