import type { ReactNode } from 'react'
import { isRejected } from '../../../library/grid/file-cover'
import { MaterialCard, type MaterialCardProps } from '../../../library/grid/material-card'
import { isImageFile, isMediaFile } from '../../../library/material/cloud-item'
import { formatDateTimeMinutes } from '../../../library/material/format'
import { CoverPlayButton } from '../../../playback/video-cover/cover-play-button'
import type { DriveTab } from '../document/drive-places'

const COUNT_KINDS = { all: 'all', video: 'all', music: 'audio', image: 'image' } as const

export interface DriveCardProps extends MaterialCardProps {
  tab: DriveTab
  onPreview: () => void
}

/** A file or folder in any grid of the drive. */
export function DriveCard({ tab, onPreview, ...card }: DriveCardProps) {
  const { item } = card
  const extension = item.folder ? '' : (item.extension ?? '').replace(/^\./, '').toLowerCase()
  const canPreview = isMediaFile(item) && Boolean(item.url) && !isRejected(item)
  const button: ReactNode = canPreview && (
    <CoverPlayButton variant={isImageFile(item) ? 'zoom' : 'play'} onPlay={onPreview} />
  )
  return (
    <MaterialCard
      folderStack="deck"
      folderCountKind={COUNT_KINDS[tab]}
      audioIconCover
      thumbBadge={extension && <span className="tag tag--film">{extension}</span>}
      thumbOverlay={button}
      metaText={formatDateTimeMinutes(item.updateTime ?? item.createTime)}
      {...card}
    />
  )
}
