import { Check, Plus } from 'lucide-react'
import { type DragEvent, useEffect, useRef, useState } from 'react'
import { type MaterialPayload, writeMaterialDragData } from '../../../../common/material'
import type { StickerAsset } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { SearchField } from '../../../ui/kit/text-fields'
import { VirtualGrid } from '../../grid/virtual-grid'
import { ComingSoonPanel } from '../coming-soon-panel'
import { cachePayloads } from '../materials/drag-materials'
import { type PanelBox, PanelFrame, PanelNav, PanelNavRow } from '../panel-frame'
import { setStickerDragImage } from './sticker-drag-image'
import './sticker-panel.css'
import { stickerAssetUrl, stickerPreviewUrl, stickerToMaterialPayload } from './sticker-payload'
import { useStickerCatalog } from './use-sticker-catalog'

export interface StickerPanelProps extends PanelBox {
  active?: boolean
  /** Ids of the stickers that the project uses. */
  addedMaterialIds: ReadonlySet<string>
  onAddToTimeline?: (payload: MaterialPayload) => void
}

/** The sticker tab of the editor. */
export function StickerPanel({ active = true, ...props }: StickerPanelProps) {
  const { t } = useI18n()
  const [expanded, setExpanded] = useState(true)
  const [search, setSearch] = useState('')
  const catalog = useStickerCatalog(active)
  const { categories, categoryId, stickers } = catalog
  useEffect(() => {
    if (active) setExpanded(true)
  }, [active])

  const wanted = search.trim().toLowerCase()
  const shown = stickers.filter(({ title, description = '' }) =>
    [title, description].some((text) => text?.toLowerCase().includes(wanted)),
  )
  const category = categories.find(({ sourceCategoryId }) => sourceCategoryId === categoryId)
  const nav = (
    <PanelNav label={t('stickerPanel.categoryAria')} testId="mix-sticker-category-nav">
      <PanelNavRow
        active={false}
        expanded={expanded}
        testId="mix-sticker-nav-lib"
        onClick={() => setExpanded(!expanded)}
      >
        {t('stickerPanel.library')}
      </PanelNavRow>
      {expanded && (
        <div className="library-panel__nav-list" data-testid="mix-sticker-category-list">
          {categories.map(({ sourceCategoryId: id, categoryName }) => (
            <PanelNavRow
              key={id}
              nested
              active={id === categoryId}
              testId={`mix-sticker-category-${id}`}
              onClick={() => catalog.setCategoryId(id)}
            >
              {categoryName}
            </PanelNavRow>
          ))}
        </div>
      )}
    </PanelNav>
  )
  return (
    <PanelFrame box={props} nav={nav} data-testid="mix-sticker-panel">
      <div className="library-panel__bar">
        <SearchField
          className="w-full"
          placeholder={t('stickerPanel.searchPlaceholder')}
          aria-label={t('stickerPanel.searchAria')}
          data-testid="mix-sticker-search"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
      </div>
      {category?.categoryName && (
        <h3 className="location-bar">
          <b>{category.categoryName}</b>
        </h3>
      )}
      {shown.length > 0 ? (
        <div
          key={categoryId}
          className="library-panel__grid library-panel__grid--square scroll"
          data-testid="mix-sticker-grid"
        >
          <VirtualGrid
            items={shown}
            keyOf={({ id }) => id}
            renderItem={(asset) => <StickerCard {...props} asset={asset} />}
            minColumnWidth={84}
            columnGap={10}
            rowGap={10}
            cardHeight={(width) => width + 20}
          />
        </div>
      ) : catalog.error ? (
        <ErrorState className="library-panel__message" message={catalog.error} onRetry={catalog.retry} />
      ) : catalog.loading && !stickers.length ? (
        <p className="library-panel__message">{t('common.loading')}</p>
      ) : wanted && stickers.length ? (
        <EmptyState className="library-panel__message" title={t('stickerPanel.notFound')} />
      ) : (
        <ComingSoonPanel title={t('stickerPanel.title')} testId="mix-sticker-coming-soon" />
      )}
    </PanelFrame>
  )
}

type StickerCardProps = Pick<StickerPanelProps, 'addedMaterialIds' | 'onAddToTimeline'> & { asset: StickerAsset }

function StickerCard({ asset, addedMaterialIds, onAddToTimeline }: StickerCardProps) {
  const { t } = useI18n()
  const picture = useRef<HTMLImageElement>(null)
  const [hovered, setHovered] = useState(false)
  const payload = stickerToMaterialPayload(asset)
  // The preview stands still; the sticker itself may move.
  const source = hovered ? stickerAssetUrl(asset) : stickerPreviewUrl(asset)
  const title = asset.title || t('common.untitled')
  const drag = (event: DragEvent) => {
    if (!payload.file || !writeMaterialDragData(event.dataTransfer, [payload])) return event.preventDefault()
    setStickerDragImage(event.dataTransfer, picture.current)
    cachePayloads([payload])
    return undefined
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: dragged by the pointer; the button in it does the same by keyboard
    <div
      className="home-work-card home-work-card--dravio material-card is-draggable"
      draggable
      data-testid={`mix-sticker-card-${asset.id}`}
      onDragStart={drag}
      onMouseEnter={() => setHovered(true)}
      onMouseLeave={() => setHovered(false)}
    >
      <div className="home-work-card__thumb sticker-panel__thumb">
        {source ? (
          <img ref={picture} src={source} alt={payload.name} loading="lazy" draggable={false} />
        ) : (
          t('stickerPanel.sticker')
        )}
        {addedMaterialIds.has(payload.id) && (
          <span className="tag tag--used corner corner--tl" data-testid={`mix-sticker-added-${asset.id}`}>
            <Check className="i" />
            {t('easyMixAssets.added')}
          </span>
        )}
        {onAddToTimeline && (
          <button
            type="button"
            className="library-panel__add"
            aria-label={t('stickerPanel.addAria', { name: payload.name })}
            title={t('stickerPanel.addTitle')}
            data-testid={`mix-sticker-add-${asset.id}`}
            onPointerDown={(event) => event.stopPropagation()}
            onClick={() => onAddToTimeline(payload)}
          >
            <Plus className="i i-14" />
          </button>
        )}
      </div>
      <p className="home-work-card__title cut" title={title}>
        {title}
      </p>
    </div>
  )
}
