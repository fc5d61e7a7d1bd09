import { type MouseEvent, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import type { AssetAction, AssetBlankMenu, AssetItemMenu } from '../../grid/context-menus'
import type { useCloudGridSelection } from '../cloud-grid'
import type { useItemActions } from './use-item-actions'

/** The menus of a right click, on a card or beside it. */
export function useItemMenus(
  selection: ReturnType<typeof useCloudGridSelection>,
  actions: ReturnType<typeof useItemActions>,
) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [blankMenu, setBlankMenu] = useState<AssetBlankMenu | null>(null)
  const [itemMenu, setItemMenu] = useState<AssetItemMenu | null>(null)
  const close = () => {
    setBlankMenu(null)
    setItemMenu(null)
  }
  return {
    blankMenu,
    itemMenu,
    close,
    openBlankMenu({ clientX, clientY }: MouseEvent, folderId: number) {
      setItemMenu(null)
      setBlankMenu({ x: clientX, y: clientY, target: 'blank', folderId, folderName: '', parentId: folderId })
    },
    openItemMenu(event: MouseEvent, item: CloudItem) {
      event.preventDefault()
      event.stopPropagation()
      if (!selection.selected.has(item.id)) selection.only(item.id)
      setBlankMenu(null)
      setItemMenu({ x: event.clientX, y: event.clientY, item })
    },
    /** For the whole selection when the card belongs to it. */
    run(action: AssetAction) {
      if (!itemMenu) return
      const { item } = itemMenu
      const ids = selection.chosenWith(item.id)
      if (action === 'delete') actions.openDelete(ids)
      else if (action === 'move') actions.openMove(ids)
      else if (action === 'download') actions.download(ids)
      else if (ids.length > 1) toast(t('mixCloud.toast.renameOneAtATime'))
      else actions.openRename(item)
    },
  }
}
