import { CircleX } from 'lucide-react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { fileKindLabel, isAudioFile, itemCoverUrl } from '../material/cloud-item'
import { AudioTile } from './folder-cover'

/** Values of `moderationStatus`. */
export const MODERATION = { passed: 0, pending: 1, rejected: 2 } as const

export const isRejected = ({ moderationStatus }: Pick<CloudItem, 'moderationStatus'>): boolean =>
  moderationStatus === MODERATION.rejected

export interface FileCoverProps {
  item: CloudItem
  audioIconCover: boolean
  /** Stands in the place of a missing cover. */
  fallback?: string
}

export function FileCover({ item, audioIconCover, fallback }: FileCoverProps) {
  const { t, fromChinese } = useI18n()
  if (audioIconCover && isAudioFile(item)) return <AudioTile />
  if (isRejected(item))
    return (
      <span
        className="material-card__tile material-card__tile--rejected"
        data-testid={`mix-asset-moderation-rejected-${item.id}`}
      >
        <CircleX className="i" />
        {t('mixAssetCard.moderationRejected')}
      </span>
    )
  const cover = itemCoverUrl(item)
  if (cover)
    return (
      <img className="material-card__picture" src={cover} alt="" loading="lazy" decoding="async" draggable={false} />
    )
  return <span className="material-card__tile">{fallback || fromChinese(fileKindLabel(item))}</span>
}
