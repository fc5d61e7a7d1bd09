import { useCallback, useEffect, useMemo, useState } from 'react'
import { failureText } from '../../../../common/errors'
import type { RemixTask } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { toTableShots } from '../../../model/new-project/shots'
import { MIX_EDIT_REFRESH_EVENT } from '../../../shell/page-events'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import type { Draft } from '../../../workbench/saving/draft'
import { onFailedSave } from '../../../workbench/saving/failed-saves'
import { askForShots, NO_SHOTS, readShots, type Shots, shotDrafts } from '../../../workbench/saving/shot-drafts'
import { mergeScriptRowsIntoShots, type ScriptRow, scriptRowsFromShots } from './script-rows'

const shotsOf = ({ rewriteShots }: RemixTask): Shots => toTableShots(rewriteShots)

/** The script of the page's task. It is read again when the page is shown again: other pages edit it too. */
export function useScript(pageKey: string, task: RemixTask | undefined) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [draft, setDraft] = useState<Draft<Shots>>()
  const [shots, setShots] = useState(NO_SHOTS)
  const [isSaving, setSaving] = useState(false)
  const callbacks = useLatest({ t, toast })

  useEffect(() => {
    if (!task) return
    const { taskId } = task
    let isLeft = false
    let stopFollowing = () => {}
    setShots(shotsOf(task))
    // Asked anew, since a save of the last page may have come in between; without an answer the first one serves.
    const opened = shotDrafts.open(
      taskId,
      readShots(() => askForShots(taskId).catch(() => task.rewriteShots)),
    )
    const tell = (error: unknown) => {
      const { t, toast } = callbacks.current
      const message = failureText(error) || t('common.unknownError')
      toast(t('mixEdit.toast.saveScriptFailed', { message }))
    }
    const follow = (draft: Draft<Shots>) => {
      const show = () => {
        setShots(draft.latest ?? NO_SHOTS)
        setSaving(draft.status.state === 'saving')
      }
      show()
      const stops = [draft.subscribe(show), onFailedSave(draft, tell)]
      stopFollowing = () => {
        for (const stop of stops) stop()
      }
      setDraft(draft)
    }
    void opened.then((draft) => !isLeft && follow(draft))
    return () => {
      isLeft = true
      stopFollowing()
      setDraft(undefined)
      void opened.then(() => shotDrafts.close(taskId))
    }
  }, [task, callbacks])

  useEffect(() => {
    if (!task || !draft) return
    const { taskId } = task
    const read = readShots(() => askForShots(taskId))
    const refresh = (event: Event) => {
      const { detail } = event as CustomEvent<string | undefined>
      if (!detail || detail === pageKey) void shotDrafts.reload(taskId, read).catch(() => {})
    }
    window.addEventListener(MIX_EDIT_REFRESH_EVENT, refresh)
    return () => window.removeEventListener(MIX_EDIT_REFRESH_EVENT, refresh)
  }, [pageKey, task, draft])

  const rows = useMemo(() => scriptRowsFromShots(shots, task?.videoFile, t), [shots, task, t])
  const changeRows = useCallback(
    (changed: readonly ScriptRow[]) => {
      if (!draft?.latest) return
      draft.edit(mergeScriptRowsIntoShots(draft.latest, changed))
      void draft.save()
    },
    [draft],
  )
  return { rows, isSaving, changeRows }
}
