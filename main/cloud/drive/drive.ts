// The cloud drive as other features of the main process use it.
import type {
  BrowseQuery,
  CloudItem,
  CloudUploadType,
  FolderListing,
  FolderTree,
  MaterialProjectRoots,
  NewFolder,
} from '../../../common/records/cloud'
import { postJson, requestJson } from '../../core/backend-client'
import { distinctIds } from '../ids'
import { DRIVE_API, withQuery } from '../paths'
import { completeFolder, withCompleteFolders } from './folder-items'

type Affected = { affected: number }

/** Without `page` and `size` the whole folder. */
export async function browse(query: BrowseQuery): Promise<FolderListing> {
  const { uploadType, folderId, mediaType, sortField, sortOrder, page, size, keyword, path } = query
  const given = { uploadType, folderId, mediaType, sortField, sortOrder, page, size, keyword, path }
  return withCompleteFolders(await requestJson<FolderListing>(withQuery(DRIVE_API.browse, given)))
}

export async function folderTree(uploadType: CloudUploadType): Promise<FolderTree> {
  const tree = await requestJson<FolderTree>(withQuery(DRIVE_API.folders, { uploadType }))
  return { ...tree, folders: (tree?.folders ?? []).map(completeFolder) }
}

/** Answers the new folders in the order given. */
export const createFolders = async (items: NewFolder[]): Promise<{ items: CloudItem[] }> =>
  withCompleteFolders(await postJson(DRIVE_API.newFolders, { items }))

export const projectRoots = (projectId: number): Promise<MaterialProjectRoots> =>
  requestJson(withQuery(DRIVE_API.projectRoots, { projectId }))

/** Only those that still exist. */
export const queryItems = async (ids: number[]): Promise<{ items: CloudItem[] }> =>
  withCompleteFolders(await postJson(DRIVE_API.query, { ids: distinctIds(ids) }, { onlyAsks: true }))

/** Into the recycle bin, folders with their content. */
export const recycleItems = (ids: number[]): Promise<Affected> => postJson(DRIVE_API.delete, { ids: distinctIds(ids) })
export const restoreItems = (ids: number[]): Promise<Affected> => postJson(DRIVE_API.restore, { ids: distinctIds(ids) })
/** For good. */
export const purgeItems = (ids: number[]): Promise<Affected> => postJson(DRIVE_API.purge, { ids: distinctIds(ids) })
