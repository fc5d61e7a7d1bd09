import { type ReactNode, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import type { Appearance } from '../../../ui/kit/modal'
import { useToast } from '../../../ui/toast/toast'
import { DeleteDialog } from '../../dialogs/delete-dialog'
import { MoveDialog } from '../../dialogs/move-dialog'
import { NameDialog } from '../../dialogs/name-dialog'
import { RenameDialog } from '../../dialogs/rename-dialog'
import { useCloudRequest } from '../../dialogs/use-cloud-request'
import { VIDEO_UPLOAD_TYPE } from '../../material/cloud-item'
import type { FolderCrumb } from '../../material/folder-path'
import {
  dropNestedSelections,
  type FolderNode,
  folderParentMap,
  isFolderDescendant,
  toFolderTree,
} from '../../material/folder-tree'
import { tellDownloaded } from '../../material/tell-downloaded'

type OpenDialog =
  | { kind: 'create'; parentId: number }
  | { kind: 'rename'; item: CloudItem }
  | { kind: 'delete'; ids: readonly number[] }
  | { kind: 'move'; ids: readonly number[] }

export interface ItemActionOptions {
  items: readonly CloudItem[]
  folderId: number
  crumbs: readonly FolderCrumb[]
  onChanged: () => void
  clearSelection: () => void
  /** The open folder is gone. */
  onFolderDeleted: () => void
  onFolderCreated?: (folder: CloudItem) => void
  /** Of the dialogs; as dark as the editor by default. */
  appearance?: Appearance
}

/** Creates, renames, moves, deletes and downloads entries of a cloud folder, each after its dialog. */
export function useItemActions(options: ItemActionOptions) {
  const { items, folderId, crumbs, onChanged, clearSelection, onFolderDeleted, appearance = 'dark' } = options
  const { t } = useI18n()
  const toasts = useToast()
  const { toast, toastError } = toasts
  const { busy, ask } = useCloudRequest()
  /** A refusal often means that a colleague was faster, so the panel looks again. */
  const change: typeof ask = async (call) => {
    const answer = await ask(call)
    if (!answer) onChanged()
    return answer
  }
  const [dialog, setDialog] = useState<OpenDialog | null>(null)
  const [tree, setTree] = useState<readonly FolderNode[]>()
  const close = () => setDialog(null)

  const done = (message: string) => {
    toast(message, { tone: 'success' })
    close()
  }

  const create = async (parentId: number, typed: string) => {
    const name = typed.trim()
    if (!name) return toast(t('mixCloud.toast.enterFolderName'))
    const request = { items: [{ uploadType: VIDEO_UPLOAD_TYPE, parentId, name }] } as const
    const answer = await change(() => window.cloud.createFolders({ items: [...request.items] }))
    if (!answer) return
    done(t('mixCloud.toast.folderCreated'))
    clearSelection()
    onChanged()
    if (answer.items[0]) options.onFolderCreated?.(answer.items[0])
  }

  const rename = async (item: CloudItem, newName: string) => {
    const renamed = await change(async () => {
      const answer = await window.cloud.rename({ items: [{ id: item.id, newName }] })
      return answer.ok ? { ok: true, data: true } : answer
    })
    if (!renamed) return
    done(t('mixCloud.toast.renamed'))
    onChanged()
  }

  const remove = async (chosen: readonly number[]) => {
    const ids = dropNestedSelections(chosen, items)
    if (!ids.length) return toast(t('mixCloud.toast.nothingToDelete'))
    const answer = await change(() => window.cloud.delete({ ids }))
    if (!answer) return
    done(t('mixCloud.toast.itemsDeleted', { count: answer.affected }))
    clearSelection()
    if (crumbs.slice(1).some(({ id }) => ids.includes(id))) onFolderDeleted()
    else onChanged()
  }

  const loadTargets = async () => {
    setTree(undefined)
    const answer = await window.cloud
      .folders({ uploadType: VIDEO_UPLOAD_TYPE })
      .catch((failure: Error) => ({ ok: false as const, error: failure.message }))
    if (answer.ok) setTree(toFolderTree(answer.data.folders))
    else toastError(answer.error)
  }
  const openMove = (ids: readonly number[]) => {
    setDialog({ kind: 'move', ids })
    void loadTargets()
  }
  const foldersIn = (ids: readonly number[]) => items.filter(({ id, folder }) => folder && ids.includes(id))
  const blockedFor = (ids: readonly number[]) => {
    const moved = foldersIn(ids)
    const parents = folderParentMap(tree ?? [])
    const isWithin = (id: number, ancestorId: number) =>
      id === ancestorId || isFolderDescendant(id, ancestorId, parents)
    return (target: number) =>
      moved.length > 0 &&
      (moved.some(({ id }) => isWithin(target, id)) || isFolderDescendant(target, folderId, parents))
  }
  const move = async (chosen: readonly number[], targetParentId: number) => {
    if (!targetParentId) return toast(t('mixCloud.toast.pickTargetFolder'))
    if (blockedFor(chosen)(targetParentId)) return toast(t('mixCloud.toast.moveBlockedFolder'))
    const ids = dropNestedSelections(chosen, items)
    if (!ids.length) return toast(t('mixCloud.toast.nothingToMove'))
    const answer = await change(() => window.cloud.move({ ids, targetParentId }))
    if (!answer) return loadTargets()
    done(t('mixCloud.toast.moved', { count: answer.affected }))
    clearSelection()
    onChanged()
  }

  const download = async (chosen: readonly number[]) => {
    const ids = items.filter(({ id, folder }) => !folder && chosen.includes(id)).map(({ id }) => id)
    if (!ids.length) return toast(t('mixCloud.toast.pickDownloadFiles'))
    const answer = await ask(() => window.cloud.download({ ids }))
    if (!answer) return
    tellDownloaded(answer.items, toasts)
  }

  const openDialog = (): ReactNode => {
    const frame = { busy, appearance, onClose: close }
    // A colleague may have moved some of them away since the dialog opened.
    const asked = dialog && 'ids' in dialog ? new Set(dialog.ids) : undefined
    const ids = asked ? items.flatMap(({ id }) => (asked.has(id) ? id : [])) : []
    if (dialog?.kind === 'create')
      return (
        <NameDialog
          {...frame}
          title={t('mixCloud.dialog.createFolder.title')}
          placeholder={t('mixCloud.dialog.createFolder.placeholder')}
          confirmLabel={t('mixCloud.dialog.createFolder.confirm')}
          inputTestId="mix-create-folder-modal"
          onConfirm={(name) => void create(dialog.parentId, name)}
        />
      )
    if (dialog?.kind === 'rename')
      return <RenameDialog {...frame} item={dialog.item} onConfirm={(newName) => void rename(dialog.item, newName)} />
    if (dialog?.kind === 'delete')
      return <DeleteDialog {...frame} count={ids.length} onConfirm={() => void remove(ids)} />
    if (dialog?.kind === 'move')
      return (
        <MoveDialog
          {...frame}
          key={tree ? 'tree' : 'loading'}
          tree={tree}
          isBlocked={blockedFor(ids)}
          hint={t(foldersIn(ids).length ? 'mixCloud.move.hint.videoFolder' : 'mixCloud.move.hint.videoFile')}
          onConfirm={(target) => void move(ids, target)}
        />
      )
    return null
  }

  return {
    dialog: openDialog(),
    openCreate: (parentId: number) => setDialog({ kind: 'create', parentId }),
    openRename: (item: CloudItem) => setDialog({ kind: 'rename', item }),
    openDelete: (ids: readonly number[]) => setDialog({ kind: 'delete', ids }),
    openMove,
    download: (ids: readonly number[]) => void download(ids),
  }
}
