import { useCallback, useEffect, useState } from 'react'
import type { RemixTask } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { remixTaskTitle } from '../../../shell/remix-task-title'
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
  const untitled = t('mixEdit.untitledProject')

  useEffect(() => setTitle(taskId && task ? remixTaskTitle(task) : undefined), [taskId, task])
  useEffect(() => onRegisterProjectTitle(title ?? untitled), [onRegisterProjectTitle, title, untitled])

  const commit = useCallback(
    async (text: string) => {
      const name = stripVideoExtension(text) || text.trim()
      setTitle(name || undefined)
      if (!taskId || !name || name === untitled) return
      try {
        await window.remix.renameTask({ taskId, title: name })
        toast(t('mixEdit.toast.renamed'))
      } catch {
        toast(t('mixEdit.toast.renameFailed'))
      }
    },
    [taskId, untitled, t, toast],
  )
  useEffect(() => onRegisterTitleCommit(commit), [onRegisterTitleCommit, commit])
}
