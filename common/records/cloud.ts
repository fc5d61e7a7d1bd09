// Cloud drive, libraries and the upload queue, as the backend and the pages exchange them.

/** 1 materials and clips, 2 works and exports, 3 draft box, 4 music and audio, 6 images. */
export type CloudUploadType = 1 | 2 | 3 | 4 | 6

export interface CloudItem {
  id: number
  name: string
  folder: boolean
  parentId: number
  uploadType: CloudUploadType
  /** 0 ordinary, 1 material project, 2 a project's content root, 3 hidden folder of task outputs. */
  folderRole?: number
  businessKind?: number
  businessItemCount?: number
  /** 10..19 video, 20..29 image, 30..39 audio, 0 anything else. */
  fileFormat?: number
  extension?: string
  fileSize?: number
  mimeType?: string
  url?: string
  coverUrl?: string
  spriteUrl?: string
  indexJson?: string
  /** 0 passed, 1 under review, 2 rejected. */
  moderationStatus?: number
  status?: number
  createTime?: string
  updateTime?: string
  childFileCount?: number
  childFolderCount?: number
  previewCovers?: string[]
  previewCoverFormats?: number[]
  previewExtraCount?: number
  children?: CloudItem[]
}

export interface MaterialProject {
  id: number
  name: string
}

export interface MaterialProjectRoots {
  projectId: number
  videoFolderId: number
  imageFolderId: number
  musicFolderId: number
  cloneFolderId: number
  remixFolderId: number
  aiImageFolderId: number
}

export type MediaFilter = 'all' | 'video' | 'audio' | 'image'
export type RecycleFilter = 'all' | 'video' | 'music' | 'image'
export type SortField = 'default' | 'createTime' | 'updateTime' | 'name' | 'fileSize'
export type SortOrder = 'asc' | 'desc'

export interface BrowseQuery {
  uploadType: CloudUploadType
  folderId: number
  mediaType?: MediaFilter
  sortField?: SortField
  sortOrder?: SortOrder
  page?: number
  size?: number
  keyword?: string
  path?: string
  /** Only what tells the entries apart: a large folder is long, and most of it are addresses and sprite indexes. */
  brief?: boolean
}
export interface AllFilesQuery {
  mediaType: MediaFilter
  sortField: SortField
  sortOrder: SortOrder
  page: number
  size: number
  keyword?: string
}
export interface RecycleQuery {
  mediaFilter: RecycleFilter
  sortField: SortField
  sortOrder: SortOrder
  size: number
  cursor?: string
  folderId?: number
}

export interface FileListing {
  items: CloudItem[]
  fileCount: number
  totalSize: number
}
export interface FolderListing extends FileListing {
  /** The folder really listed; it differs from the one asked for when a project stands for its content root. */
  folderId: number
}
export interface RecycleListing extends FileListing {
  hasMore: boolean
  nextCursor: string | null
}
export interface FolderTree {
  folders: CloudItem[]
  sharedCatalogId: number
}
export interface NewFolder {
  uploadType: CloudUploadType
  parentId: number
  name: string
}
export interface FolderSort {
  parentId: number
  ids: number[]
  targetId?: number
  position?: 'before' | 'after'
}
export interface StorageStats {
  usedBytes: number
  quotaBytes: number
}
export type DownloadResult =
  { id: number; cancelled: true } | { id: number; cancelled: false; filePath: string } | { id: number; error: string }

export interface LocalFile {
  path: string
  name: string
}
export interface UploadedFiles {
  items: CloudItem[]
  /** "<file name>：<reason>" for each file that failed. */
  errors: string[]
  /** Names of HDR files that were converted to SDR. */
  tonemapped: string[]
}
export interface UploadProgress {
  fileName: string
  index: number
  total: number
  phase: 'prepare' | 'upload' | 'moderate' | 'confirm' | 'done' | 'error'
  label: string
  percent: number
}

export type BackgroundTaskStatus = 'queued' | 'running' | 'success' | 'error' | 'cancelled'
export interface BackgroundTask {
  id: string
  business: 'cloud-material'
  kind: 'video-upload' | 'music-link' | 'music-local'
  title: string
  status: BackgroundTaskStatus
  percent: number
  stepLabel: string
  createdAt: number
  meta: {
    uploadType?: CloudUploadType
    parentId?: number
    fileName?: string
    batchRootFolderId?: number
    cloudFileId?: number
  }
  error?: string
  dismissed?: boolean
}

export interface UploadRequest {
  uploadType: CloudUploadType
  parentId: number
  /** Dropped files and folders; without them the picker opens. */
  paths?: string[]
  pickMode?: 'files' | 'folder'
  mixedMedia?: boolean
  parentIdByType?: Partial<Record<CloudUploadType, number>>
  videoOnly?: boolean
  imageOnly?: boolean
  audioOnly?: boolean
  single?: boolean
  mediaLimits?: { video?: number; image?: number; audio?: number }
  maxBytes?: number
  allowedExts?: string[]
}
export interface UploadStarted {
  cancelled: boolean
  taskIds: string[]
  createdRootFolderIds?: number[]
}
export interface AudioExtraction {
  paths: string[]
  /** By path, for films that came from a link: what their sounds are called. */
  titles?: Record<string, string>
  parentId: number
}
export interface MusicBatchRequest {
  links?: string[]
  paths?: string[]
  vocalSeparate?: boolean
  parentId: number
}

export type LibraryKind = 'music' | 'materials' | 'my-music'
export interface LibraryItem {
  id: string
  name: string
  cover?: string
  meta?: string
  /** Seconds. */
  duration?: number
  file?: string
  preview?: string
  spriteIndexJson?: string
  spriteSheetUrls?: string[]
}
export interface LibraryQuery {
  kind: LibraryKind
  keyword?: string
  mood?: string
  tag?: string
  page?: number
  pageSize?: number
  folderId?: number
}
export interface LibraryPage {
  items: LibraryItem[]
  total: number
  page: number
  pageSize: number
}

export interface StickerCategory {
  sourceCategoryId: number
  categoryName: string
}
export interface StickerAsset {
  id: number
  title: string
  description?: string
  previewUrl: string
  assetUrl: string
  categoryName?: string
}

export interface EasyMixLocalVideo {
  id: string
  path: string
  playUrl: string
  name: string
  durationSeconds: number
  coverPath?: string
  coverUrl?: string
  width: number
  height: number
  spriteReady: boolean
  spriteUrl?: string
  indexJson?: string
}
