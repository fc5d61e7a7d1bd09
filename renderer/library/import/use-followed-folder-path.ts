import { useEffect } from 'react'
import { currentMaterialFolderPath, rootFolderEntry, subscribeMaterialFolderPath } from '../material/folder-path'
import { useFolderPath } from '../panels/use-folder-path'

/** A path of folders that starts where the materials panel stands, and goes along when the panel moves on. */
export function useFollowedFolderPath() {
  const path = useFolderPath(() => {
    const shown = currentMaterialFolderPath()
    return shown.length ? shown : [rootFolderEntry()]
  })
  const { show } = path
  useEffect(() => subscribeMaterialFolderPath((crumbs) => crumbs.length && show(crumbs)), [show])
  return path
}
