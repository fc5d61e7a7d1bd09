import type { CloudItem } from '../../../common/records/cloud'

/** A folder of the cloud drive, or a material project. */
export interface CatalogNode {
  id: number
  name: string
  shared: boolean
  /** 0 at the top. */
  parentId: number
  children: CatalogNode[]
  /** A project's content root or a hidden folder: it keeps its name and place, and only takes what is dropped into it. */
  locked?: boolean
  /** A hidden folder of task outputs, which takes no drops. */
  business?: boolean
  project?: boolean
  /** The project that a content root belongs to. */
  projectId?: number
}

export type FolderRecord = Pick<CloudItem, 'id' | 'name' | 'parentId' | 'folderRole' | 'uploadType'> & {
  children?: FolderRecord[]
}

export const FOLDER_ROLE = { ordinary: 0, project: 1, contentRoot: 2, business: 3 } as const

const SHARED_CATALOG_NAMES: readonly string[] = ['共享项目', '默认项目']
export const isSharedCatalogName = (name: string): boolean => SHARED_CATALOG_NAMES.includes(name.trim())

/** Each parent before its children. */
export const flattenFolderTree = (folders: readonly FolderRecord[]): FolderRecord[] =>
  folders.flatMap((folder) => [folder, ...flattenFolderTree(folder.children ?? [])])

function toCatalogNode({ id, name, parentId, folderRole }: FolderRecord, sharedCatalogId: number): CatalogNode {
  const { project, contentRoot, business } = FOLDER_ROLE
  return {
    id,
    name,
    shared: sharedCatalogId > 0 && id === sharedCatalogId,
    parentId: Number(parentId) || 0,
    children: [],
    locked: folderRole === contentRoot || folderRole === business,
    business: folderRole === business,
    project: folderRole === project,
    projectId: folderRole === contentRoot ? parentId : undefined,
  }
}

export function buildCatalogTree(folders: readonly FolderRecord[], sharedCatalogId: number): CatalogNode[] {
  const nodes = new Map<number, CatalogNode>()
  for (const folder of flattenFolderTree(folders))
    if (!nodes.has(folder.id)) nodes.set(folder.id, toCatalogNode(folder, sharedCatalogId))
  const top: CatalogNode[] = []
  for (const node of nodes.values()) {
    const parent = node.parentId > 0 ? nodes.get(node.parentId) : undefined
    if (parent && parent !== node) parent.children.push(node)
    else {
      node.parentId = 0
      top.push(node)
    }
  }
  return top
}

/** From the top down to the catalog; empty when there is none of that id. */
export function findCatalogPath(catalogs: readonly CatalogNode[], id: number): CatalogNode[] {
  for (const node of catalogs) {
    const below = node.id === id ? [] : findCatalogPath(node.children, id)
    if (node.id === id || below.length) return [node, ...below]
  }
  return []
}

export const findCatalogNode = (catalogs: readonly CatalogNode[], id: number): CatalogNode | undefined =>
  findCatalogPath(catalogs, id).at(-1)

export const collectParentCatalogIds = (catalogs: readonly CatalogNode[]): number[] =>
  catalogs.flatMap(({ id, children }) => (children.length ? [id, ...collectParentCatalogIds(children)] : []))

export const catalogChildren = (catalogs: readonly CatalogNode[], parentId: number): readonly CatalogNode[] =>
  parentId === 0 ? catalogs : (findCatalogNode(catalogs, parentId)?.children ?? [])

export const isCatalogDescendant = (catalogs: readonly CatalogNode[], ancestorId: number, id: number): boolean =>
  findCatalogNode(findCatalogNode(catalogs, ancestorId)?.children ?? [], id) !== undefined
