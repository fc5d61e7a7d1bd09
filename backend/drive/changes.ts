import type { CloudUploadType } from '../../common/records/cloud'
import type { Input } from '../base/input'
import { badArgument, missing, notAllowed, notNow } from '../base/refusal'
import type { DriveEntry, State } from '../base/state'
import type { Drive } from './drive'
import { addContentRoots, addEntry, addProject, lastPosition, refuseSharedName, SHARED_PROJECT } from './projects'

/** Every look at the drive walks up and down its folders. */
const DEEPEST = 100

function checkDepth(levels: number): void {
  if (levels > DEEPEST) throw notNow(`文件夹最多 ${DEEPEST} 层`)
}

function checkedName(name: string): string {
  if (!name) throw badArgument('请输入名称')
  if (/[/\\]/.test(name)) throw badArgument('名称不能包含 / \\')
  return name.slice(0, 255)
}

/** Folder cards are kept by the folder's update time, so every folder above a change gets a new one. */
export function touch(state: State, drive: Drive, folderId: number): void {
  const folder = drive.find(folderId)
  const updateTime = new Date().toISOString()
  if (folder) for (const above of drive.lineOf(folder)) state.drive.update(above, { updateTime })
}

/** Projects and ordinary things; content roots and folders of outputs stay as they are. */
export function changeable(drive: Drive, ids: number[]): DriveEntry[] {
  const entries = ids.map((id) => drive.find(id)).filter((entry) => entry !== undefined)
  if (!entries.length) throw missing('文件不存在')
  for (const { folderRole, name } of entries) {
    if (folderRole >= 2) throw notNow('系统文件夹不能更改')
    if (folderRole === 1 && name === SHARED_PROJECT) throw notNow(`${SHARED_PROJECT}不能更改`)
  }
  const chosen = new Set(entries)
  return entries.filter((entry) => !drive.lineOf(entry).some((above) => above !== entry && chosen.has(above)))
}

export function createFolder(state: State, drive: Drive, input: Input, uploadType: CloudUploadType): DriveEntry {
  const name = checkedName(input.text('name'))
  const asked = input.number('parentId') ?? 0
  if (asked === drive.catalogId) return addProject(state, drive.enterpriseId, name)
  const parent = asked ? drive.folder(asked, uploadType) : drive.sharedRoot(uploadType)
  checkDepth(drive.lineOf(parent).length + 1)
  touch(state, drive, parent.id)
  const { enterpriseId, id: parentId } = parent
  return addEntry(state, { enterpriseId, parentId, name, uploadType: parent.uploadType, folder: true })
}

export function rename(state: State, drive: Drive, items: Input[]): number {
  for (const item of items) {
    const [entry] = changeable(drive, [item.id('id')])
    const name = checkedName(item.text('newName'))
    if (entry?.folderRole === 1) refuseSharedName(state, drive.enterpriseId, name)
    if (entry) state.drive.update(entry, { name, updateTime: new Date().toISOString() })
  }
  return items.length
}

/** An ordinary folder comes to the level of the projects and keeps its id; its content goes into its new root. */
function promote(state: State, drive: Drive, folder: DriveEntry): void {
  const content = drive.content(folder.id)
  const space = folder.uploadType
  const parentId = drive.catalogId
  state.drive.update(folder, { parentId, folderRole: 1, uploadType: 1, position: lastPosition(state, parentId) })
  addContentRoots(state, folder)
  const root = state.drive.find(
    (entry) => entry.parentId === folder.id && entry.folderRole === 2 && entry.uploadType === space,
  )
  for (const entry of content) state.drive.update(entry, { parentId: root?.id ?? folder.id })
}

/** A project becomes an ordinary folder with everything that lay in its content roots. */
function demote(state: State, drive: Drive, project: DriveEntry, parent: DriveEntry): void {
  for (const root of drive.folders(project.id)) {
    for (const entry of drive.content(root.id))
      if (entry.folderRole !== 3) state.drive.update(entry, { parentId: project.id })
      else {
        for (const output of drive.content(entry.id)) state.drive.update(output, { parentId: project.id })
        state.drive.remove([entry])
      }
    state.drive.remove([root])
  }
  state.drive.update(project, { parentId: parent.id, folderRole: 0 })
}

/** What speaks against a move; nothing was changed yet. */
function checkMove(state: State, drive: Drive, entry: DriveEntry, targetId: number, isOwner: boolean): void {
  if (targetId === drive.catalogId) {
    if (!entry.folder) throw notNow('文件不能移动到该目录')
    if (entry.folderRole === 0) refuseSharedName(state, drive.enterpriseId, entry.name)
    return
  }
  // Its owner alone may delete a project for good, and inside another one everybody could.
  if (entry.folderRole === 1 && !isOwner) throw notAllowed('仅主账号可以移动项目')
  const target = drive.folder(targetId, entry.uploadType)
  if (target.folderRole === 3) throw notNow('不能移动到该目录')
  if (drive.lineOf(target).includes(entry)) throw notNow('不能移动到自身或其子文件夹')
  checkDepth(drive.lineOf(target).length + drive.height(entry))
}

function moveOne(state: State, drive: Drive, entry: DriveEntry, targetId: number): void {
  if (targetId === drive.catalogId) {
    if (entry.folderRole === 0) promote(state, drive, entry)
    return
  }
  const target = drive.folder(targetId, entry.uploadType)
  touch(state, drive, entry.parentId)
  touch(state, drive, target.id)
  state.drive.update(entry, { position: lastPosition(state, target.id) })
  if (entry.folderRole === 1) demote(state, drive, entry, target)
  else state.drive.update(entry, { parentId: target.id })
  for (const folder of drive.subtree(entry).filter((below) => below.folder))
    state.drive.update(folder, { uploadType: target.uploadType })
}

/**
 * Moves all or none. Answers how many were moved, and the projects that are none any more with the project they lie in
 * now.
 */
export function move(state: State, openDrive: () => Drive, ids: number[], targetId: number, isOwner: boolean) {
  const merged: { from: number; to: number }[] = []
  const before = openDrive()
  const entries = changeable(before, ids)
  for (const entry of entries) checkMove(state, before, entry, targetId, isOwner)
  for (const entry of entries) {
    const wasProject = entry.folderRole === 1
    moveOne(state, openDrive(), entry, targetId)
    const project = openDrive().projectOf(entry)
    if (wasProject && project && project !== entry) merged.push({ from: entry.id, to: project.id })
  }
  return { affected: entries.length, merged }
}

/** With a target the ids go before or after it; without one they are the whole new order. */
export function sortFolders(state: State, drive: Drive, input: Input): number {
  const ids = input.ids('ids')
  const siblings = drive.folders(input.number('parentId') ?? 0)
  const moved = ids.flatMap((id) => siblings.filter((folder) => folder.id === id))
  const others = siblings.filter((folder) => !moved.includes(folder))
  const target = others.findIndex((folder) => folder.id === input.number('targetId'))
  const after = input.text('position') === 'after' ? 1 : 0
  const named = input.number('targetId') !== undefined
  const place = target >= 0 ? target + after : named ? others.length : 0
  const order = [...others.slice(0, place), ...moved, ...others.slice(place)]
  for (const [index, folder] of order.entries()) state.drive.update(folder, { position: index + 1 })
  return moved.length
}
