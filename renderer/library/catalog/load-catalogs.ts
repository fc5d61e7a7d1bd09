import type { CloudUploadType, MaterialProject } from '../../../common/records/cloud'
import type { IpcResult } from '../../../common/result'
import { translate } from '../../i18n/translate'
import {
  buildCatalogTree,
  type CatalogNode,
  FOLDER_ROLE,
  type FolderRecord,
  flattenFolderTree,
  isSharedCatalogName,
} from './catalog-tree'

export interface CatalogLoadResult {
  catalogs: CatalogNode[]
  /** The folder that the whole team shares; 0 where there is none. */
  sharedCatalogId: number
}

function dataOf<Data>(answer: IpcResult<Data>): Data {
  const data = answer.ok ? answer.data : undefined
  if (!data) throw new Error((!answer.ok && answer.error) || translate('aiFilm.picker.loadCatalogsFailed'))
  return data
}

/** The material projects, as a flat list. */
export async function loadProjectCatalogs(): Promise<CatalogLoadResult> {
  const projects = dataOf(await window.cloud.materialProjects())
  const catalogs = projects.map(
    ({ id, name }): CatalogNode => ({
      id,
      name,
      shared: isSharedCatalogName(name),
      parentId: 0,
      children: [],
      project: true,
    }),
  )
  return { catalogs, sharedCatalogId: 0 }
}

/** The folders of an upload type; where the drive keeps a content root for each project, under these. */
export async function loadFolderCatalogs(uploadType: CloudUploadType = 1): Promise<CatalogLoadResult> {
  const { cloud } = window
  const [answer, projects] = await Promise.all([cloud.folders({ uploadType }), cloud.materialProjects()])
  const { folders, sharedCatalogId = 0 } = dataOf(answer)
  const all = flattenFolderTree(folders)
  const roots = all.filter(
    (folder) => folder.folderRole === FOLDER_ROLE.contentRoot && folder.uploadType === uploadType,
  )
  if (roots.length) {
    const catalogs = roots.map((root) => contentRootCatalog(root, all, projects.ok ? projects.data : []))
    return { catalogs, sharedCatalogId: 0 }
  }
  const catalogs = buildCatalogTree(folders, sharedCatalogId)
  return { catalogs: [...catalogs.filter(isShared), ...catalogs.filter((node) => !node.shared)], sharedCatalogId }
}

const isShared = ({ shared }: CatalogNode) => shared

function contentRootCatalog(root: FolderRecord, all: FolderRecord[], projects: MaterialProject[]): CatalogNode {
  const project = projects.find(({ id }) => id === root.parentId)
  return {
    id: root.id,
    name: project ? `${project.name} / ${root.name}` : root.name,
    shared: false,
    parentId: 0,
    children: ordinaryFoldersBelow(root.id, all),
    locked: true,
    projectId: root.parentId || undefined,
  }
}

const ordinaryFoldersBelow = (parentId: number, all: FolderRecord[]): CatalogNode[] =>
  all
    .filter((folder) => folder.parentId === parentId && !folder.folderRole)
    .map(({ id, name }) => ({ id, name, shared: false, parentId, children: ordinaryFoldersBelow(id, all) }))
