import type { CloudUploadType, MaterialProject, MaterialProjectRoots } from '../../common/records/cloud'
import { missing, notNow } from '../base/refusal'
import type { DriveEntry, State } from '../base/state'

export const SHARED_PROJECT = '共享项目'
const CLONE_OUTPUTS = 4
const REMIX_OUTPUTS = 5
const IMAGE_OUTPUTS = 6

const CONTENT_ROOTS: { uploadType: CloudUploadType; name: string; outputs: { kind: number; name: string }[] }[] = [
  {
    uploadType: 1,
    name: '视频',
    outputs: [
      { kind: CLONE_OUTPUTS, name: '爆款复刻' },
      { kind: REMIX_OUTPUTS, name: '批量混剪' },
    ],
  },
  { uploadType: 6, name: '图片', outputs: [{ kind: IMAGE_OUTPUTS, name: 'AI图片' }] },
  { uploadType: 4, name: '音乐', outputs: [] },
]

type NewEntry = Pick<DriveEntry, 'enterpriseId' | 'parentId' | 'name' | 'uploadType'> & Partial<DriveEntry>

/** The place behind all folders of a parent. */
export function lastPosition({ drive }: State, parentId: number): number {
  const siblings = drive.where((entry) => entry.folder && entry.parentId === parentId)
  return siblings.reduce((last, { position }) => Math.max(last, position), 0) + 1
}

export function addEntry(state: State, entry: NewEntry): DriveEntry {
  const now = new Date().toISOString()
  const position = entry.folder ? lastPosition(state, entry.parentId) : 0
  return state.drive.add({ folder: false, folderRole: 0, position, createTime: now, updateTime: now, ...entry })
}

/** The folders that every project has; its ordinary folders lie below them. */
export function addContentRoots(state: State, { enterpriseId, id: projectId }: DriveEntry): void {
  for (const { uploadType, name, outputs } of CONTENT_ROOTS) {
    const common = { enterpriseId, uploadType, folder: true }
    const root = addEntry(state, { ...common, parentId: projectId, name, folderRole: 2 })
    for (const { kind, name } of outputs)
      addEntry(state, { ...common, parentId: root.id, name, folderRole: 3, businessKind: kind })
  }
}

/** Pages know the shared project by its name and lock it; a second one could never be changed or deleted. */
export function refuseSharedName(state: State, enterpriseId: number, name: string): void {
  if (name === SHARED_PROJECT && projectsOf(state, enterpriseId).some((project) => project.name === name))
    throw notNow(`已经有${SHARED_PROJECT}了，请换一个名称`)
}

export function addProject(state: State, enterpriseId: number, name: string): DriveEntry {
  refuseSharedName(state, enterpriseId, name)
  const parentId = state.enterprises.get(enterpriseId)?.sharedCatalogId ?? 0
  const project = addEntry(state, { enterpriseId, parentId, name, uploadType: 1, folder: true, folderRole: 1 })
  addContentRoots(state, project)
  return project
}

/** The drive of a new enterprise. */
export function openDrive(state: State, enterpriseId: number): void {
  const catalog = { enterpriseId, parentId: 0, name: '全部项目', uploadType: 1 as const, folder: true }
  const { id: sharedCatalogId } = addEntry(state, { ...catalog, folderRole: 3 })
  const enterprise = state.enterprises.get(enterpriseId)
  if (enterprise) state.enterprises.update(enterprise, { sharedCatalogId })
  addProject(state, enterpriseId, SHARED_PROJECT)
}

export const projectsOf = ({ drive }: State, enterpriseId: number): DriveEntry[] =>
  drive
    .where((entry) => entry.folderRole === 1 && entry.enterpriseId === enterpriseId)
    .sort((a, b) => a.position - b.position)

export const toProject = ({ id, name }: DriveEntry): MaterialProject => ({ id, name })

export function findProject({ drive }: State, enterpriseId: number, id: number): DriveEntry {
  const project = drive.get(id)
  if (project?.folderRole !== 1 || project.enterpriseId !== enterpriseId) throw missing('项目不存在')
  return project
}

/** The project's folder for a space; videos are the home of what has no space of its own. */
export function contentRoot({ drive }: State, projectId: number, uploadType: CloudUploadType): DriveEntry {
  const space = uploadType === 4 || uploadType === 6 ? uploadType : 1
  const root = drive.find(
    (entry) => entry.parentId === projectId && entry.folderRole === 2 && entry.uploadType === space,
  )
  if (!root) throw missing('项目不存在')
  return root
}

export function projectRoots(state: State, projectId: number): MaterialProjectRoots {
  const root = (uploadType: CloudUploadType) => contentRoot(state, projectId, uploadType).id
  const [videos, images] = [root(1), root(6)]
  const outputs = (parentId: number, kind: number) =>
    state.drive.find((entry) => entry.parentId === parentId && entry.businessKind === kind)?.id ?? 0
  return {
    projectId,
    videoFolderId: videos,
    imageFolderId: images,
    musicFolderId: root(4),
    cloneFolderId: outputs(videos, CLONE_OUTPUTS),
    remixFolderId: outputs(videos, REMIX_OUTPUTS),
    aiImageFolderId: outputs(images, IMAGE_OUTPUTS),
  }
}

/** Bytes that the enterprise's files take, those in the recycle bin included. */
export function storageUse(state: State, enterpriseId: number) {
  const files = state.drive.where((entry) => entry.enterpriseId === enterpriseId)
  const usedBytes = files.reduce((sum, { file }) => sum + (file?.size ?? 0), 0)
  return { usedBytes, quotaBytes: state.enterprises.get(enterpriseId)?.quotaBytes ?? 0 }
}
