import type { CloneCreateRequest, ClonePlayback } from '../../common/records/clone'
import type { CloudUploadType } from '../../common/records/cloud'
import type { RewriteRequest, StoredShot } from '../../common/records/remix'
import type { Speaker } from '../studio/speech'
import type { Store } from './store'

export interface Enterprise {
  id: number
  code: string
  name: string
  quotaBytes: number
  /** The folder under which all material projects lie. */
  sharedCatalogId: number
  /** Only on the sample account's. */
  sampleFilled?: boolean
}
export interface User {
  id: number
  enterpriseId: number
  /** 1 owner, 2 sub-account. */
  userType: 1 | 2
  /** 1 enabled, 0 disabled. */
  status: 0 | 1
  phone: string
  nickname: string
  wechat?: { id: string; nickname: string; boundAt: number }
  /** Until when the caller, who has proved to own the old phone, may name a new one. */
  rebindUntil?: number
}
/** Only a digest of the token is kept. */
export interface Login {
  id: number
  userId: number
  tokenDigest: string
}
export interface FeedbackReport {
  id: number
  enterpriseId: number
  userId: number
  content: string
  ossKey: string
  createTime: string
}
/** A folder or file of the cloud drive; projects are folders too. */
export interface DriveEntry {
  id: number
  enterpriseId: number
  parentId: number
  name: string
  folder: boolean
  uploadType: CloudUploadType
  /** 0 ordinary, 1 material project, 2 a project's content root, 3 hidden folder of task outputs. */
  folderRole: 0 | 1 | 2 | 3
  businessKind?: number
  /** Place among the folders of one parent. */
  position: number
  createTime: string
  updateTime: string
  file?: StoredFile
  deleted?: Deletion
}
export interface StoredFile {
  objectKey: string
  size: number
  coverKey?: string
  spriteKey?: string
  indexJson?: string
}
/** Kept on the entry that was deleted itself, so that it can go back although its folders are gone. */
export interface Deletion {
  at: string
  /** The content root it lay in, 0 for the top level of a space. */
  rootId: number
  folderNames: string[]
  /** Went into the bin with the task that had put it out, and comes back with it. */
  withTask?: boolean
}

export interface ClonedVoice {
  id: number
  enterpriseId: number
  name: string
  sampleKey: string
  /** 0 cloning, 1 ready, 2 failed. */
  status: 0 | 1 | 2
  failReason: string
  speaker?: Speaker
  previewText: string
  /** 0 pending, 1 done, 2 failed. */
  previewStatus: 0 | 1 | 2
  previewKey: string
  createTime: string
  updateTime: string
}
/** A sentence to speak, known by the name that the page gave it. */
export interface Speech {
  id: number
  enterpriseId: number
  userId: number
  clientUuid: string
  text: string
  voiceId: number
  userVoiceId: number
  sampleKey: string
  /** 0 pending, 1 done, 2 failed. */
  status: 0 | 1 | 2
  audioKey: string
  /** Audio that a project keeps. */
  persist: boolean
  createTime: string
}

export interface RemixTaskRow {
  id: number
  enterpriseId: number
  title: string
  /** 0 in work, 1 ready, 2 failed. */
  status: 0 | 1 | 2
  sourceType: 1 | 2 | 3
  sourceUrl: string
  /** The material project it belongs to. */
  catalogId: number
  videoFileId: number
  audioFileId: number
  coverFileId: number
  shots: StoredShot[]
  /** The cover that the timeline editor chose. */
  coverUrl: string
  hasEdit: boolean
  recycled: boolean
  createTime: string
  updateTime: string
}
export interface RemixExportRow {
  id: number
  enterpriseId: number
  taskId: number
  cloudFileId: number
  createTime: string
}
export interface RewriteRow {
  id: number
  enterpriseId: number
  taskId: number
  /** 0 running, 1 success, 2 failed, 3 cancelled. */
  status: 0 | 1 | 2 | 3
  request: RewriteRequest
  results: { shotId: string; rewriteTexts: string[] }[]
  createTime: string
}
export interface ChatRow {
  id: number
  enterpriseId: number
  taskId: number
  title: string
  messagesJson: string
  starred: boolean
  createTime: string
}
export interface CloneRow {
  id: number
  enterpriseId: number
  userId: number
  request: CloneCreateRequest
  /** Length of the reference video, which may be deleted later. */
  sourceSeconds?: number
  /** 0 and 1 running, 2 done, 3 failed. */
  status: 0 | 1 | 2 | 3
  recycled: boolean
  resultFileId: number
  sounds: Partial<Record<CloneSound, string>>
  playback?: ClonePlayback
  createTime: string
  updateTime: string
}
/** Object keys of the tracks that the player mixes. */
export type CloneSound = 'origin' | 'vocal' | 'accompaniment' | 'voice'
export interface ImageTaskRow {
  id: number
  enterpriseId: number
  userId: number
  projectId: number
  batchId: string
  /** 1 hot cover, 2 product set, 3 detail page, 4 image replacement. */
  genType: number
  /** 0 queued, 1 running, 2 done, 3 failed. */
  status: 0 | 1 | 2 | 3
  recycled: boolean
  imageType: string
  instruction: string
  productName: string
  inputKeys: string[]
  sizeCode: number
  /** Width and height of a replacement's reference. */
  replicateSize?: string
  sceneTypes: number[]
  insightMode?: boolean
  languageCode: number
  colorSchemeCode: number
  edit?: 'text' | 'instruction'
  results: ImageResultRow[]
  createTime: string
  updateTime: string
}
export interface ImageResultRow {
  /** 0 waiting, 2 done, 3 failed. */
  status: 0 | 2 | 3
  fileId: number
  /** What is written on the picture: headline, line below, badge. */
  texts: string[]
}

/** A picture that a form may show for a long time before a task names it. */
export interface UploadRow {
  id: number
  enterpriseId: number
  objectKey: string
  /** As the user's file was called; empty when the client did not tell. */
  name: string
}

/** Every table of the service. */
export const openState = (store: Store) => ({
  enterprises: store.table<Enterprise>('enterprises'),
  users: store.table<User>('users'),
  logins: store.table<Login>('logins'),
  feedback: store.table<FeedbackReport>('feedback'),
  drive: store.table<DriveEntry>('drive'),
  voices: store.table<ClonedVoice>('voices'),
  speeches: store.table<Speech>('speeches'),
  remixTasks: store.table<RemixTaskRow>('remix-tasks'),
  remixExports: store.table<RemixExportRow>('remix-exports'),
  rewrites: store.table<RewriteRow>('rewrites'),
  chats: store.table<ChatRow>('chats'),
  clones: store.table<CloneRow>('clones'),
  images: store.table<ImageTaskRow>('images'),
  uploads: store.table<UploadRow>('uploads'),
})
export type State = ReturnType<typeof openState>
