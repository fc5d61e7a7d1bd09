// Remix tasks: a source video, its script shots, the documents built on it and the films made from it.

/** A file as tasks and exports name it. */
export interface FileRecord {
  id: number
  name: string
  url: string
  coverUrl?: string
  spriteUrl?: string
  indexJson?: string
  fileSize?: number
  extension?: string
}

/**
 * Positions and lengths are in milliseconds. The suggested duration is a field of its own, so it
 * need not equal `endMs - startMs`.
 */
export interface TaskShot {
  shotId: string
  shotName: string
  sort: number
  sceneDesc: string
  startMs: number
  endMs: number
  suggestedDurationMs: number
  scriptText: string
  rewriteTexts: string[]
  noSourceVideo?: boolean
}
/** As stored: any field may be missing, and unknown ones are kept. */
export type StoredShot = Partial<TaskShot> & { [field: string]: unknown }

/**
 * Both titles are optional, so code that shows a name needs a fallback for when neither is set.
 * The shots are in their stored form, where even `shotId` may be missing.
 */
export interface RemixTask {
  taskId: number
  title?: string
  taskTitle?: string
  /** 0 in work, 1 ready, 2 failed. */
  taskStatus: 0 | 1 | 2
  /** 1 local file, 2 share link, 3 blank. */
  sourceType: 1 | 2 | 3
  catalogId?: number
  videoFile?: FileRecord
  sourceVideoFile?: FileRecord
  audioFile?: FileRecord
  asrJson?: unknown
  rewriteShots?: StoredShot[]
  rewriteLimits?: {
    maxProductNameLength?: number
    maxProductIntroLength?: number
    maxOtherRequirementsLength?: number
  }
  hasEditJson?: boolean
  /**
   * Can be absent, null or an object. The loose record type promises nothing about the content, so
   * check it before treating it as a timeline document.
   */
  editJson?: Record<string, unknown> | null
  easyMixJson?: Record<string, unknown> | null
  createTime?: string
  updateTime?: string
}

/**
 * Unlike `RemixTask` it has no status and none of the documents, so opening a work for editing
 * needs the task itself, found by `taskId`.
 */
export interface RemixWork {
  taskId: number
  taskTitle?: string
  title?: string
  sourceType: 1 | 2 | 3
  sourceVideoFile?: FileRecord
  videoFile?: FileRecord
  coverUrl?: string
  updateTime?: string
  exportCount?: number
  projectId?: number
  catalogId?: number
  projectName?: string
  catalogName?: string
}
export interface WorksQuery {
  catalogId?: number
  page?: number
  size?: number
  keyword?: string
  recycled?: boolean
}
export interface WorksPage {
  items: RemixWork[]
  page: number
  total: number
  totalPages: number
}
/**
 * The export and its cloud file have separate ids, which must not be swapped. `resultFile` may be
 * missing even when both ids are there.
 */
export interface RemixExport {
  exportId: number
  cloudFileId: number
  createTime: string
  resultFile?: FileRecord
}

export interface RewriteRequest {
  count: number
  productName: string
  productIntro: string
  otherRequirements?: string
  shotIds: string[]
  /** The lines of each shot as they are now. */
  shotTexts?: Record<string, string[]>
}
/**
 * The codes are not those of `RemixTask.taskStatus`: 2 is failed in both, but 3, cancelled, exists
 * just here.
 */
export interface RewriteRecord {
  rewriteId: number
  /** 0 running, 1 success, 2 failed, 3 cancelled. */
  rewriteStatus: number
  createTime?: string
  rewriteCount?: number
  productName?: string
  productIntro?: string
  otherRequirements?: string
  remark?: string
  selectedShotIds?: string[]
  originalShots?: { shotId: string; rewriteTexts: string[] }[]
}

export interface AiTemplateRow {
  scriptNo: number
  lines: string[]
  sceneDesc: string
}
/**
 * The status is an open string, so a check of it needs a branch for values it does not know;
 * `data` and `message` may both be missing.
 */
export interface AiTemplateJob {
  status: string
  data?: AiTemplateRow[]
  message?: string
}
export interface AiChatHistoryEntry {
  id: number
  title: string
  /**
   * A string that must be parsed before use and serialised again before it is stored.
   */
  messagesJson: string
  starred?: boolean
  createTime?: string
}

export interface OriginalClipsRequest {
  taskId: number
  videoUrl: string
  parentId: number
  title: string
  /**
   * Each clip is a range in milliseconds: from 1500 to 4000 is a cut of 2500 ms.
   */
  clips: { shotId: string; sort: number; startMs: number; endMs: number }[]
}
/**
 * `index`, `total` and `sort` are optional in every phase, so a display must manage with `phase`
 * and `percent` alone.
 */
export interface OriginalClipsProgress {
  taskId: number
  phase: 'downloading' | 'cutting' | 'uploading' | 'done'
  percent: number
  index?: number
  total?: number
  sort?: number
}

/**
 * The type lets both `url` and `localFile` be missing, so whoever builds it must make sure that a
 * source is given.
 */
export interface RemakeSource {
  url?: string
  localFile?: string
  catalogId: number
}
export interface RemakeResult {
  taskId: number
  taskStatus: number
  videoCloudFileId: number
  audioCloudFileId: number
  local: boolean
  /** True when an earlier task of the same link was taken over. */
  reused: boolean
}

export interface WatermarkResult {
  noWatermarkUrl: string
  videoPath: string
  coverPath: string
  mp3Path: string
  taskId: string
  /** As the platform shows it; may be empty. */
  title: string
}

export interface SpeechSegment {
  index: number
  startMs: number
  endMs: number
  text: string
}
export interface SmartParseRequest {
  url?: string
  localFile?: string
  videoOnly?: boolean
}
/**
 * Durations here are in seconds, while the segments count milliseconds: a film of 12.5 seconds
 * ends at 12500 in `endMs`. Convert before comparing the two.
 */
export interface SmartParseResult {
  meta: {
    platform: string
    url: string
    title: string
    author: string
    durationSec: number
    coverUrl: string
  }
  pipeline: {
    source: { filePath: string; fileName: string; durationSec: number }
    fullText?: string
    textSegments?: SpeechSegment[]
    semanticSegments?: SpeechSegment[]
    resultFile?: string
  }
}

export interface AiChatRequest {
  userText: string
  shots: { name: string; talk: string; sceneDesc?: string }[]
  history: { role: string; content: string }[]
}
/**
 * The lines are a list here, whereas `AiChatRequest` sends the talk of a shot as one string.
 */
export interface ShotReply {
  shotName: string
  lines: string[]
  sceneDesc: string
  shotIndex: number
}
export interface AiChatReply {
  content: string
  shots: ShotReply[]
  n: number
}
