import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import type { MixProject } from '../../../../common/records/mix-project'
import { useI18n } from '../../../i18n/locale'
import type { PlaybackSnapshot } from '../../../playback/playback-snapshot'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { ReadingDesk } from '../reading/reading-desk'
import { refreshExpiredVoiceLinks } from '../reading/refresh-voice-links'
import { useScript } from '../script/use-script'
import { EditorSession } from '../session/editor-session'
import type { OpenTimeline } from './open-timeline'
import { useEditedTask } from './use-edited-task'

/** The open task with everything that edits it. */
export function useEditor(pageKey: string, taskId: number | undefined, onProjectChange: (project: MixProject) => void) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [session] = useState(() => new EditorSession())
  const opened = useRef<OpenTimeline>(undefined)
  const latest = useLatest({ t, toast, getRows: () => script.rows })
  const [desk] = useState(
    () =>
      new ReadingDesk({
        session,
        getRows: () => latest.current.getRows(),
        getText: () => latest.current.t,
        toast: (message) => latest.current.toast(message),
      }),
  )

  const open = useCallback(
    (timeline?: OpenTimeline) => {
      opened.current = timeline
      session.begin()
      desk.readings.leave()
      if (!timeline) return
      const isCurrent = () => opened.current === timeline
      void refreshExpiredVoiceLinks(timeline.project, desk.readings, desk.surroundings, isCurrent)
    },
    [session, desk],
  )
  const edited = useEditedTask(taskId, open)
  const script = useScript(pageKey, edited.task)
  useEffect(
    () => () => {
      opened.current = undefined
      desk.readings.leave()
    },
    [desk],
  )

  const { timeline } = edited
  const onTimelineStateChange = useMemo(
    () => (snapshot: PlaybackSnapshot) => {
      // A timeline that is about to go still tells of the project before.
      if (opened.current !== timeline) return
      const isChanged = snapshot.project !== session.project
      session.takeSnapshot(snapshot)
      if (!isChanged) return
      timeline?.take(snapshot.project)
      onProjectChange(snapshot.project)
    },
    [session, timeline, onProjectChange],
  )
  return { session, desk, script, edited, onTimelineStateChange }
}
