import { useMemo, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { type MaterialSortOrder, sortMaterialItems } from '../../../library/grid/sort-materials'
import { isListed } from '../../../library/import/importable-items'

export const MY_ASSETS_SORT_OPTIONS = [
  { field: 'createTime', labelKey: 'easyMixAssets.sort.createTime' },
  { field: 'importTime', labelKey: 'easyMixAssets.sort.importTime' },
] as const

export type AssetSortField = (typeof MY_ASSETS_SORT_OPTIONS)[number]['field']

/** Folders and videos, by one of two times. Choosing the same time again turns the order round. */
export function useAssetOrder(items: readonly CloudItem[]) {
  const [{ field, order }, setOrder] = useState<{ field: AssetSortField; order: MaterialSortOrder }>({
    field: 'createTime',
    order: 'near-far',
  })
  const shown = useMemo(() => sortMaterialItems(items.filter(isListed), field, order), [items, field, order])
  const choose = (chosen: AssetSortField) =>
    setOrder((now) => ({
      field: chosen,
      order: now.field === chosen && now.order === 'near-far' ? 'far-near' : 'near-far',
    }))
  return { shown, field, order, choose }
}
