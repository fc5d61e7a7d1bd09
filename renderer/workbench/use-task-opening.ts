import { type RefObject, useMemo, useState } from 'react'
import type { RemakeResult } from '../../common/records/remix'
import { requestHomeWorksRefresh } from './home-works-refresh'
import type { RemakeRuns } from './remake-runs'
import type { RemixMode } from './remix-modes'
import { TimelineTasks } from './timeline-tasks'
import type { WorkbenchNavigation } from './workbench-context'

const isTask = (taskId: number | null | undefined): taskId is number => !!taskId && taskId > 0

/** Opens remix tasks in the editor that fits them, and remembers what the editors are to show. */
export function useTaskOpening(navigation: RefObject<WorkbenchNavigation>, runs: RemakeRuns) {
  const [activeRemixTaskId, setActiveRemixTaskId] = useState<number | null>(null)
  const [pipelineResult, setPipelineResult] = useState<RemakeResult | null>(null)
  const [timelineTasks] = useState(() => new TimelineTasks())

  const operations = useMemo(() => {
    const { isMixTouched, markMixTouched } = timelineTasks
    /** Counts what was asked for: a task that was slow to answer must not come up over a later one. */
    let openings = 0
    const leaveRemake = () => {
      setPipelineResult(null)
      runs.leaveOverlay()
    }
    const openMixEdit = (taskId: number) => {
      setActiveRemixTaskId(taskId)
      markMixTouched(taskId)
      navigation.current.onNavigateToMixEdit(taskId)
    }
    return {
      setActiveRemixTaskId,
      isMixTouched,
      markMixTouched,
      openRemixDraftMixEdit(taskId?: number | null) {
        if (!isTask(taskId)) return
        openings++
        leaveRemake()
        openMixEdit(taskId)
        requestHomeWorksRefresh()
      },
      openRemixDraftEasyMix(taskId?: number | null) {
        if (!isTask(taskId)) return
        openings++
        leaveRemake()
        navigation.current.onNavigateToEasyMix(taskId)
        requestHomeWorksRefresh()
      },
      openRemixScriptPage(taskId?: number | null) {
        if (!isTask(taskId)) return
        openings++
        navigation.current.onNavigateToProMix(taskId)
        requestHomeWorksRefresh()
      },
      async openRemixDraftProMix(taskId?: number | null, { skipCheck = false }: { skipCheck?: boolean } = {}) {
        if (!isTask(taskId)) return
        const opening = ++openings
        requestHomeWorksRefresh()
        leaveRemake()
        const hasTimeline = skipCheck || (await timelineTasks.hasTimeline(taskId))
        if (opening !== openings) return
        if (hasTimeline) openMixEdit(taskId)
        else navigation.current.onNavigateToProMix(taskId)
      },
      openRemakeResult(mode: RemixMode, result: RemakeResult) {
        const { onNavigateToProMix, onNavigateToEasyMix, onNavigateReplace } = navigation.current
        setPipelineResult(result)
        if (isTask(result.taskId)) {
          const open = mode === 'pro' ? onNavigateToProMix : onNavigateToEasyMix
          open(result.taskId, { replace: true })
        } else if (mode === 'easy') {
          if (onNavigateReplace) onNavigateReplace('easy-mix')
          else onNavigateToEasyMix(0)
        }
      },
    }
  }, [navigation, runs, timelineTasks])

  return { activeRemixTaskId, pipelineResult, operations }
}
