import type { CloudItem } from '../../../common/records/cloud'
import { durationFromIndexJson } from '../material/cloud-item'

export const MATERIAL_SORT_FIELDS = [
  { id: 'importTime', labelKey: 'mixMatToolbar.sortField.importTime' },
  { id: 'createTime', labelKey: 'mixMatToolbar.sortField.createTime' },
  { id: 'name', labelKey: 'mixMatToolbar.sortField.name' },
  { id: 'fileType', labelKey: 'mixMatToolbar.sortField.fileType' },
  { id: 'duration', labelKey: 'mixMatToolbar.sortField.duration' },
] as const
export const MATERIAL_SORT_ORDERS = [
  { id: 'near-far', labelKey: 'mixMatToolbar.sortOrder.nearFar' },
  { id: 'far-near', labelKey: 'mixMatToolbar.sortOrder.farNear' },
] as const
export type MaterialSortField = (typeof MATERIAL_SORT_FIELDS)[number]['id']
export type MaterialSortOrder = (typeof MATERIAL_SORT_ORDERS)[number]['id']

type Sorted = Pick<CloudItem, 'name' | 'folder' | 'extension' | 'createTime' | 'updateTime' | 'indexJson'>

const NAMES = new Intl.Collator('zh-CN', { numeric: true })
const EXTENSIONS = new Intl.Collator('en')

const timeOf = (text: string | undefined): number => Date.parse(text ?? '') || 0

/** Compared with the largest first, as "near to far" has it. */
const SIZES = {
  importTime: ({ updateTime, createTime }: Sorted) => timeOf(updateTime || createTime),
  createTime: ({ createTime }: Sorted) => timeOf(createTime),
  duration: durationFromIndexJson,
}

/** A new list: folders first, each group by the field. What is equal there stands by name. */
export function sortMaterialItems<Item extends Sorted>(
  items: readonly Item[],
  field: MaterialSortField,
  order: MaterialSortOrder,
): Item[] {
  const direction = order === 'near-far' ? 1 : -1
  const texts = field === 'name' || field === 'fileType'
  // Read once: a sprite index is parsed and a date understood, which a comparison must not do again and again.
  const entries = items.map((item) => ({ item, size: texts ? 0 : SIZES[field](item) }))
  const compare = (a: (typeof entries)[number], b: (typeof entries)[number]): number => {
    if (field === 'name') return direction * NAMES.compare(a.item.name, b.item.name)
    const first =
      field === 'fileType' ? EXTENSIONS.compare(a.item.extension ?? '', b.item.extension ?? '') : b.size - a.size
    return direction * first || NAMES.compare(a.item.name, b.item.name)
  }
  const group = (folder: boolean) => entries.filter(({ item }) => item.folder === folder).sort(compare)
  return [...group(true), ...group(false)].map(({ item }) => item)
}
