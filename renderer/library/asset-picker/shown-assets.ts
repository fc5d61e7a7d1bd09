import type { CloudItem } from '../../../common/records/cloud'
import { ASSET_PICKER_KINDS, type AssetPickerKind } from './asset-kinds'

const timeOf = ({ createTime, updateTime }: CloudItem): number => Date.parse(createTime || updateTime || '') || 0

/** Folders and files of the kind whose name has the searched text, newest first. */
export function shownAssets(items: readonly CloudItem[], kind: AssetPickerKind, search: string): CloudItem[] {
  const wanted = search.trim().toLowerCase()
  const { accepts } = ASSET_PICKER_KINDS[kind]
  return items
    .filter((item) => (item.folder || accepts(item)) && item.name.toLowerCase().includes(wanted))
    .map((item) => ({ item, time: timeOf(item) }))
    .sort((a, b) => b.time - a.time)
    .map(({ item }) => item)
}
