import { useRef, useState } from 'react'
import type { ImageResultRef } from '../../../../common/records/image-gen'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { askImageGen } from '../ask-image-gen'

/** Saves pictures into a folder that the user chooses, one run at a time. */
export function useSaveResults() {
  const { t } = useI18n()
  const { toast } = useToast()
  const [saving, setSaving] = useState(false)
  const isSaving = useRef(false)

  /** Runs `work` unless another save is under way. */
  const alone = async (work: () => Promise<boolean>): Promise<boolean> => {
    if (isSaving.current) return false
    isSaving.current = true
    setSaving(true)
    try {
      return await work()
    } finally {
      isSaving.current = false
      setSaving(false)
    }
  }
  const refuse = (text: string) => {
    toast(text, { tone: 'error' })
    return false
  }
  const folderOf = (directory?: string) => directory || t('aiImage.save.chosenFolder')

  return {
    saving,
    /** Answers whether something was saved. */
    saveResults: (items: readonly ImageResultRef[]) =>
      alone(async () => {
        if (!items.length) return refuse(t('aiImage.err.nothingToSave'))
        const answer = await askImageGen((imageGen) => imageGen.saveResults({ items: [...items] }))
        if (!answer.ok) return refuse(answer.error)
        const { cancelled, saved, failed, error, directory } = answer.data
        if (cancelled) return false
        if (!saved) return refuse(error || t('aiImage.err.save'))
        if (failed) refuse(t('aiImage.toast.partlySaved', { saved, failed, error: error || t('aiImage.tryAgain') }))
        else if (saved > 1) toast(t('aiImage.toast.savedMany', { saved, directory: folderOf(directory) }))
        else toast(t('aiImage.toast.saved', { directory: folderOf(directory) }))
        return true
      }),
    saveInputImage: (url: string, name: string) =>
      alone(async () => {
        const answer = await askImageGen((imageGen) => imageGen.saveInputImage({ url, name }))
        if (!answer.ok) return refuse(answer.error)
        if (answer.data.cancelled) return false
        toast(t('aiImage.toast.saved', { directory: folderOf(answer.data.directory) }))
        return true
      }),
  }
}
