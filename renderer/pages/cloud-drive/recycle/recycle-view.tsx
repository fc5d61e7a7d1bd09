import { type MouseEvent, useMemo } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { CloudGrid } from '../../../library/panels/cloud-grid'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useStore } from '../../../ui/store'
import type { CloudDrive } from '../document/cloud-drive'
import { DriveCard } from '../grid/drive-card'
import { DRIVE_GRID, type DriveSelection } from '../grid/drive-grid'
import { OutdatedNotice } from '../grid/outdated-notice'
import { Pager } from '../grid/pager'
import type { DriveMenus } from '../menus/use-drive-menu'
import { SegmentedToolbar, type ToolbarItem } from './segmented-toolbar'

interface RecycleViewProps {
  drive: CloudDrive
  selection: DriveSelection
  menus: DriveMenus
  tools: readonly ToolbarItem[]
  onPreview: (item: CloudItem) => void
}

/** What was deleted, newest first. */
export function RecycleView({ drive, selection, menus, tools, onPreview }: RecycleViewProps) {
  const { t } = useI18n()
  const { query, items, total, loading, error } = useStore(drive.bin, (state) => state)
  const { selected } = selection
  const retry = () => void drive.refresh()
  const card = (item: CloudItem) => {
    const openMenu = (event: MouseEvent<HTMLElement>) => {
      if (!selected.has(item.id)) selection.only(item.id)
      menus.open(event, { of: 'binned', item })
    }
    return (
      <DriveCard
        item={item}
        tab={query.filter}
        selected={selected.has(item.id)}
        menuOpen={menus.openKey === `binned ${item.id}`}
        onOpen={(event) => (event ? selection.onCardClick(item.id, event) : onPreview(item))}
        onEnter={item.folder ? () => drive.openBinned(item) : undefined}
        onItemContextMenu={openMenu}
        onOpenItemMenu={openMenu}
        onPreview={() => onPreview(item)}
      />
    )
  }
  const leading = useMemo(() => [], [])
  return (
    <>
      <SegmentedToolbar items={tools}>
        {query.folders.length > 0 && (
          <button type="button" className="link" onClick={() => drive.leaveBinned()}>
            ← {t('mixCloud.title.recycle')}
          </button>
        )}
      </SegmentedToolbar>
      {items.length > 0 && <OutdatedNotice error={error} onRetry={retry} />}
      <CloudGrid
        look={DRIVE_GRID}
        keepsFocus
        ownsPage
        testId="cloud-drive-recycle-grid"
        items={items}
        leading={leading}
        selection={selection}
        renderItem={card}
        ratio={1}
        active
        folderId={query.folders.at(-1) ?? 0}
        onBlankMenu={(event: MouseEvent) => menus.open(event, { of: 'bin' })}
        empty={
          !loading &&
          (error ? (
            <ErrorState message={error} onRetry={retry} />
          ) : (
            <EmptyState title={t(query.folders.length > 0 ? 'mixCloud.empty.folder' : 'recycleBin.empty')} />
          ))
        }
      />
      <Pager
        page={query.page}
        total={total}
        summaryKey="recycleBin.rangeSummary"
        onPage={(page) => void drive.loadBin({ page })}
      />
    </>
  )
}
