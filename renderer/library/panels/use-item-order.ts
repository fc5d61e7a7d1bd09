import { useMemo, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { FOLDER_ROLE } from '../catalog/catalog-tree'
import { type MaterialSortField, type MaterialSortOrder, sortMaterialItems } from '../grid/sort-materials'

/** What a panel shows of a folder: its kind of files, by the searched name and in the chosen order. */
export function useItemOrder(
  items: readonly CloudItem[],
  accepts: (item: CloudItem) => boolean,
  search: { searchKeyword: string; onSearchChange: (keyword: string) => void },
) {
  const [sortField, onSortFieldChange] = useState<MaterialSortField>('importTime')
  const [sortOrder, onSortOrderChange] = useState<MaterialSortOrder>('near-far')
  const wanted = search.searchKeyword.trim().toLowerCase()
  const shown = useMemo(() => {
    const fitting = items.filter(
      (item) =>
        (item.folder ? item.folderRole !== FOLDER_ROLE.business : accepts(item)) &&
        item.name.toLowerCase().includes(wanted),
    )
    return sortMaterialItems(fitting, sortField, sortOrder)
  }, [items, accepts, wanted, sortField, sortOrder])
  const sorting = { sortField, sortOrder, onSortFieldChange, onSortOrderChange }
  return { shown, sorting, search, isSearching: wanted !== '' }
}
