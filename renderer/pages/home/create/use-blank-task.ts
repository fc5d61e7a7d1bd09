import { useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { requestHomeWorksRefresh } from '../../../workbench/home-works-refresh'
import { useWorkbench } from '../../../workbench/workbench-provider'
import { failureText } from '../failure-text'

/** Where a new task opens. */
export type BlankTaskTarget = 'script' | 'edit'

interface BlankTask {
  target: BlankTaskTarget
  catalogId: number
  title: string
}

/** Makes a task without a source video and opens it. */
export function useBlankTask(onCreated: () => void) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { openRemixDraftMixEdit, openRemixDraftProMix } = useWorkbench()
  const [creating, setCreating] = useState(false)

  const create = async ({ target, catalogId, title }: BlankTask) => {
    if (catalogId <= 0) return toast(t('home.scriptCreate.pickCatalog'))
    if (!title) return toast(t('home.scriptCreate.nameRequired'))
    setCreating(true)
    try {
      const { taskId } = await window.remix.createBlankTask({ catalogId, title })
      if (!taskId) return toast(t('home.scriptCreate.createFailed'))
      requestHomeWorksRefresh()
      if (target === 'edit') openRemixDraftMixEdit(taskId)
      else void openRemixDraftProMix(taskId)
      onCreated()
    } catch (failure) {
      toastError(failureText(failure, t('home.scriptCreate.createFailed')))
    } finally {
      setCreating(false)
    }
  }
  return { creating, create }
}
