import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { aiImageFormCache } from '../form-cache'
import { isImageReady } from '../images/ai-image-input'
import { orderImages } from '../order-images'
import type { AiImageFormProps } from '../submit-request'
import { emptiedCover } from './emptied-cover'
import { batchCoverRequest } from './task-requests'

const form = aiImageFormCache[1]

/** Sends one product after the other. Those that could not be sent stay in the form with their texts. */
export function useBatchSubmit({ onRequestSubmit, onCreated }: AiImageFormProps) {
  const { t } = useI18n()
  const { toast } = useToast()

  async function* orders(projectId: number, batchId: string) {
    const { state } = form
    const { batchImages: products } = state
    let sent = 0
    let error = ''
    for (const image of products) {
      const request = batchCoverRequest(state, projectId, image, batchId)
      const order = { genType: 1, pictures: [image.key], text: request.instruction }
      const answer = await orderImages(order, (imageGen) => imageGen.createTasks(request))
      if (!answer.ok) {
        error = answer.error || t('aiImage.err.submit')
        break
      }
      sent++
      yield { batchImages: products.slice(sent) }
    }
    if (sent) onCreated()
    if (sent < products.length)
      return toast(sent ? t('aiImage.toast.partlySubmitted', { sent, error }) : error, { tone: 'error' })
    toast(t('aiImage.toast.submitted'))
    yield emptiedCover(state)
  }

  return () => {
    if (!form.state.batchImages.every(isImageReady)) return toast(t('aiImage.toast.stillUploading'))
    const batchId = `b_${Date.now()}`
    onRequestSubmit({ genType: 1, submit: (projectId) => form.send(() => orders(projectId, batchId)) })
  }
}
