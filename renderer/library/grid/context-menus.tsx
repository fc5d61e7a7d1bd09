import { ArrowDownWideNarrow, Download, FolderInput, FolderPlus, PencilLine, Trash2 } from 'lucide-react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { MenuItem, PointMenu, SubMenu } from '../../ui/kit/menu'
import type { Appearance } from '../../ui/kit/modal'
import { type MaterialSorting, SortMenuItems } from './toolbar'

export type AssetAction = 'rename' | 'move' | 'download' | 'delete'
export type AssetBlankAction = 'create' | 'rename' | 'delete'

export const ASSET_ACTION_META = {
  rename: { labelKey: 'assetMenu.rename', Icon: PencilLine, danger: false },
  move: { labelKey: 'assetMenu.move', Icon: FolderInput, danger: false },
  download: { labelKey: 'assetMenu.download', Icon: Download, danger: false },
  delete: { labelKey: 'assetMenu.delete', Icon: Trash2, danger: true },
} as const
export const FOLDER_ITEM_ACTIONS: readonly AssetAction[] = ['rename', 'move', 'delete']
export const FILE_ITEM_ACTIONS: readonly AssetAction[] = ['rename', 'move', 'download', 'delete']

const BLANK_ACTION_META = {
  create: { labelKey: 'assetMenu.newFolder', Icon: FolderPlus, danger: false },
  rename: ASSET_ACTION_META.rename,
  delete: ASSET_ACTION_META.delete,
} as const

export interface AssetBlankMenu {
  x: number
  y: number
  target: 'blank' | 'folder'
  folderId: number
  folderName: string
  parentId: number
}
export interface AssetItemMenu {
  x: number
  y: number
  item: CloudItem
}

interface AssetMenuProps<Action> {
  onClose: () => void
  onAction: (action: Action) => void
  theme?: Appearance
}

const lookOf = (theme: Appearance) => (theme === 'dark' ? 'ui-dark' : undefined)

export interface AssetBlankContextMenuProps extends AssetMenuProps<AssetBlankAction>, Partial<MaterialSorting> {
  menu: AssetBlankMenu | null
}

/** For the empty part of a grid, or for a folder outside the grid. */
export function AssetBlankContextMenu({
  menu,
  onClose,
  onAction,
  theme = 'light',
  sortField,
  sortOrder,
  onSortFieldChange,
  onSortOrderChange,
}: AssetBlankContextMenuProps) {
  const { t } = useI18n()
  const inFolder = menu?.target === 'folder'
  const actions: AssetBlankAction[] = inFolder ? ['create', 'rename', 'delete'] : ['create']
  return (
    <PointMenu at={menu} className={lookOf(theme)} data-testid="mix-asset-blank-ctx-menu" onClose={onClose}>
      {actions.map((action) => {
        const { labelKey, Icon, danger } = BLANK_ACTION_META[action]
        return (
          <MenuItem key={action} danger={danger} icon={<Icon className="i i-14" />} onSelect={() => onAction(action)}>
            {t(inFolder && action === 'create' ? 'assetMenu.newSubfolder' : labelKey)}
          </MenuItem>
        )
      })}
      {!inFolder && sortField && sortOrder && onSortFieldChange && onSortOrderChange && (
        <SubMenu
          label={t('assetMenu.sort')}
          icon={<ArrowDownWideNarrow className="i i-14" />}
          className={lookOf(theme)}
          data-testid="mix-asset-ctx-sort-menu"
        >
          <SortMenuItems {...{ sortField, sortOrder, onSortFieldChange, onSortOrderChange }} />
        </SubMenu>
      )}
    </PointMenu>
  )
}

export interface AssetItemContextMenuProps extends AssetMenuProps<AssetAction> {
  menu: AssetItemMenu | null
  /** Takes the place of the usual entries of a folder or file. */
  actions?: readonly AssetAction[]
}

export function AssetItemContextMenu({
  menu,
  onClose,
  onAction,
  theme = 'light',
  actions = menu?.item.folder ? FOLDER_ITEM_ACTIONS : FILE_ITEM_ACTIONS,
}: AssetItemContextMenuProps) {
  const { t } = useI18n()
  return (
    <PointMenu at={menu} className={lookOf(theme)} data-testid="mix-asset-item-ctx-menu" onClose={onClose}>
      {actions.map((action) => {
        const { labelKey, Icon, danger } = ASSET_ACTION_META[action]
        return (
          <MenuItem key={action} danger={danger} icon={<Icon className="i i-14" />} onSelect={() => onAction(action)}>
            {t(labelKey)}
          </MenuItem>
        )
      })}
    </PointMenu>
  )
}
