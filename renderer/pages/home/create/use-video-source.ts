import { useI18n } from '../../../i18n/locale'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { useToast } from '../../../ui/toast/toast'
import {
  openViralReplicateRoute,
  setWorkbenchCreateHandoff,
  type WorkbenchCreateHandoff,
} from '../../../workbench/hand-off'
import { useWorkbench } from '../../../workbench/workbench-provider'

/** What becomes of a video: a task for many films, or a new film after its example. */
export type CreateMode = 'fission' | 'clone'

/** Sends the shared link or a file of this machine on its way. */
export function useVideoSource(mode: CreateMode, onSuccess?: () => void) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const { runGuarded } = useGuardedAction()
  const { linkUrl, setLinkUrl, runRemakeFromLink, runRemakeFromLocal } = useWorkbench()

  const start = async (source: WorkbenchCreateHandoff) => {
    if (mode === 'clone') {
      setWorkbenchCreateHandoff(source)
      setLinkUrl('')
      openViralReplicateRoute()
      return
    }
    const accepted =
      source.kind === 'link' ? runRemakeFromLink(source.url) : runRemakeFromLocal(source.path, source.name)
    if (await accepted) onSuccess?.()
  }
  const submitLink = () => {
    const url = linkUrl.trim()
    if (url) void start({ kind: 'link', url })
    else toast(t('home.create.emptyLink'))
  }
  const chooseFile = () =>
    runGuarded(async () => {
      try {
        const file = await window.smartParse.pickLocal()
        if (file) await start({ kind: 'local', path: file.path, name: file.name })
      } catch (failure) {
        toastError(failure)
      }
    })
  return { submitLink, chooseFile }
}
