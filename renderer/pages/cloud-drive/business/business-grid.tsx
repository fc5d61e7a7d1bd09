import { type MouseEvent, useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import { isImageFile, isMultiClick, isVideoFile } from '../../../library/material/cloud-item'
import { CloudGrid } from '../../../library/panels/cloud-grid'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useStore } from '../../../ui/store'
import { AI_GEN_LABELS, type BusinessItem } from '../document/business-outputs'
import type { CloudDrive } from '../document/cloud-drive'
import { PAGE_SIZE } from '../document/remote-list'
import { DriveCard } from '../grid/drive-card'
import { DRIVE_GRID, type DriveSelection } from '../grid/drive-grid'
import { OutdatedNotice } from '../grid/outdated-notice'
import { Pager } from '../grid/pager'
import type { DriveMenus } from '../menus/use-drive-menu'

interface BusinessGridProps {
  drive: CloudDrive
  items: readonly BusinessItem[]
  selection: DriveSelection
  menus: DriveMenus
  onPreview: (item: BusinessItem) => void
}

/** Outputs of tasks, to be looked at; deleting means their whole task. */
export function BusinessGrid({ drive, items, selection, menus, onPreview }: BusinessGridProps) {
  const { t } = useI18n()
  const { query, total, items: outputs, loading, error } = useStore(drive.outputs, (state) => state)
  const keyword = useStore(drive, (state) => state.keyword.trim())
  const { selected } = selection
  const leading = useMemo(() => [], [])
  const retry = () => void drive.refresh()

  const card = (item: BusinessItem) => {
    const { genType, projectName } = item.businessMeta
    const openMenu = (event: MouseEvent<HTMLElement>) => {
      if (!selected.has(item.id)) selection.only(item.id)
      menus.open(event, { of: 'output', item })
    }
    const open = (event?: MouseEvent<HTMLElement>) => {
      const looksCloser = !event || isMultiClick(event.detail)
      if (!looksCloser) selection.onCardClick(item.id, event)
      else if (isVideoFile(item) || isImageFile(item)) onPreview(item)
    }
    return (
      <DriveCard
        item={item}
        tab="all"
        durationBadgeText={genType && t(AI_GEN_LABELS[genType])}
        selected={selected.has(item.id)}
        menuOpen={menus.openKey === `output ${item.id}`}
        onOpen={open}
        onItemContextMenu={openMenu}
        onOpenItemMenu={openMenu}
        metaExtra={
          query.recycled &&
          projectName && (
            <p className="drive-grid__project cut" title={projectName}>
              {t('mixCloud.business.project', { name: projectName })}
            </p>
          )
        }
        onPreview={() => onPreview(item)}
      />
    )
  }
  return (
    <>
      {items.length > 0 && <OutdatedNotice error={error} onRetry={retry} />}
      <CloudGrid
        look={DRIVE_GRID}
        keepsFocus
        ownsPage
        testId="cloud-drive-business-grid"
        items={items}
        leading={leading}
        selection={selection}
        renderItem={(item) => card(item as BusinessItem)}
        ratio={1}
        active
        folderId={query.projectId}
        onBlankMenu={selection.clear}
        empty={
          !loading &&
          (error ? (
            <ErrorState message={error} onRetry={retry} />
          ) : (
            <EmptyState
              title={outputs.length ? t('mixCloud.search.nothingFound', { keyword }) : t('mixCloud.business.empty')}
            />
          ))
        }
      >
        {loading && <p className="drive-grid__tip">{t('mixCloud.business.loading')}</p>}
      </CloudGrid>
      <Pager
        page={query.page}
        // Tasks are counted, and those that have made nothing yet are not listed.
        total={outputs.length || total > PAGE_SIZE ? total : 0}
        summaryKey="mixCloud.business.rangeSummary"
        disabled={loading}
        onPage={(page) => void drive.outputs.load({ page })}
      />
    </>
  )
}
