import type { ImageTaskRequest } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import type { FormCache, ProductForm } from '../form-cache'
import { isImageReady } from '../images/ai-image-input'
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
        form.whileSending(async () => {
          const answer = await askImageGen((imageGen) => imageGen.createTasks(toRequest(form.state, projectId)))
          if (!answer.ok) {
            toast(answer.error, { tone: 'error' })
            return undefined
          }
          toast(t('aiImage.toast.submitted'))
          onCreated()
          return emptied(form.state)
        }),
    })
  }
}
