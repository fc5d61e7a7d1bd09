import type { CloudUploadType } from '../../common/records/cloud'
import type { Store } from './store'

export interface Enterprise {
  id: number
  code: string
  name: string
  quotaBytes: number
  /** The folder under which all material projects lie. */
  sharedCatalogId: number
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

/** Every table of the service. */
export const openState = (store: Store) => ({
  enterprises: store.table<Enterprise>('enterprises'),
  users: store.table<User>('users'),
  logins: store.table<Login>('logins'),
  feedback: store.table<FeedbackReport>('feedback'),
  drive: store.table<DriveEntry>('drive'),
})
export type State = ReturnType<typeof openState>
