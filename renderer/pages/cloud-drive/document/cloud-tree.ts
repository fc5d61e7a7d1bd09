import type { CloudItem, CloudUploadType, MaterialProject } from '../../../../common/records/cloud'
import { FOLDER_ROLE, type FolderRecord, flattenFolderTree } from '../../../library/catalog/catalog-tree'

/** Videos, music and pictures each have folders of their own. */
export type DriveSpace = 1 | 4 | 6
/** In the order in which they name and place what they share. */
export const DRIVE_SPACES: readonly DriveSpace[] = [1, 6, 4]

export const spaceOf = (uploadType: CloudUploadType | undefined): DriveSpace =>
  uploadType === 4 || uploadType === 6 ? uploadType : 1

const SHARED_PROJECT_NAME = '共享项目'

/** One row: the folders of one name at one place, whatever their space. */
export interface CloudTreeNode {
  /** Of its first space; below 0 for a project that has no folder there. */
  id: number
  name: string
  parentId: number
  children: CloudTreeNode[]
  folderRole: number
  uploadType: DriveSpace
  folderIds: Partial<Record<DriveSpace, number>>
  /** Of projects alone. */
  projectId?: number
  shared?: boolean
}

export interface SpaceFolders {
  uploadType: DriveSpace
  folders: readonly CloudItem[]
}

/** Folders that every project has, and older ones by their names. Nobody needs to see them between project and content. */
const HOISTED_FOLDER_NAMES: ReadonlySet<string> = new Set([
  '视频',
  '图片',
  '音乐',
  '音频',
  '爆款复刻',
  '爆款裂变',
  '批量混剪',
  'AI商品图',
  'AI电商图',
  'AI图片',
])

const isHoistedFolder = ({ folderRole, name }: FolderRecord): boolean =>
  folderRole === FOLDER_ROLE.contentRoot || folderRole === FOLDER_ROLE.business || HOISTED_FOLDER_NAMES.has(name.trim())

function groupTreeByProject(
  projects: readonly MaterialProject[],
  { uploadType, folders }: SpaceFolders,
): CloudTreeNode[] {
  const byParent = new Map<number, FolderRecord[]>()
  for (const folder of flattenFolderTree(folders)) {
    const siblings = byParent.get(folder.parentId)
    if (siblings) siblings.push(folder)
    else byParent.set(folder.parentId, [folder])
  }
  const nodesBelow = (parentId: number): CloudTreeNode[] =>
    (byParent.get(parentId) ?? []).flatMap((folder): CloudTreeNode[] => {
      if (folder.folderRole === FOLDER_ROLE.project) return []
      const children = nodesBelow(folder.id)
      if (isHoistedFolder(folder)) return children
      const { id, name } = folder
      const space = spaceOf(folder.uploadType ?? uploadType)
      return [{ id, name, parentId, children, folderRole: 0, uploadType: space, folderIds: { [space]: id } }]
    })
  return projects.map(({ id: projectId, name }) => {
    const root = byParent.get(projectId)?.find(({ folderRole }) => folderRole === FOLDER_ROLE.contentRoot)
    return {
      id: root?.id ?? -projectId,
      name,
      parentId: 0,
      children: root ? nodesBelow(root.id) : [],
      folderRole: FOLDER_ROLE.project,
      uploadType,
      folderIds: root ? { [uploadType]: root.id } : {},
      projectId,
      shared: name === SHARED_PROJECT_NAME,
    }
  })
}

/** Folders of one name become one row; two of one space stay two. */
function mergeByName(first: readonly CloudTreeNode[], later: readonly CloudTreeNode[]): CloudTreeNode[] {
  const merged = [...first]
  const places = new Map<string, number>()
  for (const [place, { name }] of first.entries()) if (!places.has(name)) places.set(name, place)
  for (const node of later) {
    const place = places.get(node.name)
    const known = place === undefined ? undefined : merged[place]
    if (place === undefined || !known) {
      merged.push(node)
      continue
    }
    places.delete(node.name)
    merged[place] = mergeNode(known, node)
  }
  return merged
}

const mergeNode = (known: CloudTreeNode, later: CloudTreeNode): CloudTreeNode => ({
  ...known,
  folderIds: { ...later.folderIds, ...known.folderIds },
  children: mergeByName(known.children, later.children),
})

/** A row for each project, with what all spaces hold below it. */
export function mergeProjectTrees(
  projects: readonly MaterialProject[],
  spaces: readonly SpaceFolders[],
): CloudTreeNode[] {
  const [first = [], ...later] = spaces.map((space) => groupTreeByProject(projects, space))
  return first.map((project, index) =>
    later.reduce((known, tree) => (tree[index] ? mergeNode(known, tree[index]) : known), project),
  )
}

export const isProjectNode = ({ folderRole }: CloudTreeNode): boolean => folderRole === FOLDER_ROLE.project

export const isDraggableTreeNode = (node: CloudTreeNode): boolean => (isProjectNode(node) ? !node.shared : true)

/** Projects are moved, renamed and deleted by their own id, not by that of their content. */
export const moveIdOf = (node: CloudTreeNode): number => node.projectId ?? node.id

const hasFolder = ({ id, folderIds }: CloudTreeNode, folderId: number): boolean =>
  id === folderId || Object.values(folderIds).includes(folderId)

/** From the top down to the folder, of whichever space it is; empty when it has no row. */
export function findTreePath(nodes: readonly CloudTreeNode[], folderId: number): CloudTreeNode[] {
  for (const node of nodes) {
    if (hasFolder(node, folderId)) return [node]
    const below = findTreePath(node.children, folderId)
    if (below.length) return [node, ...below]
  }
  return []
}

export const findTreeNode = (nodes: readonly CloudTreeNode[], folderId: number): CloudTreeNode | undefined =>
  findTreePath(nodes, folderId).at(-1)

/** Names, not ids: what is expanded stays so when spaces come and go. */
export const treeExpandKey = (path: readonly Pick<CloudTreeNode, 'name' | 'projectId'>[]): string => {
  const [project, ...below] = path
  return [project?.projectId ?? 0, ...(below.length ? below.map(({ name }) => name) : [''])].join('\u0001')
}

export interface TreeRow {
  node: CloudTreeNode
  /** Down to the row itself. */
  path: readonly CloudTreeNode[]
  key: string
  expanded: boolean
}

/** What a tree shows, from top to bottom. */
export function visibleRows(
  nodes: readonly CloudTreeNode[],
  isExpanded: (key: string) => boolean,
  above: readonly CloudTreeNode[] = [],
): TreeRow[] {
  return nodes.flatMap((node) => {
    const path = [...above, node]
    const key = treeExpandKey(path)
    const expanded = node.children.length > 0 && isExpanded(key)
    const row = { node, path, key, expanded }
    return expanded ? [row, ...visibleRows(node.children, isExpanded, path)] : [row]
  })
}

export const collectExpandKeys = (nodes: readonly CloudTreeNode[]): string[] =>
  visibleRows(nodes, () => true).flatMap(({ node, key }) => (node.children.length ? key : []))
