import { Ellipsis } from 'lucide-react'
import type { DragEvent, KeyboardEvent, MouseEvent, ReactNode } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { displayFileName } from '../../ui/file-names'
import { classNames } from '../../ui/kit/class-names'
import { isPress } from '../../ui/kit/is-press'
import { durationFromIndexJson } from '../material/cloud-item'
import { formatDateTime, formatDuration } from '../material/format'
import { FileCover, isRejected, MODERATION } from './file-cover'
import { FolderCover } from './folder-cover'
import './material-card.css'
import { InUseBadge, type InUseBadgeProps } from './in-use-badge'
import type { FolderCountKind } from './use-folder-preview'

export interface FolderUploadProgress {
  done: number
  total: number
  percent: number
}

export interface MaterialCardProps extends InUseBadgeProps {
  item: CloudItem
  selected?: boolean
  /** Also reached by Tab while it is not selected, in a grid without keys of its own. */
  reachable?: boolean
  menuOpen?: boolean
  highlight?: boolean
  /** A click; without event when a selected card is opened by keyboard. */
  onOpen?: (event?: MouseEvent<HTMLElement>) => void
  /** Opens a folder. */
  onEnter?: () => void
  onItemContextMenu?: (event: MouseEvent<HTMLElement>) => void
  onOpenItemMenu?: (event: MouseEvent<HTMLElement>, source: 'click') => void
  draggable?: boolean
  onDragStart?: (event: DragEvent<HTMLElement>) => void
  onDragEnd?: (event: DragEvent<HTMLElement>) => void
  onDragOver?: (event: DragEvent<HTMLElement>) => void
  onDragLeave?: (event: DragEvent<HTMLElement>) => void
  onDrop?: (event: DragEvent<HTMLElement>) => void
  /** Over the cover; controls place themselves with the corner classes. */
  thumbOverlay?: ReactNode
  /** Top left corner of the cover. */
  thumbBadge?: ReactNode
  durationBadgeText?: string
  /** Stands in the place of a missing cover. */
  thumbFallback?: string
  /** Stands in the place of the time. */
  metaText?: ReactNode
  /** Below the title and its line. */
  metaExtra?: ReactNode
  onThumbMouseEnter?: (event: MouseEvent<HTMLElement>) => void
  onThumbMouseMove?: (event: MouseEvent<HTMLElement>) => void
  onThumbMouseLeave?: (event: MouseEvent<HTMLElement>) => void
  /** "dravio" is the dense one of the editor. */
  layout?: 'default' | 'dravio'
  folderStack?: 'default' | 'deck'
  folderUploadProgress?: FolderUploadProgress | null
  /** Files of the operating system are held over this folder. */
  dropHover?: boolean
  folderCountKind?: FolderCountKind
  /** Audio files show a note instead of their cover. */
  audioIconCover?: boolean
  className?: string
}

/** One file or folder of the cloud, in every grid of the application. */
export function MaterialCard(props: MaterialCardProps) {
  const { item, selected = false, layout = 'default', draggable = false, onOpen, onEnter } = props
  const enters = item.folder && onEnter !== undefined
  const isButton = selected || props.reachable === true
  const openByKey = (event: KeyboardEvent) => {
    if (!isButton || !isPress(event)) return
    event.preventDefault()
    event.stopPropagation()
    if (enters) onEnter()
    else onOpen?.()
  }
  const take = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a selected card is a button, the others are chosen through their grid
    <div
      className={classNames(
        'home-work-card material-card',
        layout === 'dravio' && 'home-work-card--dravio',
        item.folder ? 'is-folder' : 'is-file',
        selected && 'is-selected',
        props.highlight && 'is-highlight',
        props.dropHover && 'is-file-drop-hover',
        draggable && 'is-draggable',
        props.className,
      )}
      data-cloud-item=""
      data-cloud-item-id={item.id}
      data-cloud-folder={item.folder}
      data-cloud-moderation={item.folder ? undefined : (item.moderationStatus ?? MODERATION.passed)}
      role={isButton ? 'button' : undefined}
      tabIndex={isButton ? 0 : -1}
      draggable={draggable}
      onClick={(event) => {
        take(event)
        onOpen?.(event)
      }}
      onDoubleClick={(event) => {
        if (!enters) return
        take(event)
        onEnter()
      }}
      onKeyDown={openByKey}
      onContextMenu={props.onItemContextMenu}
      onDragStart={props.onDragStart}
      onDragEnd={props.onDragEnd}
      onDragOver={props.onDragOver}
      onDragLeave={props.onDragLeave}
      onDrop={props.onDrop}
    >
      <CardThumb {...props} />
      <CardMeta {...props} />
    </div>
  )
}

