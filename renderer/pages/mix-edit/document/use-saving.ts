import { useEffect } from 'react'
import type { MixProject } from '../../../../common/records/mix-project'
import { useI18n } from '../../../i18n/locale'
import { useLatest } from '../../../ui/use-latest'
import { commitTyping } from '../../../workbench/saving/commit-typing'
import type { Draft } from '../../../workbench/saving/draft'
import { isTaskGone } from '../../../workbench/saving/task-gone'

const twoDigits = (value: number) => String(value).padStart(2, '0')

export function clockTime(at: number): string {
  const time = new Date(at)
  return [time.getHours(), time.getMinutes(), time.getSeconds()].map(twoDigits).join(':')
}

const isSaveKey = ({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) =>
  (ctrlKey || metaKey) && !altKey && !shiftKey && key.toLowerCase() === 's'

/** Tells how far saving is, and saves at once when asked. The rest the draft does by itself. */
export function useSaving(
  draft: Draft<MixProject> | undefined,
  taskId: number | undefined,
  onStatus: (status: string) => void,
) {
  const { t } = useI18n()
  const latest = useLatest({ t, taskId, onStatus })

  useEffect(() => {
    if (!draft) return
    let told = ''
    const tell = () => {
      const { state, savedAt, error } = draft.status
      if (state === 'saving') return
      const { t, taskId, onStatus } = latest.current
      const saved = isTaskGone(taskId)
        ? t('mixEdit.save.taskGone')
        : savedAt && t('mixEdit.save.savedAt', { time: clockTime(savedAt) })
      const text = error ? t('mixEdit.save.failed') : saved
      if (!text || text === told) return
      told = text
      onStatus(text)
    }
    tell()
    return draft.subscribe(tell)
  }, [draft, latest])

  useEffect(() => {
    if (!draft) return
    const save = (event: KeyboardEvent) => {
      if (!isSaveKey(event)) return
      event.preventDefault()
      void commitTyping().then(() => draft.save(true))
    }
    document.addEventListener('keydown', save)
    return () => document.removeEventListener('keydown', save)
  }, [draft])
}
