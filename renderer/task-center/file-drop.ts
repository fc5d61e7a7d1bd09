import type { Bridge } from '../../bridge/objects'
import { CATALOG_ID_MIME, CLOUD_MOVE_MIME, MATERIAL_LIST_MIME, MATERIAL_MIME } from '../../common/material'

const OWN_DRAGS: readonly string[] = [MATERIAL_MIME, MATERIAL_LIST_MIME, CATALOG_ID_MIME, CLOUD_MOVE_MIME]

/** True for files of the operating system. A card dragged by its picture lists files too, beside the card's own data. */
export function isFileDragEvent({ dataTransfer }: { dataTransfer: DataTransfer | null }): boolean {
  const types = dataTransfer?.types ?? []
  return types.includes('Files') && !types.some((type) => OWN_DRAGS.includes(type))
}

/** The folder card under the pointer, else the folder that is open. */
export function resolveDropFolder(target: EventTarget | null, currentFolderId: number): { folderId: number } {
  const card = target instanceof Element ? target.closest<HTMLElement>('[data-cloud-item]') : null
  const id = card?.dataset.cloudFolder === 'true' ? Number(card.dataset.cloudItemId) : 0
  return { folderId: id > 0 ? id : currentFolderId }
}

/** Empty when the platform can't name the path. */
export function droppedFilePath(file: File): string {
  const { desktopFiles }: Partial<Bridge> = window
  return desktopFiles?.pathForFile(file) ?? ''
}
