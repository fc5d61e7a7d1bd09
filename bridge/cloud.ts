/*
 * Contract for stored files, folders, projects and the recycle bin. Every request here is wrapped,
 * so a page gets an envelope and has to test `ok` before it reads `data`; a failed call does not
 * show up as missing data. Upload progress is the one push: it travels apart from the upload's own
 * answer, and subscribing returns a function that removes the listener.
 */
import type {
  AllFilesQuery,
  BrowseQuery,
  CloudItem,
  CloudUploadType,
  DownloadResult,
  FileListing,
  FolderListing,
  FolderSort,
  FolderTree,
  LocalFile,
  MaterialProject,
  MaterialProjectRoots,
  NewFolder,
  RecycleFilter,
  RecycleListing,
  RecycleQuery,
  StorageStats,
  UploadedFiles,
  UploadProgress,
} from '../common/records/cloud'
import { push, wrapped } from './member'

/**
 * An object instead of a bare array, so that a request can add fields by intersection: move sends
 * { ids: [4, 5], targetParentId: 9 }.
 */
type Ids = { ids: number[] }
/**
 * The count sits inside the envelope: three changed rows reach the page as { ok: true, data: {
 * affected: 3 } }.
 */
type Affected = { affected: number }

/**
 * Deleted ids can later go to restore or to purge, which take the same request shape. The answer
 * of query can be shorter than its ids, so match items by id and not by position. In pickAndUpload
 * `cancelled` is optional: when it is absent, the user did not cancel. uploadPaths opens no such
 * question, as the page names the files itself.
 */
export const cloud = {
  browse: wrapped<(query: BrowseQuery) => FolderListing>('cloud:browse'),
  allFiles: wrapped<(query: AllFilesQuery) => FileListing>('cloud:allFiles'),
  folders: wrapped<(query: { uploadType: CloudUploadType }) => FolderTree>('cloud:folders'),
  materialProjects: wrapped<() => MaterialProject[]>('cloud:materialProjects'),
  materialProjectRoots: wrapped<(query: { projectId: number }) => MaterialProjectRoots>('cloud:materialProjectRoots'),
  createMaterialProject: wrapped<(project: { name: string }) => MaterialProject>('cloud:createMaterialProject'),
  stats: wrapped<() => StorageStats>('cloud:stats'),
  createFolders: wrapped<(request: { items: NewFolder[] }) => { items: CloudItem[] }>('cloud:createFolders'),
  rename: wrapped<(request: { items: { id: number; newName: string }[] }) => unknown>('cloud:rename'),
  move: wrapped<(request: Ids & { targetParentId: number }) => Affected>('cloud:move'),
  sortFolders: wrapped<(request: FolderSort) => unknown>('cloud:sortFolders'),
  /** Into the recycle bin, folders with their content. */
  delete: wrapped<(request: Ids) => Affected>('cloud:delete'),
  /** For good. */
  purge: wrapped<(request: Ids) => Affected>('cloud:purge'),
  restore: wrapped<(request: Ids) => Affected>('cloud:restore'),
  recycle: wrapped<(query: RecycleQuery) => RecycleListing>('cloud:recycle'),
  recycleEmpty: wrapped<(query?: { mediaFilter?: RecycleFilter }) => Affected>('cloud:recycleEmpty'),
  recyclePurgeExpired: wrapped<() => Affected>('cloud:recyclePurgeExpired'),
  /** Only those that still exist. */
  query: wrapped<(request: Ids) => { items: CloudItem[] }>('cloud:query'),
  download: wrapped<(request: Ids) => { items: DownloadResult[] }>('cloud:download'),
  pickAndUpload:
    wrapped<(target: { uploadType: CloudUploadType; parentId: number }) => UploadedFiles & { cancelled?: boolean }>(
      'cloud:pickAndUpload',
    ),
  uploadPaths:
    wrapped<(request: { uploadType: CloudUploadType; parentId: number; files: LocalFile[] }) => UploadedFiles>(
      'cloud:uploadPaths',
    ),
  createProject: wrapped<(project: { name: string }) => MaterialProject>('cloud:createProject'),
  renameProject: wrapped<(project: MaterialProject) => unknown>('cloud:renameProject'),
  deleteProject: wrapped<(project: { id: number }) => Affected>('cloud:deleteProject'),
  ensureProjectFolder:
    wrapped<(query: { projectId: number; uploadType: CloudUploadType }) => { folderId: number }>(
      'cloud:ensureProjectFolder',
    ),
  onUploadProgress: push<UploadProgress>('cloud:upload-progress'),
}
