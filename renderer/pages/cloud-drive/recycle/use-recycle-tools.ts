import { useI18n } from '../../../i18n/locale'
import type { MenuContext } from '../menus/menu-actions'
import { runMenuAction } from '../menus/menu-actions'
import type { ToolbarItem } from './segmented-toolbar'

/** The toolbar of the recycle bin, for files or for tasks. */
export function useRecycleTools(context: MenuContext, isOwner: boolean): ToolbarItem[] {
  const { t } = useI18n()
  const { drive, changes, binSelection, outputSelection } = context
  const disabled = changes.busy
  const tool = (tool: Omit<ToolbarItem, 'disabled'>) => ({ ...tool, disabled })
  if (drive.state.businessView) {
    const item = drive.outputs.state.items.find(({ id }) => outputSelection.selected.has(id))
    if (!item) return []
    const run = (action: 'restore-task' | 'purge-task') => () => runMenuAction(context, action, { of: 'output', item })
    return [
      tool({ key: 'restore', label: t('mixCloud.business.menu.restore'), onClick: run('restore-task') }),
      ...(isOwner
        ? [tool({ key: 'purge', label: t('mixCloud.business.menu.purge'), danger: true, onClick: run('purge-task') })]
        : []),
    ]
  }
  const run = (action: 'restore' | 'purge-chosen' | 'purge-all') => () => runMenuAction(context, action, { of: 'bin' })
  const hasSelected = binSelection.selected.size > 0
  return [
    ...(hasSelected ? [tool({ key: 'restore', label: t('mixCloud.selection.restore'), onClick: run('restore') })] : []),
    ...(hasSelected && isOwner
      ? [tool({ key: 'purge', label: t('mixCloud.selection.purge'), danger: true, onClick: run('purge-chosen') })]
      : []),
    ...(isOwner
      ? [
          {
            ...tool({ key: 'empty', label: t('mixCloud.recycle.empty'), danger: true, onClick: run('purge-all') }),
            ...(drive.bin.isEmpty && { disabled: true, title: t('recycleBin.empty') }),
          },
        ]
      : []),
  ]
}
