// Where the parts of the page that have a folder of their own are mounted, and what they get and give.
//
//   script/script-cell.tsx          ShotScriptCell      lines of one shot in the table; rewritten ones type themselves in
//   script/batch-rewrite.ts         useBatchRewrite     the state of rewriting, held by the page
//   script/rewrite-buttons.tsx      RewriteButtons      in the head of the script column
//   script/rewrite-dialogs.tsx      RewriteDialogs      form, history and applying, above the page
//   script/assistant-pane.tsx       AssistantPane       beside the table of the script page
//   assets/my-assets-panel.tsx      MyAssetsPanel       beside the table of the wizard
//   assets/cloud-import.tsx         CloudImport         the dialog of the one-click import, and its run
//   assets/save-original-clips.tsx  SaveOriginalClips   folder dialog, queue and progress card
//   variants/use-batch-preview.ts   useEasyMixBatchPreview
//   variants/preview-pane.tsx       EasyMixPreviewPane  results of the last step
import type { RefObject } from 'react'
import type { RemixTask, TaskShot } from '../../../common/records/remix'
import type { EasyMixPreviewSession } from './document/preview-session'
import type { EasyMixLocalVideo, EasyMixSelection } from './document/records'
import type { RewriteCell } from './script/rewrite/rewrite-cells'
import type { RewriteControls } from './script/rewrite/rewrite-controls'
import type { EasyMixVariant } from './variants/easy-mix-variant'
import type { FilmBatchState } from './variants/film-batch'

export type EasyMixLayout = 'wizard' | 'pro-prep'

/** The script of the open task. The functions stay the same while the task does. */
export interface ShotEditing {
  taskId: number
  /** As they are now, for what ends later than it began. */
  getShots: () => readonly TaskShot[]
  /** While the user types. Saved a little later. */
  setShotLines: (shotId: string, lines: readonly string[]) => void
  /** When he leaves the shot: blank lines go, and it is saved at once. */
  commitShotLines: (shotId: string, lines: readonly string[]) => void
  /**
   * One step in the order of all saves of shots. `change` gets the shots as they are when its turn comes, read again if
   * the page was hidden meanwhile. Answers them as saved; rejects, with nothing changed, when the save fails.
   */
  saveShots: (
    change: (shots: readonly TaskShot[]) => TaskShot[],
    /** Shown, and written into, until the answer is there. */
    wished?: readonly TaskShot[],
  ) => Promise<readonly TaskShot[]>
  /** Shared by everything that saves shots: a second one meanwhile is refused with a toast. */
  runGuarded: <Result>(action: () => Result | Promise<Result>) => Promise<Result | undefined>
}

export interface BatchRewriteOptions {
  pageKey: string
  layout: EasyMixLayout
  editing: ShotEditing
  shots: readonly TaskShot[]
  limits: RemixTask['rewriteLimits']
  /** How often the task was read: after each time a rewrite that still waits is taken up again. */
  loads: number
  /** The script page asks its assistant instead of the dialog. */
  onAskAssistant: () => void
}

export interface BatchRewrite {
  /** A rewrite runs, here or elsewhere. */
  generating: boolean
  /** It is being submitted. */
  starting: boolean
  /** What script cells show instead of their editor. The object never changes; cells subscribe to it. */
  cells: RewriteCells
  /** Ends the typing of new lines; the lines themselves stay. */
  stopStream: () => void
  /** For its own buttons and dialogs. */
  controls: RewriteControls
}

export interface RewriteCells {
  subscribe: (listener: () => void) => () => void
  /** The same object while the cell shows the same. */
  of: (shotId: string) => RewriteCell | undefined
}

export interface ShotScriptCellProps {
  shot: TaskShot
  /** Its place in the table, from 0. */
  row: number
  placeholder?: string
  cells: RewriteCells
  editing: ShotEditing
}

export interface RewriteButtonsProps {
  rewrite: BatchRewrite
  layout: EasyMixLayout
  /** A split is being saved. */
  disabled: boolean
  /** Some shot has a text to rewrite. */
  hasText: boolean
}

export interface RewriteDialogsProps {
  rewrite: BatchRewrite
  shots: readonly TaskShot[]
}

export interface AssistantPaneProps {
  taskId: number
  taskTitle: string
  rewriting: boolean
  /** Rises each time the rewrite button of the table asks for the rewrite sheet. */
  openRewriteSignal: number
  shots: readonly TaskShot[]
  editing: ShotEditing
}

export interface MyAssetsPanelHandle {
  getFolderId: () => number
  getCatalogId: () => number
  isReady: () => boolean
  refresh: () => void
}

export interface MyAssetsPanelProps {
  ref?: RefObject<MyAssetsPanelHandle | null>
  disabled?: boolean
  /** Absent until the task has loaded; 0 when it has none. */
  initialCatalogId?: number
  usedMaterialIds?: ReadonlySet<string>
  onReadyChange?: (ready: boolean) => void
}

export interface CloudImportProps {
  /** The dialog; its run goes on after it is closed. */
  open: boolean
  onClose: () => void
  assets: RefObject<MyAssetsPanelHandle | null>
  shots: readonly TaskShot[]
  localByShot: EasyMixSelection['localByShot']
  /** While a shot is compared the import goes to that one alone. */
  comparedShotId?: string
  splitting: boolean
  onAdd: (shotId: string, videos: readonly EasyMixLocalVideo[]) => void
  onRunningChange: (running: boolean) => void
}

/** A stretch of the source video. */
export type OriginalClip = Pick<TaskShot, 'shotId' | 'sort' | 'startMs' | 'endMs'>

export interface SaveOriginalClipsProps {
  /** Null while the dialog is closed; the queue goes on. */
  clips: readonly OriginalClip[] | null
  taskId: number
  taskTitle: string
  videoUrl: string
  onClose: () => void
  /** The user has chosen a folder; the clips are in the queue. */
  onQueued: () => void
}

export interface EasyMixBatchPreview extends FilmBatchState {
  runPreview: (session: EasyMixPreviewSession) => Promise<void>
  handleExportSelectedClick: (ids: readonly string[], aspectPreset: string) => void
  handleExportCancel: () => void
  handleOpenExportFolder: () => void
  clearExportFolderPath: () => void
  setMixVoiceVolume: (volume: number) => void
  setMixBgmVolume: (volume: number) => void
  setMixVoiceSpeed: (speed: number) => void
  markLeaving: () => void
}

export interface EasyMixPreviewPaneProps {
  pageKey?: string
  items: readonly EasyMixVariant[]
  /** What the user should know of them. */
  warnings: readonly string[]
  aspectPreset: string
  loading: boolean
  skeletonCount: number
  exporting: boolean
  onExportSelected: (ids: readonly string[]) => void
  voiceVolume: number
  bgmVolume: number
  voiceSpeed: number | null
  onVoiceVolumeChange: (volume: number) => void
  onBgmVolumeChange: (volume: number) => void
  onVoiceSpeedChange: (speed: number) => void
}
