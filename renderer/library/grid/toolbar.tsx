/*
 * Draws the bar above a materials list: an import button with its menu, a search field, a sort
 * menu and whatever extra actions the caller adds. Nothing is stored here. The current keyword,
 * field and order come in as props, and a choice goes out through a callback, so the marks change
 * once the caller passes new values back. The sort props travel as one bundle from the toolbar
 * through the menu to its entries.
 */
import { ArrowDownWideNarrow, Plus } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../i18n/locale'
import { Button, IconButton } from '../../ui/kit/button'
import { Menu, MenuItem, MenuSeparator } from '../../ui/kit/menu'
import { SearchField } from '../../ui/kit/text-fields'
import { ImportHoverMenu } from './import-menu'
import {
  MATERIAL_SORT_FIELDS,
  MATERIAL_SORT_ORDERS,
  type MaterialSortField,
  type MaterialSortOrder,
} from './sort-materials'
import './toolbar.css'

/**
 * The caller owns both values. Field and order are reported separately, so changing one leaves the
 * other as it was.
 */
export interface MaterialSorting {
  sortField: MaterialSortField
  sortOrder: MaterialSortOrder
  onSortFieldChange: (field: MaterialSortField) => void
  onSortOrderChange: (order: MaterialSortOrder) => void
}

/** The entries of a sort menu. The menu stays open, since field and order are often chosen together. */
export function SortMenuItems({ sortField, sortOrder, onSortFieldChange, onSortOrderChange }: MaterialSorting) {
  // The entries come from the same constant lists that the sort types are derived from. A field
  // added there shows up here by itself, but it also needs a translation under its labelKey.
  const { t } = useI18n()
  return (
    <>
      {MATERIAL_SORT_FIELDS.map(({ id, labelKey }) => (
        <MenuItem
          key={id}
          keepOpen
          selected={id === sortField}
          data-testid={`mix-sort-field-${id}`}
          onSelect={() => onSortFieldChange(id)}
        >
          {t(labelKey)}
        </MenuItem>
      ))}
      <MenuSeparator />
      {MATERIAL_SORT_ORDERS.map(({ id, labelKey }) => (
        <MenuItem
          key={id}
          keepOpen
          selected={id === sortOrder}
          data-testid={`mix-sort-order-${id}`}
          onSelect={() => onSortOrderChange(id)}
        >
          {t(labelKey)}
        </MenuItem>
      ))}
    </>
  )
}

/**
 * Puts the shared entries behind an icon button. The icon has no text, so the label names it.
 */
export function MaterialsSortMenu(sorting: MaterialSorting) {
  const { t } = useI18n()
  return (
    <Menu
      label={t('mixMatToolbar.sort')}
      align="end"
      className="mix-mat-sort-menu"
      data-testid="mix-materials-sort-menu"
      trigger={
        <IconButton label={t('mixMatToolbar.sort')} data-testid="mix-materials-sort">
          <ArrowDownWideNarrow className="i" />
        </IconButton>
      }
    >
      <SortMenuItems {...sorting} />
    </Menu>
  )
}

export interface MaterialsToolbarProps extends MaterialSorting {
  searchKeyword: string
  onSearchChange: (keyword: string) => void
  onPickFiles: () => void
  onPickFolders: () => void
  extraActions?: ReactNode
}

export function MaterialsToolbar(props: MaterialsToolbarProps) {
  // What isn't taken out by name lands in `sorting` and is spread into the sort menu. A new
  // toolbar prop has to be named here, or it is handed on there too.
  const { searchKeyword, onSearchChange, onPickFiles, onPickFolders, extraActions, ...sorting } = props
  const { t } = useI18n()
  const label = t('mixMatToolbar.import')
  return (
    <div className="mix-mat-toolbar" data-testid="mix-materials-toolbar">
      <ImportHoverMenu align="left" onPickFiles={onPickFiles} onPickFolders={onPickFolders}>
        <Button
          variant="soft"
          size="sm"
          title={label}
          aria-label={label}
          aria-haspopup="menu"
          data-testid="mix-upload-btn"
        >
          <Plus className="i i-14" />
          {label}
        </Button>
      </ImportHoverMenu>
      <SearchField
        className="mix-mat-toolbar__search"
        placeholder={t('mixMatToolbar.searchPlaceholder')}
        aria-label={t('mixMatToolbar.searchAria')}
        data-testid="mix-materials-search"
        value={searchKeyword}
        onChange={(event) => onSearchChange(event.target.value)}
      />
      <MaterialsSortMenu {...sorting} />
      {extraActions}
    </div>
  )
}
