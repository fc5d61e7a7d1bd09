import { ChevronRight, Ellipsis, Folder, FolderKanban, FolderPlus, PencilLine, Trash2 } from 'lucide-react'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { useI18n } from '../../i18n/locale'
import { IconButton } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import { Menu, MenuItem, PointMenu } from '../../ui/kit/menu'
import { CatalogName } from './catalog-name'
import type { CatalogNode } from './catalog-tree'
import { type CatalogEdits, isEditable } from './use-catalog-actions'
import type { useCatalogDrag } from './use-catalog-drag'

export interface CatalogListProps {
  catalogs: readonly CatalogNode[]
  value: number
  onChange: (id: number) => void
  edits: CatalogEdits
  showNested: boolean
  showFolderIcon: boolean
  showItemMenu: boolean
  expandedIds: ReadonlySet<number>
  onToggle: (id: number) => void
  drag: ReturnType<typeof useCatalogDrag>
}

export const CatalogList = (props: CatalogListProps) => (
  <ul className="catalog-list scroll" {...props.drag?.listHandlers}>
    <CatalogRows {...props} level={0} />
  </ul>
)

type CatalogRowsProps = CatalogListProps & { level: number }

const CatalogRows = ({ catalogs, ...list }: CatalogRowsProps) =>
  catalogs.map((catalog) => (
    <li key={catalog.id}>
      <CatalogRow {...list} catalog={catalog} />
      {list.showNested && list.expandedIds.has(catalog.id) && catalog.children.length > 0 && (
        <ul>
          <CatalogRows {...list} catalogs={catalog.children} level={list.level + 1} />
        </ul>
      )}
    </li>
  ))

function CatalogRow({
  catalog,
  level,
  value,
  onChange,
  edits,
  drag,
  ...list
}: Omit<CatalogRowsProps, 'catalogs'> & { catalog: CatalogNode }) {
  const { t } = useI18n()
  const [menuAt, setMenuAt] = useState<{ x: number; y: number } | null>(null)
  const { id, children } = catalog
  const hasMenu = list.showItemMenu && isEditable(catalog)
  const pointerHandlers = {
    ...drag?.rowHandlers(catalog),
    onContextMenu(event: MouseEvent) {
      if (!hasMenu) return
      event.preventDefault()
      setMenuAt({ x: event.clientX, y: event.clientY })
    },
  }
  const items = <CatalogMenuItems catalog={catalog} edits={edits} />
  const Icon = catalog.project ? FolderKanban : Folder
  return (
    <div
      {...pointerHandlers}
      className={classNames(
        'catalog-row',
        id === value && 'is-selected',
        menuAt && 'has-menu',
        drag?.draggedId === id && 'is-dragged',
      )}
      style={{ paddingLeft: level > 0 ? 8 + 14 * level : undefined }}
      data-drop={drag?.hint?.id === id ? drag.hint.position : undefined}
    >
      {list.showNested && (
        <button
          type="button"
          className="catalog-row__toggle"
          aria-label={t(list.expandedIds.has(id) ? 'mixCloud.collapse' : 'mixCloud.expand')}
          aria-expanded={list.expandedIds.has(id)}
          disabled={!children.length}
          onClick={() => list.onToggle(id)}
        >
          <ChevronRight className="i i-14" />
        </button>
      )}
      <button
        type="button"
        className="catalog-row__name"
        aria-current={id === value || undefined}
        onClick={() => onChange(id)}
      >
        {list.showFolderIcon && <Icon className="i" />}
        <CatalogName catalog={catalog} />
      </button>
      {hasMenu && (
        <Menu
          label={t('catalogPicker.more')}
          align="end"
          trigger={
            <IconButton label={t('catalogPicker.more')} className="catalog-row__more">
              <Ellipsis className="i" />
            </IconButton>
          }
        >
          {items}
        </Menu>
      )}
      <PointMenu at={menuAt} label={t('catalogPicker.more')} onClose={() => setMenuAt(null)}>
        {items}
      </PointMenu>
    </div>
  )
}

function CatalogMenuItems({ catalog, edits }: { catalog: CatalogNode; edits: CatalogEdits }): ReactNode {
  const { t } = useI18n()
  return (
    <>
      {!catalog.project && (
        <MenuItem icon={<FolderPlus className="i" />} onSelect={() => edits.createBelow(catalog)}>
          {t('mixMaterials.action.newCatalog')}
        </MenuItem>
      )}
      <MenuItem icon={<PencilLine className="i" />} onSelect={() => edits.rename(catalog)}>
        {t('mixCloud.rename')}
      </MenuItem>
      {edits.remove && (
        <MenuItem danger icon={<Trash2 className="i" />} onSelect={() => edits.remove?.(catalog)}>
          {t('mixCloud.delete')}
        </MenuItem>
      )}
    </>
  )
}
