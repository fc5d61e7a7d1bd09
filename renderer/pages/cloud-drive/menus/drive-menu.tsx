import {
  ArrowDown,
  ArrowUp,
  Download,
  FolderInput,
  FolderPlus,
  FolderUp,
  type LucideIcon,
  PencilLine,
  Trash2,
  Undo2,
  Upload,
} from 'lucide-react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { MenuItem, PointMenu } from '../../../ui/kit/menu'
import { isProjectNode } from '../document/cloud-tree'
import './drive-menu.css'
import type { DriveMenus, MenuTarget } from './use-drive-menu'

const ENTRIES = {
  'upload-files': { label: 'mixCloud.action.uploadFile', Icon: Upload },
  'upload-folder': { label: 'mixCloud.action.uploadFolder', Icon: FolderUp },
  'create-root': { label: 'mixCloud.newRootFolder', Icon: FolderPlus },
  create: { label: 'mixCloud.newSubfolder', Icon: FolderPlus },
  up: { label: 'mixCloud.moveUp', Icon: ArrowUp },
  down: { label: 'mixCloud.moveDown', Icon: ArrowDown },
  rename: { label: 'mixCloud.rename', Icon: PencilLine },
  move: { label: 'mixCloud.moveTo', Icon: FolderInput },
  download: { label: 'mixCloud.download', Icon: Download },
  'delete-file': { label: 'mixCloud.deleteFile', Icon: Trash2, danger: true },
  'delete-folder': { label: 'mixCloud.deleteFolder', Icon: Trash2, danger: true },
  restore: { label: 'mixCloud.recycle.restore', Icon: Undo2 },
  'purge-chosen': { label: 'mixCloud.recycle.clearSelected', Icon: Trash2, danger: true },
  'purge-all': { label: 'mixCloud.recycle.clear', Icon: Trash2, danger: true },
  'delete-task': { label: 'mixCloud.business.menu.delete', Icon: Trash2, danger: true },
  'restore-task': { label: 'mixCloud.business.menu.restore', Icon: Undo2 },
  'purge-task': { label: 'mixCloud.business.menu.purge', Icon: Trash2, danger: true },
} as const satisfies Record<string, { label: I18nKey; Icon: LucideIcon; danger?: boolean }>
export type DriveMenuAction = keyof typeof ENTRIES

export interface DriveMenuRights {
  isOwner: boolean
  recycleMode: boolean
  /** Something in the recycle bin is selected. */
  hasBinned: boolean
}

const UPLOADS = ['upload-files', 'upload-folder'] as const

/** What is offered depends on the place, and on what the user may do there. */
export function menuActions(
  target: MenuTarget,
  { isOwner, recycleMode, hasBinned }: DriveMenuRights,
): DriveMenuAction[] {
  const ownersOnly = <Action,>(action: Action): Action[] => (isOwner ? [action] : [])
  switch (target.of) {
    case 'sidebar':
      return ['create-root']
    case 'grid':
      return ['create', ...UPLOADS]
    case 'row':
      if (isProjectNode(target.row.node)) return ['up', 'down', 'rename', ...ownersOnly('delete-folder' as const)]
      return [...(recycleMode ? [] : UPLOADS), 'rename', 'delete-folder']
    case 'card':
      return target.item.folder
        ? [...UPLOADS, 'rename', 'move', 'delete-folder']
        : ['rename', 'move', 'download', 'delete-file']
    case 'binned':
      return ['restore', ...ownersOnly('purge-chosen' as const)]
    case 'bin':
      return hasBinned ? ['restore', ...ownersOnly('purge-chosen' as const)] : ownersOnly('purge-all' as const)
    case 'output':
      return recycleMode ? ['restore-task', ...ownersOnly('purge-task' as const)] : ['delete-task']
  }
}

interface DriveMenuProps extends DriveMenuRights {
  menus: DriveMenus
  onAction: (action: DriveMenuAction, target: MenuTarget) => void
}

export function DriveMenu({ menus: { menu, close }, onAction, ...rights }: DriveMenuProps) {
  const { t } = useI18n()
  const actions = menu ? menuActions(menu.target, rights) : []
  return (
    <PointMenu at={actions.length ? menu : null} className="drive-menu" onClose={close}>
      {actions.map((action) => {
        const { label, Icon, ...entry } = ENTRIES[action]
        return (
          <MenuItem
            key={action}
            {...entry}
            icon={<Icon className="i" />}
            onSelect={() => menu && onAction(action, menu.target)}
          >
            {t(label)}
          </MenuItem>
        )
      })}
    </PointMenu>
  )
}
