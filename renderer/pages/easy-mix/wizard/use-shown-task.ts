import { useWorkbenchEditor } from '../../../workbench/workbench-provider'

const positive = (taskId: number | null | undefined) => (taskId && taskId > 0 ? taskId : undefined)

/** The task of the tab; a tab without one shows what was remade or opened last. 0 for none. */
export function useShownTaskId(taskId: number | undefined): number {
  const { pipelineResult, activeRemixTaskId } = useWorkbenchEditor()
  return positive(taskId) ?? positive(pipelineResult?.taskId) ?? positive(activeRemixTaskId) ?? 0
}
