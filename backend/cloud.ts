import { badArgument, missing, notNow } from './base/refusal'
import { type Call, type Family, members } from './base/routes'
import { createFolder, move, rename, sortFolders, touch } from './drive/changes'
import { Drive } from './drive/drive'
import { folderTree, toItem } from './drive/items'
import { allFiles, browse, uploadTypeOf } from './drive/listing'
import { addEntry, addProject, findProject, projectRoots, projectsOf, storageUse, toProject } from './drive/projects'
import { erase, purge, sheetsOf } from './drive/purge'
import { expired, inBinMatching, recycle, recycleBin, restore } from './drive/recycle'
import { adoptTasks, removeTasksOf } from './project-tasks'
import { ownerOnly } from './team'

const driveOf = ({ service, user }: Call) => new Drive(service.state, user.enterpriseId)

async function emptyBin(call: Call, choose: typeof inBinMatching) {
  ownerOnly(call.user, '仅主账号可以彻底删除')
  const drive = driveOf(call)
  const entries = choose(drive, call.input)
  await erase(call.service, drive, entries)
  return { affected: entries.length }
}

async function confirmUpload(call: Call) {
  const { service, input, me } = call
  const { state, objects } = service
  const uploadType = uploadTypeOf(input)
  const objectKey = input.text('objectKey')
  const coverKey = input.text('coverKey') || undefined
  const spriteKey = input.text('spriteKey') || undefined
  const indexJson = input.text('indexJson')
  for (const key of [objectKey, coverKey, spriteKey, ...sheetsOf(indexJson)])
    if (key !== undefined && !objects.isOwn(me, key)) throw badArgument('上传凭证无效')
  const size = (await objects.open(objectKey))?.size
  if (size === undefined) throw missing('文件不存在，请重新上传')
  if (input.flag('vocalSeparate')) throw notNow('暂不支持人声分离')

  const drive = driveOf(call)
  const known = drive.all().find((entry) => entry.file?.objectKey === objectKey)
  if (known) {
    // Asked again, perhaps since the disk had no room for it.
    return toItem(drive, objects, state.drive.update(known, {}))
  }
  const asked = input.number('parentId') ?? 0
  const parentId = asked && asked !== drive.catalogId ? drive.folder(asked, uploadType).id : 0
  const name = input.required('fileName', '请输入名称').replace(/[/\\]/g, '_')
  const file = { objectKey, size, coverKey, spriteKey, indexJson }
  const entry = addEntry(state, { enterpriseId: me.enterpriseId, parentId, name, uploadType, file })
  touch(state, drive, parentId)
  for (const key of [objectKey, coverKey, spriteKey, ...sheetsOf(indexJson)]) if (key) objects.endUpload(key)
  return toItem(driveOf(call), objects, entry)
}

export const cloud: Family = {
  'GET /api/cloud/material/projects': members(({ service, user }) =>
    projectsOf(service.state, user.enterpriseId).map(toProject),
  ),
  'POST /api/cloud/material/project': members(({ service, input, user }) =>
    toProject(addProject(service.state, user.enterpriseId, input.required('name', '请输入项目名称').slice(0, 64))),
  ),
  'GET /api/cloud/material/project-roots': members(({ service, input, user }) => {
    const project = findProject(service.state, user.enterpriseId, input.number('projectId') ?? 0)
    return projectRoots(service.state, project.id)
  }),

  'GET /api/cloud/folders': members((call) =>
    folderTree(driveOf(call), call.service.objects, uploadTypeOf(call.input)),
  ),
  'GET /api/cloud/browse': members((call) => browse(driveOf(call), call.service.objects, call.input)),
  'GET /api/cloud/all/files': members((call) => allFiles(driveOf(call), call.service.objects, call.input)),
  'GET /api/cloud/stats': members(({ service, user }) => storageUse(service.state, user.enterpriseId)),
  'GET /api/cloud/recycle': members((call) => recycleBin(driveOf(call), call.service.objects, call.input)),
  'POST /api/cloud/recycle/empty': members((call) => emptyBin(call, inBinMatching)),
  'POST /api/cloud/recycle/purge-expired': members((call) => emptyBin(call, expired)),

  'POST /api/cloud/batch/folder': members((call) => {
    const { state, objects } = call.service
    const folders = call.input
      .records('items')
      .map((item) => createFolder(state, driveOf(call), item, uploadTypeOf(item)))
    const drive = driveOf(call)
    return { items: folders.map((folder) => toItem(drive, objects, folder)) }
  }),
  'POST /api/cloud/batch/folder-sort': members((call) => ({
    affected: sortFolders(call.service.state, driveOf(call), call.input),
  })),
  'POST /api/cloud/batch/rename': members((call) => ({
    affected: rename(call.service.state, driveOf(call), call.input.records('items')),
  })),
  'POST /api/cloud/batch/move': members((call) => {
    const target = call.input.number('targetParentId') ?? 0
    const { affected, merged } = move(
      call.service.state,
      () => driveOf(call),
      call.input.ids('ids'),
      target,
      call.user.userType === 1,
    )
    for (const { from, to } of merged) adoptTasks(call.service.state, from, to)
    return { affected }
  }),
  'POST /api/cloud/batch/delete': members((call) => ({
    affected: recycle(call.service.state, driveOf(call), call.input.ids('ids')),
  })),
  'POST /api/cloud/batch/restore': members((call) => ({
    affected: restore(call.service.state, () => driveOf(call), call.input.ids('ids')),
  })),
  'POST /api/cloud/batch/purge': members(async ({ service, input, user }) => {
    const { affected, projects } = await purge(service, user, input.ids('ids'))
    for (const project of projects) await removeTasksOf(service, project.id)
    return { affected }
  }),
  'POST /api/cloud/batch/query': members((call) => {
    const drive = driveOf(call)
    const entries = call.input.ids('ids').flatMap((id) => drive.findLive(id) ?? [])
    return { items: entries.map((entry) => toItem(drive, call.service.objects, entry)) }
  }),
  'POST /api/cloud/batch/download': members((call) => {
    const drive = driveOf(call)
    const files = call.input.ids('ids').flatMap((id) => drive.findLive(id) ?? [])
    const items = files.flatMap(({ id, name, file }) =>
      file ? [{ id, url: call.service.objects.address(file.objectKey), fileName: name }] : [],
    )
    if (!items.length) throw missing('文件不存在')
    return { items }
  }),

  'POST /api/cloud/upload/credential': members(({ service: { objects }, input, me }) => ({
    method: 'PUT',
    files: input.records('files').map((file) => objects.credential(objects.newKey(me, file.text('ext')))),
  })),
  'POST /api/cloud/upload/confirm': members(confirmUpload),
}
