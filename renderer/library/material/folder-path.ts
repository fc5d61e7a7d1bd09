import { translate } from '../../i18n/translate'

export interface FolderCrumb {
  id: number
  name: string
}
type Listener = (path: readonly FolderCrumb[]) => void

export const rootFolderEntry = (): FolderCrumb => ({ id: 0, name: translate('common.all') })

let current: readonly FolderCrumb[] = []
const listeners = new Set<Listener>()

/** The folder that the cloud materials panel shows, root first; empty until it shows one. */
export const currentMaterialFolderPath = (): readonly FolderCrumb[] => current

export function publishMaterialFolderPath(path: readonly FolderCrumb[]): void {
  const isSame =
    path.length === current.length &&
    path.every(({ id, name }, index) => current[index]?.id === id && current[index].name === name)
  if (isSame) return
  current = path.map(({ id, name }) => ({ id, name }))
  for (const listener of [...listeners]) listener(current)
}

export function subscribeMaterialFolderPath(listener: Listener): () => void {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}