function CardThumb(props: MaterialCardProps) {
  const { item, layout = 'default', folderStack = 'default', folderCountKind = 'all' } = props
  const { t } = useI18n()
  const audioIconCover = props.audioIconCover ?? false
  const rejected = !item.folder && isRejected(item)
  const pending = !item.folder && item.moderationStatus === MODERATION.pending && (
    <span
      className={classNames('tag material-card__pending', layout === 'default' && 'corner corner--bl')}
      data-testid={`mix-asset-moderation-pending-${item.id}`}
    >
      {t('mixAssetCard.moderationPending')}
    </span>
  )
  const rich = layout === 'dravio' || folderStack === 'deck'
  const seconds = item.folder || !rich ? 0 : durationFromIndexJson(item)
  const duration = props.durationBadgeText?.trim() || (seconds > 0 ? formatDuration(seconds) : '')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the pointer only brings a larger preview
    <div
      className="home-work-card__thumb"
      onMouseEnter={props.onThumbMouseEnter}
      onMouseMove={props.onThumbMouseMove}
      onMouseLeave={props.onThumbMouseLeave}
    >
      {item.folder ? (
        <FolderCover item={item} countKind={folderCountKind} audioIconCover={audioIconCover} />
      ) : (
        <FileCover item={item} audioIconCover={audioIconCover} fallback={props.thumbFallback} />
      )}
      <div className="material-card__badges corner corner--tl">
        {props.thumbBadge}
        {rich && <InUseBadge {...props} />}
        {layout === 'dravio' && pending}
      </div>
      {layout === 'default' && pending}
      {duration && !rejected && <span className="tag tag--film corner corner--br">{duration}</span>}
      {!rejected && props.thumbOverlay}
    </div>
  )
}

function CardMeta({
  item,
  layout = 'default',
  menuOpen = false,
  onOpenItemMenu,
  folderUploadProgress: progress,
  metaText,
  metaExtra,
}: MaterialCardProps) {
  const { t } = useI18n()
  const name = displayFileName(item.name, item.folder)
  const uploading = item.folder && progress && progress.total > 0
  const time = formatDateTime(item.updateTime ?? item.createTime)
  const more = layout === 'default' && onOpenItemMenu
  return (
    <div className="material-card__meta">
      <p className="home-work-card__title cut" title={name}>
        {name}
      </p>
      {(uploading || layout === 'default') && (
        <div className="home-work-card__meta num">
          {uploading ? (
            <FolderProgress id={item.id} {...progress} />
          ) : (
            <span className="cut" title={metaText ? undefined : time}>
              {metaText ?? time}
            </span>
          )}
          {more && (
            <button
              type="button"
              className={classNames('ib', menuOpen && 'is-active')}
              aria-label={t('catalogPicker.more')}
              title={t('catalogPicker.more')}
              aria-haspopup="menu"
              aria-expanded={menuOpen}
              onClick={(event) => {
                event.stopPropagation()
                onOpenItemMenu(event, 'click')
              }}
              onDoubleClick={(event) => event.stopPropagation()}
            >
              <Ellipsis className="i" />
            </button>
          )}
        </div>
      )}
      {metaExtra}
    </div>
  )
}

function FolderProgress({ id, done, total, percent }: FolderUploadProgress & { id: number }) {
  const { t } = useI18n()
  return (
    <span
      className="material-card__progress"
      role="progressbar"
      aria-label={t('mixAssetCard.uploadingAria', { done, total })}
      aria-valuenow={percent}
      data-testid={`mix-folder-upload-progress-${id}`}
    >
      <span className="bar" style={{ '--v': `${percent}%` } as React.CSSProperties} />
      {percent}% {done}/{total}
    </span>
  )
}
