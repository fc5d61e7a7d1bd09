// AI pictures. genType: 1 hot cover, 2 product set, 3 detail page, 4 image replacement.

export interface ImageGenOptions {
  /**
   * Only `models` has a known shape; anything read through the index signature comes back as
   * `unknown` and must be narrowed before use.
   */
  models: { type: number; name?: string }[]
  [field: string]: unknown
}
export interface ImageInput {
  inputImages: string[]
  /**
   * Both input lists are required, so a request without files of one kind carries an empty array
   * there, not a missing field.
   */
  inputCloudFileIds: number[]
  generateCount?: number
}
export interface ImageUnderstandRequest {
  genType: number
  inputImages: string[]
  inputCloudFileIds: number[]
}
export interface ImageUnderstanding {
  productName: string
  sellingPointsText: string
}
export interface ImageTaskRequest {
  genType: number
  projectId: number
  modelType: number
  sizeCode: number
  imageType: string
  reuseTaskIds: number[]
  productName: string
  instruction: string
  autoPrompt: boolean
  generateCount: number
  batchId?: string
  sceneTypes?: number[]
  /**
   * A number or a boolean, so a strict comparison with 1 misses `true`; handle both forms.
   */
  insightMode?: number | boolean
  languageCode?: number
  colorSchemeCode?: number
  items: ImageInput[]
}
/**
 * Holds a picture either by text or by file id; test with `in` to find which before reading it.
 */
export type ReplacementRef = { image: string } | { cloudFileId: number }
export interface ReplicateMergeRequest {
  referenceImage?: string
  referenceCloudFileId?: number
  replacementRefs: ReplacementRef[]
  reuseTaskIds: number[]
}
export interface ReplicateTaskRequest extends ReplicateMergeRequest {
  projectId: number
  modelType: number
  referenceWidth?: number
  referenceHeight?: number
  prompt: string
}
export interface ImageGenResult {
  index: number
  /** 0 waiting, 2 done, 3 failed. */
  status: number
  statusLabel: string
  ossKey: string
  url: string
  headline?: string
  sceneType?: number
  sceneTypeLabel?: string
}
/**
 * The task and its results count their states differently: 2 and 3 mean done and failed in both,
 * but 1, running, is listed for the task alone.
 */
export interface ImageGenTask {
  id: number
  batchId: string
  genType: number
  genTypeLabel: string
  /** 0 queued, 1 running, 2 done, 3 failed. */
  taskStatus: number
  taskStatusLabel: string
  createTime: string
  updateTime: string
  instruction: string
  productName: string
  inputImages: string[]
  inputImageKeys: string[]
  generateCount: number
  sizeCode: number
  replicateSize?: string
  sceneTypes?: number[]
  insightMode?: number | boolean
  languageCode?: number
  colorSchemeCode?: number
  textEdit?: boolean
  aiEdit?: boolean
  imageType?: string
  results: ImageGenResult[]
}
export interface ImageTaskQuery {
  genType?: number
  page?: number
  pageSize?: number
  projectId?: number
  recycled?: boolean
  sortField?: 'createTime' | 'updateTime'
}
/**
 * The ids and the index are common to both forms. Check for `edits` or `instruction` to learn
 * whether exact replacements or a free request is meant.
 */
export type ImageTextEdit = { taskId: number; resultIndex: number; projectId: number } & (
  | { edits: { from: string; to: string }[] }
  | { instruction: string }
)
export interface ImageResultRef {
  taskId: number
  index: number
}
export interface SavedImages {
  cancelled: boolean
  saved: number
  failed: number
  directory?: string
  error?: string
}
