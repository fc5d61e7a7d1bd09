import type { ImageGenOptions, ReplicateTaskRequest } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import { AI_IMAGE_MODEL_TYPE } from '../codes'
import type { ImageReplaceFormState } from '../form-cache'
import type { AiImageInput } from '../images/ai-image-input'
import type { AiImageFormProps } from '../submit-request'
import { replaceForm, withReferences } from './replace-images'
import { toReplacementRefs } from './use-help-write'

const modelTypeOf = ({ models = [] }: Partial<ImageGenOptions> = {}): number =>
  (models.find(({ type }) => type === AI_IMAGE_MODEL_TYPE) ?? models[0])?.type ?? AI_IMAGE_MODEL_TYPE

function requestFor(
  { replacementImages, referenceSizes, prompts, reuseTaskIds }: ImageReplaceFormState,
  { id, key, cloudFileId }: AiImageInput,
  target: { projectId: number; modelType: number },
): ReplicateTaskRequest {
  const { width, height } = referenceSizes[id] ?? {}
  return {
    ...target,
    referenceImage: key,
    referenceCloudFileId: key ? undefined : cloudFileId,
    replacementRefs: toReplacementRefs(replacementImages),
    referenceWidth: width,
    referenceHeight: height,
    prompt: (prompts[id] ?? '').trim(),
    reuseTaskIds: [...reuseTaskIds],
  }
}

/** Makes one task of each reference image. Those that fail stay in the form with their texts. */
export function useReplaceSubmit(
  options: ImageGenOptions | undefined,
  { onRequestSubmit, onCreated }: AiImageFormProps,
) {
  const { t } = useI18n()
  const { toast } = useToast()

  const send = async (projectId: number): Promise<Partial<ImageReplaceFormState>> => {
    const { state } = replaceForm
    const references = state.referenceImages
    const failed: AiImageInput[] = []
    let error = ''
    for (const reference of references) {
      const request = requestFor(state, reference, { projectId, modelType: modelTypeOf(options) })
      const answer = await askImageGen((imageGen) => imageGen.createReplicateTask(request))
      if (answer.ok) continue
      failed.push(reference)
      error ||= answer.error || t('aiImage.err.submit')
    }
    const sent = references.length - failed.length
    if (sent) onCreated()
    if (!failed.length) {
      toast(t('aiImage.toast.submitted'))
      return replaceForm.create()
    }
    toast(sent ? t('aiImage.toast.partlyReplaced', { sent, total: references.length, error }) : error, {
      tone: 'error',
    })
    if (!sent) return { submitError: error }
    const { reuseTaskIds } = state
    return { ...withReferences(state, failed), activeId: failed[0]?.id, reuseTaskIds }
  }

  return () => {
    replaceForm.set({ submitError: '' })
    onRequestSubmit({ genType: 4, submit: (projectId) => replaceForm.whileSending(() => send(projectId)) })
  }
}
