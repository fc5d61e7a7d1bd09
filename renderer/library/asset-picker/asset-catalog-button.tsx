import { ChevronDown, FolderKanban } from 'lucide-react'
import { useI18n } from '../../i18n/locale'
import { Menu, MenuItem } from '../../ui/kit/menu'
import type { CatalogNode } from '../catalog/catalog-tree'

export interface AssetCatalogButtonProps {
  catalogs: readonly CatalogNode[]
  sharedCatalogId: number
  current: { id: number; name: string }
  onChoose: (id: number) => void
}

export function AssetCatalogButton({ catalogs, sharedCatalogId, current, onChoose }: AssetCatalogButtonProps) {
  const { t } = useI18n()
  return (
    <Menu
      label={t('aiFilm.picker.pickCatalog')}
      className="asset-picker__catalogs scroll"
      trigger={
        <button type="button" className="ui-select__trigger asset-picker__catalog">
          <FolderKanban className="i" />
          <span className="cut">{current.name || t('aiFilm.picker.root')}</span>
          <ChevronDown className="i i-14" />
        </button>
      }
    >
      {catalogs.map(({ id, name }) => (
        <MenuItem
          key={id}
          icon={<FolderKanban className="i" />}
          selected={id === current.id}
          title={name}
          onSelect={() => onChoose(id)}
        >
          <span className="cut">{name}</span>
          {id === sharedCatalogId && <span className="tag">{t('aiFilm.picker.shared')}</span>}
        </MenuItem>
      ))}
      {!catalogs.length && (
        <MenuItem disabled onSelect={() => {}}>
          {t('aiFilm.picker.noCatalog')}
        </MenuItem>
      )}
    </Menu>
  )
}
