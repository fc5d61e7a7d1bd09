import type { CloudItem } from '../../../../common/records/cloud'
import { type DriveSpace, mergeProjectTrees } from '../document/cloud-tree'

/** Below a project its folder of one space, and what lies in that; role 0 where none is given. */
export function folder(
  id: number,
  name: string,
  uploadType: DriveSpace,
  children: CloudItem[] = [],
  folderRole = 0,
): CloudItem {
  return { id, name, uploadType, folderRole, folder: true, parentId: 0, children }
}

/** As the service sends it: each folder names the one that it lies in. */
export const placed = (folders: readonly CloudItem[], parentId = 0): CloudItem[] =>
  folders.map((one) => ({ ...one, parentId, children: placed(one.children ?? [], one.id) }))

const PROJECTS = [
  { id: 1, name: '共享项目' },
  { id: 2, name: '护肤' },
]

/** 护肤 has 开箱 (videos and pictures) with 细节 in it, and 贴纸 (pictures alone); 共享项目 has 空镜. */
export const smallDrive = () =>
  mergeProjectTrees(PROJECTS, [
    {
      uploadType: 1,
      folders: placed([
        folder(1, '共享项目', 1, [folder(10, '视频', 1, [folder(11, '空镜', 1)], 2)], 1),
        folder(2, '护肤', 1, [folder(20, '视频', 1, [folder(21, '开箱', 1, [folder(22, '细节', 1)])], 2)], 1),
      ]),
    },
    {
      uploadType: 6,
      folders: placed([
        folder(1, '共享项目', 1, [folder(60, '图片', 6, [], 2)], 1),
        folder(2, '护肤', 1, [folder(61, '图片', 6, [folder(62, '开箱', 6), folder(63, '贴纸', 6)], 2)], 1),
      ]),
    },
  ])
