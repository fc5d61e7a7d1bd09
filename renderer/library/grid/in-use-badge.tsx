import { Check } from 'lucide-react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'

export interface InUseBadgeProps {
  item: CloudItem
  /** The open editor already uses this file. */
  added?: boolean
  addedLabel?: string
  addedBadge?: 'chip' | 'ribbon'
  /** For folders: how many of its videos the editor uses. */
  inUseCount?: number
  /** For folders: the editor uses all its videos. */
  folderAdded?: boolean
}

/** Tells that the open editor already uses the file, or files of the folder. */
export function InUseBadge(props: InUseBadgeProps) {
  const { item, added, addedLabel, addedBadge = 'chip', inUseCount = 0, folderAdded } = props
  const { t } = useI18n()
  const ribbon = addedBadge === 'ribbon'
  const look = classNames('tag tag--used', ribbon && 'material-card__ribbon')
  const label = addedLabel ?? t('easyMixAssets.added')
  if (!item.folder)
    return added ? (
      <span className={look} data-testid="mix-asset-added-badge">
        {!ribbon && <Check className="i" />}
        {label}
      </span>
    ) : null
  if (ribbon)
    return folderAdded ? (
      <span className={look} title={t('mixAssetCard.folderAllAdded')} data-testid={`mix-asset-folder-added-${item.id}`}>
        {label}
      </span>
    ) : null
  return inUseCount > 0 ? (
    <span
      className={look}
      title={t('mixAssetCard.inUseTitle', { count: inUseCount })}
      data-testid={`mix-asset-folder-in-use-${item.id}`}
    >
      {t('mixAssetCard.inUse', { count: inUseCount })}
    </span>
  ) : null
}
