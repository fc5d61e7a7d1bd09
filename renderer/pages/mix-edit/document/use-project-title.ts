import { useCallback, useEffect, useState } from 'react'
import type { RemixTask } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { remixTaskTitle, UNTITLED_CREATIVE_TITLE } from '../../../shell/remix-task-title'
import { stripVideoExtension } from '../../../ui/file-names'
import { useToast } from '../../../ui/toast/toast'

interface Registrations {
  onRegisterProjectTitle: (title: string) => void
  onRegisterTitleCommit: (commit: (title: string) => void) => void
}

/** The title stands in the window's header bar, which also edits it. */
export function useProjectTitle(
  taskId: number | undefined,
  task: RemixTask | undefined,
  { onRegisterProjectTitle, onRegisterTitleCommit }: Registrations,
) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [title, setTitle] = useState<string>()

  useEffect(() => setTitle(taskId && task ? remixTaskTitle(task) : undefined), [taskId, task])
  useEffect(() => onRegisterProjectTitle(title ?? UNTITLED_CREATIVE_TITLE), [onRegisterProjectTitle, title])

  const commit = useCallback(
    async (text: string) => {
      const name = stripVideoExtension(text) || text.trim()
      setTitle(name || undefined)
      if (!taskId || !name || name === UNTITLED_CREATIVE_TITLE) return
      try {
        await window.remix.renameTask({ taskId, title: name })
        toast(t('mixEdit.toast.renamed'))
      } catch {
        toast(t('mixEdit.toast.renameFailed'))
      }
    },
    [taskId, t, toast],
  )
  useEffect(() => onRegisterTitleCommit(commit), [onRegisterTitleCommit, commit])
}
