import type { ImageTaskRequest } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import type { FormCache, ProductForm } from '../form-cache'
import { isImageReady } from '../images/ai-image-input'
import { orderImages } from '../order-images'
import type { AiImageFormProps } from '../submit-request'

/** Sends a form as one request, and empties it when that went well. */
export function useProductSubmit<Form extends ProductForm>(
  form: FormCache<Form>,
  toRequest: (state: Form, projectId: number) => ImageTaskRequest,
  /** What remains of a form that was sent. */
  emptied: (state: Form) => Partial<Form>,
  { onRequestSubmit, onCreated }: AiImageFormProps,
) {
  const { t } = useI18n()
  const { toast } = useToast()
  return (genType: 1 | 2 | 3) => {
    if (!form.state.images.every(isImageReady)) return toast(t('aiImage.toast.stillUploading'))
    onRequestSubmit({
      genType,
      submit: (projectId) =>
        form.send(async function* () {
          const request = toRequest(form.state, projectId)
          const order = { genType, pictures: form.state.images.map(({ key }) => key), text: request.instruction }
          const answer = await orderImages(order, (imageGen) => imageGen.createTasks(request))
          if (!answer.ok) return toast(answer.error, { tone: 'error' })
          toast(t('aiImage.toast.submitted'))
          onCreated()
          yield emptied(form.state)
        }),
    })
  }
}
