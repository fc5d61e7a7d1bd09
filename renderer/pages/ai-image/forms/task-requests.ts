// What each form asks for, as the backend takes it.
import type { ImageTaskRequest } from '../../../../common/records/image-gen'
import { DEFAULT_LOCALE, lookupMessage } from '../../../i18n/translate'
import { AI_IMAGE_MODEL_TYPE, sceneTypeKey } from '../codes'
import type { DetailPageFormState, HotCoverFormState, ProductForm, ProductSetFormState } from '../form-cache'
import { type AiImageInput, toImageInput } from '../images/ai-image-input'

const HOT_COVER_IMAGE_TYPE = '爆款首图'
const PRODUCT_SET_IMAGE_TYPE = '商品套图'
const DETAIL_PAGE_IMAGE_TYPE = '电商详情页'

const common = ({ sizeCode, reuseTaskIds, productName, instruction }: ProductForm, projectId: number) => ({
  projectId,
  modelType: AI_IMAGE_MODEL_TYPE,
  sizeCode,
  reuseTaskIds: [...reuseTaskIds],
  productName,
  instruction: instruction.trim(),
  autoPrompt: productName !== '',
})

export function hotCoverRequest(form: HotCoverFormState, projectId: number): ImageTaskRequest {
  const { generateCount, images } = form
  return {
    ...common(form, projectId),
    genType: 1,
    imageType: HOT_COVER_IMAGE_TYPE,
    generateCount,
    batchId: '',
    items: [{ ...toImageInput(images), generateCount }],
  }
}

/** One product of several; all tasks of one press carry the same batch. */
export function batchCoverRequest(
  form: HotCoverFormState,
  projectId: number,
  image: AiImageInput,
  batchId: string,
): ImageTaskRequest {
  // A name that is known is that of the single product, unless all of them come from an earlier batch.
  const productName = form.reuseTaskIds.length ? form.productName : ''
  return {
    ...common({ ...form, productName }, projectId),
    genType: 1,
    imageType: HOT_COVER_IMAGE_TYPE,
    instruction: (form.batchInstructions[image.id] ?? '').trim(),
    generateCount: 1,
    batchId,
    items: [{ ...toImageInput([image]), generateCount: 1 }],
  }
}

export function productSetRequest(form: ProductSetFormState, projectId: number): ImageTaskRequest {
  const { sceneTypes, productName, insightMode, images } = form
  // The backend knows the kinds of picture by their Chinese names, whatever language the page speaks.
  const names = sceneTypes.flatMap((code) => sceneTypeKey(code) ?? []).map((key) => lookupMessage(DEFAULT_LOCALE, key))
  return {
    ...common(form, projectId),
    genType: 2,
    imageType: names.join('、') || PRODUCT_SET_IMAGE_TYPE,
    productName: productName.trim(),
    generateCount: sceneTypes.length,
    sceneTypes: [...sceneTypes],
    insightMode,
    items: [toImageInput(images)],
  }
}

export function detailPageRequest(form: DetailPageFormState, projectId: number): ImageTaskRequest {
  const { generateCount, languageCode, colorSchemeCode, images } = form
  return {
    ...common(form, projectId),
    genType: 3,
    imageType: DETAIL_PAGE_IMAGE_TYPE,
    autoPrompt: true,
    generateCount,
    languageCode,
    colorSchemeCode,
    items: [{ ...toImageInput(images), generateCount }],
  }
}
