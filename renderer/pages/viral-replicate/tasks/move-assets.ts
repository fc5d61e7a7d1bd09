// What a task is made of has to lie in its project.
import type { CloudItem, CloudUploadType } from '../../../../common/records/cloud'
import { FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { ask } from '../document/ask'

export interface TaskFile {
  id: number
  uploadType: CloudUploadType
}

const DEEPEST_FOLDER = 64

async function foldersOf(uploadType: CloudUploadType): Promise<Map<number, CloudItem>> {
  const { folders } = await ask(window.cloud.folders({ uploadType }), 'aiFilm.err.loadCatalog')
  const byId = new Map<number, CloudItem>()
  const add = (folder: CloudItem) => {
    byId.set(folder.id, folder)
    folder.children?.forEach(add)
  }
  folders.forEach(add)
  return byId
}

/** 0 outside every project. */
function projectAbove(parentId: number, folders: ReadonlyMap<number, CloudItem>): number {
  let id = parentId
  for (let level = 0; level < DEEPEST_FOLDER && id; level++) {
    const folder = folders.get(id)
    if (!folder) return 0
    if (folder.folderRole === FOLDER_ROLE.project) return folder.id
    if (folder.folderRole === FOLDER_ROLE.contentRoot) return folder.parentId
    id = folder.parentId
  }
  return 0
}

/** The project of each file that still exists. */
async function resolveAssetProjects(files: readonly TaskFile[]): Promise<Map<number, number>> {
  const { items } = await ask(window.cloud.query({ ids: files.map(({ id }) => id) }), 'aiFilm.err.readAsset')
  const trees = new Map<CloudUploadType, Promise<Map<number, CloudItem>>>()
  const projects = new Map<number, number>()
  for (const item of items) {
    const uploadType = item.uploadType || files.find(({ id }) => id === item.id)?.uploadType
    if (!uploadType) continue
    const tree = trees.get(uploadType) ?? foldersOf(uploadType)
    trees.set(uploadType, tree)
    projects.set(item.id, projectAbove(item.parentId, await tree))
  }
  return projects
}

export async function moveAssetsToProject(wanted: readonly TaskFile[], targetParentId: number): Promise<void> {
  // Pictures made by the AI tools have numbers below 0 and lie in no folder.
  const files = [...new Map(wanted.filter(({ id }) => id > 0).map((file) => [file.id, file])).values()]
  if (!files.length) return
  const projects = await resolveAssetProjects(files)
  // A file that is gone would make the whole move fail; what it was for is told later.
  const outside = files.filter(({ id }) => projects.has(id) && projects.get(id) !== targetParentId)
  for (const uploadType of new Set(outside.map((file) => file.uploadType))) {
    const ids = outside.filter((file) => file.uploadType === uploadType).map(({ id }) => id)
    await ask(window.cloud.move({ ids, targetParentId }), 'aiFilm.err.moveAssetFailed')
  }
}
