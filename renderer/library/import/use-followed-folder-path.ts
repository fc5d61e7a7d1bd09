import { useEffect, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import {
  currentMaterialFolderPath,
  type FolderCrumb,
  ROOT_FOLDER_ENTRY,
  subscribeMaterialFolderPath,
} from '../material/folder-path'

/** A path of folders that starts where the materials panel stands, and goes along when the panel moves on. */
export function useFollowedFolderPath() {
  const [crumbs, setCrumbs] = useState<readonly FolderCrumb[]>(() => {
    const shown = currentMaterialFolderPath()
    return shown.length ? shown : [ROOT_FOLDER_ENTRY]
  })
  useEffect(() => subscribeMaterialFolderPath((path) => path.length && setCrumbs(path)), [])
  return {
    crumbs,
    folderId: crumbs.at(-1)?.id ?? 0,
    enter: ({ id, name }: CloudItem) => setCrumbs((now) => [...now, { id, name }]),
    goTo: (index: number) => setCrumbs((now) => now.slice(0, index + 1)),
  }
}
