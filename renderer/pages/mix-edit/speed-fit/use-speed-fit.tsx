/*
 * Turns a scope into clip ids and sends them as a speed order, either at once or after a question.
 * The caller must render the returned `dialog`, or the question never shows, and must pass the
 * counts of the outcome to `onSpeedApplyResult`, which picks the toast.
 */
import { useCallback, useMemo, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { SpeedFitCounts, SpeedFitOptions } from '../../../model/commands/speed-fit'
import { useToast } from '../../../ui/toast/toast'
import type { EditorSession } from '../session/editor-session'
import { SpeedFitConfirmDialog } from './speed-fit-confirm-dialog'
import { type SpeedFitScope, speedFitTargets } from './speed-fit-targets'

const WITH_HIDDEN: SpeedFitOptions = { includeHidden: true, allowSpeedUp: true }

/** Makes video clips fill their slots. For more than the selected clips the user is asked how. */
export function useSpeedFit(session: EditorSession) {
  const { orders, selection } = session
  const { t } = useI18n()
  const { toast } = useToast()
  // The clips that wait for an answer; undefined means that no question is open. They are fixed
  // when the question is put, so a later change of selection does not alter them.
  const [pending, setPending] = useState<readonly string[]>()

  const applyOneClickSpeed = useCallback(
    (scope: SpeedFitScope) => {
      const { project } = session
      if (!project) return
      const clipIds = speedFitTargets(project, selection.state, scope)
      if (clipIds.length === 0) toast(t('mixEdit.speed.noClips'))
      else if (scope === 'video') orders.send('speedApplyRequest', { clipIds, mode: 'fill-single' })
      else setPending(clipIds)
    },
    [session, orders, selection, t, toast],
  )

  // One toast at most, by rank: with 2 slowed and 3 equal, only the 2 are told.
  const onSpeedApplyResult = useCallback(
    ({ slowed, equal, skipped }: SpeedFitCounts) => {
      if (slowed > 0) toast(t('mixEdit.speed.slowedFill', { count: slowed }))
      else if (equal > 0) toast(t('mixEdit.speed.alreadyFull'))
      else toast(t(skipped > 0 ? 'mixEdit.speed.tooLong' : 'mixEdit.speed.noClips'))
    },
    [t, toast],
  )

  const dialog = useMemo(() => {
    // Makes a click handler for one answer. `pending` is still the old list after
    // `setPending(undefined)`, since the closure keeps the value of its render.
    const answer = (options?: SpeedFitOptions) => () => {
      setPending(undefined)
      if (pending) orders.send('speedApplyRequest', { clipIds: pending, mode: 'fill-storyboard', options })
    }
    return (
      <SpeedFitConfirmDialog
        open={pending !== undefined}
        onCancel={() => setPending(undefined)}
        onIncludeHidden={answer(WITH_HIDDEN)}
        onKeepOriginal={answer()}
      />
    )
  }, [pending, orders])

  return { applyOneClickSpeed, onSpeedApplyResult, dialog }
}
