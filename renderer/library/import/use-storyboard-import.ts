/*
 * Holds the chosen items and turns them into one list of payloads for onPick. Folders stay unread
 * until `run`, which goes through the selection, gathers the videos and closes on a true answer.
 */
import { useState } from 'react'
import type { MaterialPayload } from '../../../common/material'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { useToast } from '../../ui/toast/toast'
import { cloudItemToMaterialPayload, isVideoFile } from '../material/cloud-item'
import { isSelectable } from './importable-items'

export interface StoryboardImportOptions {
  onPick: (payloads: MaterialPayload[]) => Promise<boolean>
  onClose: () => void
}

/** What is chosen, kept while the user walks through folders, and its import in the order of choosing. */
export function useStoryboardImport({ onPick, onClose }: StoryboardImportOptions) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  // A Map keeps insertion order, which gives the import its order. An item dropped and chosen
  // again moves to the end.
  const [selection, setSelection] = useState<ReadonlyMap<number, CloudItem>>(new Map())
  const [importing, setImporting] = useState(false)

  const toggle = (item: CloudItem) => {
    if (importing || !isSelectable(item)) return
    setSelection((now) => {
      const next = new Map(now)
      // `delete` answers false when the id wasn't there, and then the item is added.
      if (!next.delete(item.id)) next.set(item.id, item)
      return next
    })
  }

  // Takes the videos directly in a folder, not those in its subfolders. A folder that can't be
  // read is named in a toast and yields an empty list, so the others still get imported.
  const videosOf = async (item: CloudItem): Promise<MaterialPayload[]> => {
    if (!item.folder) return [item].flatMap((file) => cloudItemToMaterialPayload(file) ?? [])
    const answer = await window.cloud
      .browse({ uploadType: 1, folderId: item.id })
      .catch((failure: Error) => ({ ok: false as const, error: failure.message }))
    if (answer.ok)
      return answer.data.items.filter(isVideoFile).flatMap((file) => cloudItemToMaterialPayload(file) ?? [])
    toast(
      t('storyboardImport.readFolderFailed', { message: answer.error || t('common.loadFailed'), name: item.name }),
      { tone: 'warning' },
    )
    return []
  }

  const run = async () => {
    if (importing) return
    if (!selection.size) return toast(t('storyboardImport.pickFirst'))
    setImporting(true)
    try {
      const payloads: MaterialPayload[] = []
      // One after another, so that payloads keep the order of choosing.
      for (const item of selection.values()) payloads.push(...(await videosOf(item)))
      if (!payloads.length) toast(t('storyboardImport.noVideos'))
      else if (await onPick(payloads)) onClose()
    } catch (failure) {
      toastError(failure)
    } finally {
      // Runs after a refusal or an error too; the selection is kept for another try.
      setImporting(false)
    }
  }

  return { selection, toggle, importing, run }
}
