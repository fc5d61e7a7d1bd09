import type { MixProject } from '../../common/records/mix-project'
import { MIX_PREVIEW_TAB_PREFIX, type TabKey } from './page-model'

/** Random voices for the variants of a batch. */
export interface BatchVoiceRequest {
  enabled: boolean
  /** Voices of the catalogue, in the order of their choice. */
  voiceIds: number[]
  /** Speed of each voice, 0.5 to 2. */
  speeds: Record<number, number>
}

export interface VoiceRequest {
  id: number
  config: BatchVoiceRequest
}

/** What a variants preview reports while it speaks the texts of a batch. */
export interface VoiceDubbingProgress {
  done: number
  total: number
  finished: boolean
  /** Only at the end, when lines failed. */
  error?: string
  retrying?: { failedCount: number; round: number; totalRounds: number }
}

export interface PreviewTab {
  key: TabKey
  project: MixProject
  /** How many variants the page starts with. */
  variantCount: number
  voiceRequest?: VoiceRequest
  /** Shown after the page title; may be empty. */
  title: string
  remixTaskId: number | null
  /** Rises with every hand-over of the same project; the page then makes its variants anew. */
  generation?: number
}

export const previewTabKey = (id: string): TabKey => `${MIX_PREVIEW_TAB_PREFIX}${id}`

const replaceAt = (tabs: readonly PreviewTab[], index: number, tab: PreviewTab) =>
  index < 0 ? [...tabs, tab] : tabs.with(index, tab)

const indexOf = (tabs: readonly PreviewTab[], key: string) => tabs.findIndex((tab) => tab.key === key)

/** A project sent to preview: its tab takes everything over and makes its variants anew. */
export function withHandedOver(tabs: readonly PreviewTab[], record: PreviewTab): PreviewTab[] {
  const index = indexOf(tabs, record.key)
  const generation = (tabs[index]?.generation ?? 0) + 1
  return replaceAt(tabs, index, { ...record, generation })
}

export const withReplaced = (tabs: readonly PreviewTab[], record: PreviewTab): PreviewTab[] =>
  replaceAt(tabs, indexOf(tabs, record.key), record)

/** The latest state of a project that the editor still changes; answers the same list when no tab shows it. */
export function withLatestProject(tabs: readonly PreviewTab[], project: MixProject): readonly PreviewTab[] {
  const id = project.id.trim()
  const index = id ? indexOf(tabs, previewTabKey(id)) : -1
  const tab = tabs[index]
  return tab && tab.project !== project ? tabs.with(index, { ...tab, project }) : tabs
}
