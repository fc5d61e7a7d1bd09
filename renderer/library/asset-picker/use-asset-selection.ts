import { useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { useToast } from '../../ui/toast/toast'

/** What a full selection does with one more: a single choice is replaced, of several none has to go. */
export function addToSelection(
  selected: readonly CloudItem[],
  item: CloudItem,
  maxCount: number,
): readonly CloudItem[] | null {
  if (maxCount === 1) return [item]
  return selected.length < maxCount ? [...selected, item] : null
}

/** The chosen files, in the order of choosing. */
export function useAssetSelection(initial: readonly CloudItem[] | undefined, maxCount: number) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [selected, setSelected] = useState<readonly CloudItem[]>(initial ?? [])
  const isSelected = (item: CloudItem) => selected.some(({ id }) => id === item.id)
  return {
    selected,
    setSelected,
    isSelected,
    toggle(item: CloudItem) {
      const next = isSelected(item)
        ? selected.filter(({ id }) => id !== item.id)
        : addToSelection(selected, item, maxCount)
      if (next) setSelected(next)
      else toast(t('aiFilm.picker.maxCount', { count: maxCount }))
    },
  }
}
