import { useCallback, useState } from 'react'
import type { FolderCrumb } from '../material/folder-path'

/** The way from a catalog down to the open folder. */
export function useFolderPath(start: () => readonly FolderCrumb[] = () => []) {
  const [crumbs, setCrumbs] = useState(start)
  const enter = useCallback(({ id, name }: FolderCrumb) => setCrumbs((now) => [...now, { id, name }]), [])
  const goTo = useCallback((index: number) => setCrumbs((now) => now.slice(0, index + 1)), [])
  /** At its root. */
  const openCatalog = useCallback(({ id, name }: FolderCrumb) => setCrumbs([{ id, name }]), [])
  return { crumbs, folderId: crumbs.at(-1)?.id ?? 0, enter, goTo, openCatalog, show: setCrumbs }
}
