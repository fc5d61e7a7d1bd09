import { memo, useEffect, useMemo } from 'react'
import type { PreviewVariant } from '../../../../common/records/variant'
import { useI18n } from '../../../i18n/locale'
import { coverOf, type GrabbedCovers } from '../../../playback/variant-player/material-covers'
import { type VariantNames, variantDisplayName } from '../names/variant-names'
import type { DuplicateRates } from '../variants/duplicate-rates'
import { ListFoot } from './list-foot'
import { useRowWindow } from './use-row-window'
import { VariantCard } from './variant-card'
import './variant-grid.css'

const MIN_CARD_WIDTH = 120
const CARD_GAP = 12
const CARD_ROW_EXTRA = 8
const OVERSCAN_ROWS = 6
const FALLBACK_GRID_SIZE = { width: 900, height: 600 }

export interface VariantGridProps {
  variants: readonly PreviewVariant[]
  shownId: string
  ticked: ReadonlySet<string>
  /** How far the export of single variants is, from 0 to 1, by their numbers. */
  exporting: ReadonlyMap<number, number>
  rates: DuplicateRates
  covers: GrabbedCovers
  names: VariantNames
  hasMore: boolean
  onShow: (id: string) => void
  onToggle: (id: string) => void
  onShowMore: () => void
  /** Tells which cards there are, also those just out of view. */
  onDrawn: (variants: readonly PreviewVariant[]) => void
}

/** More width makes more columns. */
function gridLayout(width: number, cards: number) {
  const columns = Math.max(1, Math.floor((width + CARD_GAP) / (MIN_CARD_WIDTH + CARD_GAP)))
  const cardWidth = (width - CARD_GAP * (columns - 1)) / columns
  const pitch = Math.round((cardWidth * 16) / 9) + CARD_ROW_EXTRA + CARD_GAP
  return { columns, pitch, count: Math.ceil(cards / columns) }
}

export const VariantGrid = memo(function VariantGrid(props: VariantGridProps) {
  const { variants, hasMore, onShowMore, onDrawn } = props
  const { scroller, width, first, last } = useRowWindow({
    overscan: OVERSCAN_ROWS,
    assumed: FALLBACK_GRID_SIZE,
    layout: (width) => gridLayout(width, variants.length),
  })
  const { columns, pitch, count } = gridLayout(width, variants.length)
  const drawn = useMemo(() => variants.slice(first * columns, last * columns), [variants, first, last, columns])
  useEffect(() => onDrawn(drawn), [drawn, onDrawn])
  const rows = Array.from({ length: last - first }, (_, index) => first + index)
  return (
    <div ref={scroller} className="variant-grid scroll" data-testid="local-preview-variants">
      <div className="variant-grid__rows" style={{ height: count * pitch }}>
        {rows.map((row) => (
          <div
            key={row}
            className="variant-grid__row"
            style={{ top: row * pitch, gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}
          >
            {variants.slice(row * columns, (row + 1) * columns).map((variant) => (
              <GridCard key={variant.id} variant={variant} {...props} />
            ))}
          </div>
        ))}
      </div>
      <ListFoot hasMore={hasMore} onShowMore={onShowMore} />
    </div>
  )
})

/** Draws the card anew only when something of its own has changed. */
function GridCard({ variant, ...grid }: VariantGridProps & { variant: PreviewVariant }) {
  const { id, index } = variant
  useI18n() // a name that nobody gave follows the language
  const cover = useMemo(() => coverOf(variant, grid.covers), [variant, grid.covers])
  return (
    <VariantCard
      variant={variant}
      name={variantDisplayName(grid.names, index)}
      coverUrl={cover.url}
      coverSprite={cover.sprite}
      rate={grid.rates.get(id)}
      isShown={id === grid.shownId}
      isTicked={grid.ticked.has(id)}
      exported={grid.exporting.get(index)}
      onShow={grid.onShow}
      onToggle={grid.onToggle}
    />
  )
}
