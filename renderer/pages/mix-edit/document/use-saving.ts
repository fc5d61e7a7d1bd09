import { useEffect } from 'react'
import { twoDigits } from '../../../../common/numbers'
import type { MixProject } from '../../../../common/records/mix-project'
import { type Translate, useI18n } from '../../../i18n/locale'
import type { MixEditSaveStatus } from '../../../shell/title-bar/mix-edit-header-bar'
import { useLatest } from '../../../ui/use-latest'
import { commitTyping } from '../../../workbench/saving/commit-typing'
import type { Draft } from '../../../workbench/saving/draft'
import { isTaskGone } from '../../../workbench/saving/task-gone'

export function clockTime(at: number): string {
  const time = new Date(at)
  return [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':')
}

const isSaveKey = ({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) =>
  (ctrlKey || metaKey) && !altKey && !shiftKey && key.toLowerCase() === 's'

function statusOf({ status }: Draft<MixProject>, taskId: number | undefined, t: Translate): MixEditSaveStatus {
  const { state, savedAt, error } = status
  if (isTaskGone(taskId)) return { state: 'taskGone', text: t('mixEdit.save.taskGone') }
  if (error) return { state: 'failed', text: t('mixEdit.save.failed') }
  if (savedAt) return { state: 'saved', text: t('mixEdit.save.savedAt', { time: clockTime(savedAt) }) }
  if (state === 'saved') return { state, text: t('app.savedToCloud') }
  return { state: 'waiting', text: t('mixEdit.save.waiting') }
}

/** Tells how far saving is, and saves at once when asked. The rest the draft does by itself. */
export function useSaving(
  draft: Draft<MixProject> | undefined,
  taskId: number | undefined,
  onStatus: (status?: MixEditSaveStatus) => void,
) {
  const { t } = useI18n()
  const latest = useLatest({ taskId, onStatus })

  useEffect(() => {
    // Of a task that is not open there is nothing to say.
    if (!draft) return latest.current.onStatus()
    const tell = () => {
      const { taskId, onStatus } = latest.current
      if (draft.status.state !== 'saving') onStatus(statusOf(draft, taskId, t))
    }
    tell()
    return draft.subscribe(tell)
  }, [draft, t, latest])

  useEffect(() => {
    if (!draft) return
    const save = (event: KeyboardEvent) => {
      if (!isSaveKey(event)) return
      event.preventDefault()
      // Only what is unsaved, in hidden pages too: an old timeline must not go over a newer one from elsewhere.
      void commitTyping().then(() => draft.save())
    }
    document.addEventListener('keydown', save)
    return () => document.removeEventListener('keydown', save)
  }, [draft])
}
