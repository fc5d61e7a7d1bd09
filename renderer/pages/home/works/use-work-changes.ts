/*
 * Carries out the renaming and deleting of works, with a toast for the outcome. Both go through
 * `run`, which keeps `busy` up during the request and turns success or failure into a boolean.
 * After a success the change is first shown in the list at hand and then confirmed by a reload
 * that nobody waits for.
 */
import { useState } from 'react'
import type { RemixWork } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { tellTaskRenamed } from '../../../shell/page-events'
import { remixTaskTitle } from '../../../shell/remix-task-title'
import { stripVideoExtension } from '../../../ui/file-names'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { useToast } from '../../../ui/toast/toast'
import { failureText } from '../failure-text'
import type { WorksList } from './use-works-list'

/** Renames and deletes works. Each answers whether its dialog is done. */
export function useWorkChanges({ change, reload }: Pick<WorksList, 'change' | 'reload'>) {
  const { t } = useI18n()
  const { toast } = useToast()
  const { runGuarded } = useGuardedAction()
  const [busy, setBusy] = useState(false)

  const run = async (work: () => Promise<unknown>, done: I18nKey, failed: I18nKey): Promise<boolean> => {
    const succeeded = await runGuarded(async () => {
      setBusy(true)
      try {
        await work()
        toast(t(done), { tone: 'success' })
        return true
      } catch (failure) {
        toast(failureText(failure, t(failed)), { tone: 'error' })
        // A refusal often means that a colleague was faster.
        void reload(true)
        return false
      } finally {
        // Comes down after a failure too, or the dialog would stay locked.
        setBusy(false)
      }
    })
    // A guarded run that yields no value counts as not done.
    return succeeded ?? false
  }

  const rename = async (work: RemixWork, typed: string): Promise<boolean> => {
    const title = stripVideoExtension(typed)
    // Either the key of the complaint or something falsy: an empty title asks for a name, a slash
    // of either kind is invalid.
    const refused = title ? /[\\/]/.test(title) && 'remixWorks.nameInvalid' : 'remixWorks.enterName'
    if (refused) toast(t(refused))
    // An unchanged title is done without a request. For a work titled "Film", typing "Film.mp4"
    // also ends here, as the extension is gone by then.
    if (refused || title === remixTaskTitle(work)) return !refused
    const save = async () => {
      await window.remix.renameTask({ taskId: work.taskId, title })
      change(work, { ...work, title, taskTitle: title })
      tellTaskRenamed({ taskId: work.taskId, title })
      void reload()
    }
    return run(save, 'remixWorks.renamed', 'remixWorks.renameFailed')
  }

  const remove = (work: RemixWork): Promise<boolean> => {
    const erase = async () => {
      await window.remix.batchDeleteTasks([work.taskId])
      // Without a successor the work leaves the list, and the total falls by one.
      change(work)
      void reload()
    }
    return run(erase, 'remixWorks.deletedOne', 'remixWorks.deleteFailed')
  }

  return { busy, rename, remove }
}
