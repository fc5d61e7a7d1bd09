import { aiImageFormCache, type FormCache, type ProductForm, setProduct } from '../form-cache'
import type { ImageSlots } from '../images/use-image-inputs'

const MAX_PRODUCT_IMAGES = 3
const MAX_BATCH_PRODUCT_IMAGES = 10

/** Where no field shows the product's name, it goes with the last picture: the next product would be called by it. */
const productImages = <Form extends ProductForm>(form: FormCache<Form>, hasNameField = false): ImageSlots => ({
  max: MAX_PRODUCT_IMAGES,
  read: () => form.state.images,
  write(images) {
    const isEmpty = images.length === 0
    const understood = !isEmpty && form.state.understood
    setProduct(form, { images, reuseTaskIds: [], understood, ...(isEmpty && !hasNameField && { productName: '' }) })
  },
})

export const PRODUCT_IMAGES = {
  1: productImages(aiImageFormCache[1]),
  2: productImages(aiImageFormCache[2], true),
  3: productImages(aiImageFormCache[3]),
}

/** A text goes with its picture. */
export const BATCH_IMAGES: ImageSlots = {
  max: MAX_BATCH_PRODUCT_IMAGES,
  read: () => aiImageFormCache[1].state.batchImages,
  write(batchImages) {
    const { batchInstructions: known } = aiImageFormCache[1].state
    const batchInstructions = Object.fromEntries(batchImages.map(({ id }) => [id, known[id] ?? '']))
    aiImageFormCache[1].set({ batchImages, batchInstructions, reuseTaskIds: [] })
  },
}
