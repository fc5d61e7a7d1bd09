import { createContext } from 'react'
import type { RemakeResult, SmartParseResult } from '../../common/records/remix'
import { createHeldContext } from '../ui/held-context'

/** What the editor pages need; it does not change with links, progress and script rows. */
export interface WorkbenchEditorValue {
  /** The task that the mix editor shows when its tab names none. */
  activeRemixTaskId: number | null
  setActiveRemixTaskId: (taskId: number | null) => void
  pipelineResult: RemakeResult | null
  openRemixDraftMixEdit: (taskId?: number | null) => void
  isMixTouched: (taskId?: number | null) => boolean
  markMixTouched: (taskId?: number | null) => void
}

export interface WorkbenchValue extends WorkbenchEditorValue {
  linkUrl: string
  setLinkUrl: (url: string) => void
  busy: boolean
  remakeLoading: boolean
  remakeProgress: number
  openRemixDraftEasyMix: (taskId?: number | null) => void
  openRemixDraftProMix: (taskId?: number | null, options?: { skipCheck?: boolean }) => Promise<void>
  openRemixScriptPage: (taskId?: number | null) => void
  scriptRows: readonly string[]
  resetScriptRows: () => void
  updateScriptRow: (index: number, text: string) => void
  addScriptRow: () => void
  lastResult: SmartParseResult | null
  /** Without an address the shared link counts. */
  runRemakeFromLink: (url?: string) => Promise<boolean>
  runRemakeFromLocal: (filePath: string, fileName?: string) => Promise<boolean>
  cancelRemake: () => Promise<void>
  runSmartParse: (url?: string) => Promise<boolean>
  runLocalParse: (filePath: string, fileName?: string) => Promise<boolean>
}

export interface WorkbenchNavigation {
  onNavigateToMixEdit: (taskId: number) => void
  onNavigateToProMix: (taskId: number, options?: { replace?: boolean }) => void
  /** Task id 0 leaves the choice of the tab to the shell. */
  onNavigateToEasyMix: (taskId: number, options?: { replace?: boolean }) => void
  onNavigateReplace?: (pageKey: string) => void
  onNavigateToAiEditor: (rows: string[]) => void
}

export const WorkbenchContext = createHeldContext<WorkbenchValue>()
export const WorkbenchEditorContext = createContext<WorkbenchEditorValue | null>(null)
