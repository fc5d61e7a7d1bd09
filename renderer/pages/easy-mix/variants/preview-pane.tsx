import { Download, Info } from 'lucide-react'
import { type CSSProperties, useCallback, useMemo, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { VirtualGrid } from '../../../library/grid/virtual-grid'
import { Button } from '../../../ui/kit/button'
import { Checkbox } from '../../../ui/kit/choices'
import { useStore } from '../../../ui/store'
import type { EasyMixVariant } from './easy-mix-variant'
import type { TaskVariants } from './task-variants'
import { EasyMixVariantCard } from './variant-card'
import { VariantPreviewModal } from './variant-preview-modal'
import './preview-pane.css'
import { useVariantCovers } from './use-variant-covers'

const NO_VARIANTS: readonly EasyMixVariant[] = []
const CARD_GAP = 14
const LEAST_WIDTH = { portrait: 144, landscape: 240 }

function ratioOf(aspectPreset: string): number {
  const [width = 0, height = 0] = aspectPreset.split(':').map(Number)
  return width > 0 && height > 0 ? width / height : 9 / 16
}

/** The variants of a batch: looked at one by one, ticked and exported. */
export function EasyMixPreviewPane({ pageKey, variants }: { pageKey: string; variants: TaskVariants }) {
  const { t } = useI18n()
  const made = useStore(variants, (state) => state)
  const { previewWarnings: warnings, previewLoading: loading, exporting, exportConfig } = made
  const items = loading ? NO_VARIANTS : made.previewItems
  const [ticks, setTicks] = useState<ReadonlySet<string>>(new Set())
  const [openId, setOpenId] = useState<string>()
  const coverOf = useVariantCovers(items)
  const toggle = useCallback(
    (id: string) =>
      setTicks((now) => {
        const next = new Set(now)
        if (!next.delete(id)) next.add(id)
        return next
      }),
    [],
  )
  // What was ticked in an earlier batch is gone with it.
  const ticked = useMemo(() => items.filter(({ id }) => ticks.has(id)).map(({ id }) => id), [items, ticks])
  const isAll = ticked.length === items.length
  const open = items.find(({ id }) => id === openId)
  const ratio = ratioOf(exportConfig.aspectPreset)
  const cells: readonly (EasyMixVariant | number)[] = loading
    ? Array.from({ length: exportConfig.exportCount }, (_, index) => index)
    : items
  const card = (variant: EasyMixVariant) => (
    <EasyMixVariantCard
      id={variant.id}
      index={variant.index}
      seconds={variant.durationSeconds}
      cover={coverOf(variant)}
      isOpen={variant.id === openId}
      isTicked={ticks.has(variant.id)}
      onOpen={setOpenId}
      onTick={toggle}
    />
  )
  return (
    <section
      className="card easy-mix-variants"
      style={{ '--easy-mix-export-ratio': ratio } as CSSProperties}
      data-testid="easy-mix-preview-pane"
    >
      <header className="easy-mix-variants__head">
        <h2>
          {items.length
            ? t('easyMixPreviewPane.titleWithCount', { count: items.length })
            : t('easyMixPreviewPane.batchPreview')}
        </h2>
        {items.length > 0 && (
          <>
            <Checkbox
              checked={isAll || (ticked.length > 0 && 'mixed')}
              data-testid="easy-mix-preview-select-all"
              onCheckedChange={() => setTicks(new Set(isAll ? [] : items.map(({ id }) => id)))}
            >
              {t('mixPreview.toolbar.selectAll')}
            </Checkbox>
            <span className="num" data-testid="easy-mix-preview-checked-count">
              {t('easyMixPreviewPane.selected', { count: ticked.length })}
            </span>
            <Button
              variant="soft"
              disabled={exporting || loading || !ticked.length}
              title={ticked.length ? undefined : t('easyMixBatch.toast.pickVariants')}
              data-testid="easy-mix-pane-export"
              onClick={() => variants.export(ticked)}
            >
              <Download className="i i-14" />
              {exporting
                ? t('mixPreview.variant.exporting')
                : t('easyMixPreviewPane.exportSelected', { count: ticked.length })}
            </Button>
          </>
        )}
      </header>
      {items.length > 0 && warnings.length > 0 && (
        <ul className="easy-mix-variants__notes">
          {warnings.map(({ key, values }) => (
            <li key={key}>
              <Info className="i i-14" />
              {t(key, values)}
            </li>
          ))}
        </ul>
      )}
      <div className="easy-mix-variants__body scroll">
        <VirtualGrid
          items={cells}
          keyOf={(cell) => (typeof cell === 'number' ? cell : cell.id)}
          renderItem={(cell) =>
            typeof cell === 'number' ? (
              <div className="easy-mix-variant skel" data-testid="easy-mix-preview-skeleton" />
            ) : (
              card(cell)
            )
          }
          minColumnWidth={ratio > 1 ? LEAST_WIDTH.landscape : LEAST_WIDTH.portrait}
          columnGap={CARD_GAP}
          rowGap={CARD_GAP}
          cardHeight={(width) => width / ratio}
        />
      </div>
      {open && (
        <VariantPreviewModal
          key={open.id}
          variant={open}
          poster={coverOf(open).url}
          ratio={ratio}
          {...{ pageKey, variants }}
          onClose={() => setOpenId(undefined)}
        />
      )}
    </section>
  )
}
