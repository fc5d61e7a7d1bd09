import type { DragEvent } from 'react'
import { type MaterialPayload, writeMaterialDragData } from '../../../../common/material'
import type { CloudItem } from '../../../../common/records/cloud'
import { translate } from '../../../i18n/translate'
import { cloudItemToMaterialPayload, itemCoverUrl } from '../../material/cloud-item'
import { setMultiDragImage } from '../../material/drag-image'

/** What a card stands for on the timeline; a folder for its videos. */
export function toCloudMaterialPayload(item: CloudItem): MaterialPayload | undefined {
  if (!item.folder) return cloudItemToMaterialPayload(item)
  return {
    kind: 'materials',
    id: String(item.id),
    name: item.name,
    meta: translate('aiFilm.picker.folder'),
    cover: '',
    file: '',
    preview: '',
    durationSec: 0,
    folderId: item.id,
  }
}

/** Fetches dragged files ahead of their use; the editor does without when that fails. */
export function cachePayloads(payloads: readonly MaterialPayload[]): void {
  for (const { id, file } of payloads)
    if (file) window.timeline.cacheMedia({ materialId: id, url: file }).catch(() => {})
}

/** Starts the drag of one or several payloads with the picture that shows how many. Without any there is no drag. */
export function startMaterialDrag(
  event: DragEvent,
  payloads: readonly MaterialPayload[],
  card: CloudItem,
  unitLabel: string,
): void {
  if (!writeMaterialDragData(event.dataTransfer, payloads)) {
    event.preventDefault()
    return
  }
  const cover = card.folder ? undefined : itemCoverUrl(card)
  setMultiDragImage(event.dataTransfer, { count: payloads.length, cover, unitLabel })
  cachePayloads(payloads)
}
