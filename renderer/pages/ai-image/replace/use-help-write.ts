import type { ReplacementRef } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'
import type { ImageReplaceFormState, Remark } from '../form-cache'
import type { AiImageInput } from '../images/ai-image-input'
import { checkReplicatePrompt, cleanMergedPrompt } from './prompt-checks'
import { replaceForm } from './replace-images'

export const toReplacementRefs = (images: readonly AiImageInput[]): ReplacementRef[] =>
  images.map(({ key, cloudFileId = 0 }) => (key ? { image: key } : { cloudFileId }))

const imageIds = ({ referenceImages, replacementImages }: ImageReplaceFormState) =>
  [referenceImages, replacementImages].map((images) => images.map(({ id }) => id).join()).join('|')

type Answer = { text: string; remark?: Remark } | { remark: Remark }

/** Lets the AI write the texts of all reference images. It goes on when the page is left. */
export function useHelpWrite() {
  const { t } = useI18n()
  const { toast } = useToast()

  const ask = async ({ key, cloudFileId }: AiImageInput, state: ImageReplaceFormState): Promise<Answer> => {
    const failed = (message: Remark['message'], text = ''): Answer => ({ remark: { message, text, isWarning: false } })
    const answer = await askImageGen((imageGen) =>
      imageGen.replicateMergePrompt({
        referenceImage: key,
        referenceCloudFileId: key ? undefined : cloudFileId,
        replacementRefs: toReplacementRefs(state.replacementImages),
        reuseTaskIds: [...state.reuseTaskIds],
      }),
    )
    if (!answer.ok) return answer.error ? failed(undefined, answer.error) : failed('aiImage.err.helpWrite')
    const text = cleanMergedPrompt(answer.data?.content ?? '')
    if (!text) return failed('aiImage.err.noPrompt')
    const warning = checkReplicatePrompt(text)
    return { text, remark: warning && { message: warning.key, text: warning.text, isWarning: true } }
  }

  return async function runAiHelpWrite(): Promise<void> {
    const { state } = replaceForm
    const { referenceImages: references } = state
    const run = {}
    replaceForm.set({
      remarks: {},
      helpWrite: { run, writing: references.map(({ id }) => id), total: references.length },
    })
    const isVoid = () => imageIds(replaceForm.state) !== imageIds(state)
    let written = 0
    await Promise.all(
      references.map(async (reference) => {
        const answer = await ask(reference, state)
        const { helpWrite, prompts, remarks } = replaceForm.state
        if (helpWrite?.run !== run) return
        const writing = helpWrite.writing.filter((id) => id !== reference.id)
        replaceForm.set({ helpWrite: { ...helpWrite, writing } })
        if (isVoid()) return
        if (answer.remark) replaceForm.set({ remarks: { ...remarks, [reference.id]: answer.remark } })
        if (!('text' in answer)) return
        written++
        replaceForm.set({ prompts: { ...prompts, [reference.id]: answer.text } })
      }),
    )
    if (replaceForm.state.helpWrite?.run !== run) return
    replaceForm.set({ helpWrite: null })
    const failed = references.length - written
    if (isVoid()) toast(t('aiImage.err.helpWriteVoid'), { tone: 'error' })
    else if (written && failed) toast(t('aiImage.toast.partlyWritten', { ok: written, failed }))
    else if (written) toast(t('aiImage.toast.written'))
  }
}
