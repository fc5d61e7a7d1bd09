import type { MouseEvent } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { isRejected } from '../../../library/grid/file-cover'
import type { FolderUploadProgress } from '../../../library/grid/material-card'
import { CloudGrid } from '../../../library/panels/cloud-grid'
import { UploadPlaceholderCard } from '../../../library/uploads/upload-placeholder-card'
import type { UploadRow } from '../../../library/uploads/upload-rows'
import { isFileDragEvent } from '../../../task-center/file-drop'
import { classNames } from '../../../ui/kit/class-names'
import { ErrorState } from '../../../ui/kit/states'
import { useStore } from '../../../ui/store'
import type { CloudDrive } from '../document/cloud-drive'
import { DriveCard } from '../grid/drive-card'
import { DRIVE_GRID, type DriveSelection } from '../grid/drive-grid'
import { OutdatedNotice } from '../grid/outdated-notice'
import { Pager } from '../grid/pager'
import type { DriveMenus } from '../menus/use-drive-menu'
import type { MoveDragState } from '../moves/use-move-drag'
import { CloudUploadCard } from '../uploads/upload-card'
import type { DriveUploads } from '../uploads/use-drive-uploads'
import { listTotal } from './visible-items'

export interface FolderViewProps {
  drive: CloudDrive
  /** What the listing shows of the service's answer. */
  items: readonly CloudItem[]
  uploading: readonly UploadRow[]
  /** Of the uploads into folders. */
  progress: ReadonlyMap<number, FolderUploadProgress>
  uploads: DriveUploads
  selection: DriveSelection
  menus: DriveMenus
  drag: MoveDragState
  busy: boolean
  /** The folder that files of the system are held over; null without any. */
  dropFolderId: number | null
  onPreview: (item: CloudItem) => void
  onDelete: () => void
}

/** In the shape of what comes. */
const COMING = Array.from({ length: 8 }, (_, index) => ({
  key: `coming ${index}`,
  card: (
    <div className="home-work-card drive-grid__coming">
      <div className="home-work-card__thumb skel" />
    </div>
  ),
}))

/** Folders and files of one place, with the ways to bring in more. */
export function FolderView(props: FolderViewProps) {
  const { drive, items, uploading, uploads, selection, menus, busy, dropFolderId } = props
  const { t } = useI18n()
  const { query, total: fileCount, loading, error } = useStore(drive.listing, (state) => state)
  const keyword = useStore(drive, (state) => state.keyword.trim())
  const folderId = query.place?.folderId ?? 0
  const isEmpty = !items.length && !uploading.length && !loading
  const goToPage = (page: number) => drive.goToPage(page)
  return (
    <>
      {items.length > 0 && <OutdatedNotice error={error} onRetry={() => void drive.refresh()} />}
      <CloudGrid
        look={DRIVE_GRID}
        keepsFocus
        ownsPage
        testId="cloud-drive-grid"
        items={items}
        leading={[
          {
            key: 'upload',
            card: (
              <CloudUploadCard
                disabled={busy}
                globalMode={!query.place}
                dropActive={dropFolderId === folderId}
                onPickFiles={() => void uploads.upload({ pickMode: 'files' })}
                onPickFolders={() => void uploads.upload({ pickMode: 'folder' })}
              />
            ),
          },
          ...uploading.map((row) => ({ key: row.key, card: <UploadPlaceholderCard placeholder={row} showFileName /> })),
          ...(loading && !items.length ? COMING : []),
        ]}
        selection={selection}
        renderItem={(item) => <FolderCard {...props} item={item} />}
        ratio={1}
        active
        folderId={folderId}
        onBlankMenu={(event: MouseEvent) => menus.open(event, { of: 'grid' })}
        onDelete={props.onDelete}
        empty={null}
      >
        {isEmpty &&
          (error ? (
            <ErrorState message={error} onRetry={() => void drive.refresh()} />
          ) : (
            <p className="drive-grid__tip">
              {keyword ? t('mixCloud.search.nothingFound', { keyword }) : t('mixCloud.uploadCard.dragTip')}
            </p>
          ))}
      </CloudGrid>
      <Pager
        jump
        page={query.page}
        total={listTotal(items, fileCount)}
        summaryKey="recycleBin.rangeSummary"
        onPage={goToPage}
      />
    </>
  )
}

function FolderCard({ item, ...props }: FolderViewProps & { item: CloudItem }) {
  const { drive, selection, menus, drag, progress, dropFolderId, onPreview } = props
  const { query } = drive.listing.state
  const { selected } = selection
  const isFixed = (item.folderRole ?? 0) >= FOLDER_ROLE.contentRoot
  const canMove = (one: CloudItem) => (one.folderRole ?? 0) < FOLDER_ROLE.contentRoot && !isRejected(one)
  const openMenu = (event: MouseEvent<HTMLElement>) => {
    if (isFixed) return event.preventDefault()
    if (!selected.has(item.id)) selection.only(item.id)
    menus.open(event, { of: 'card', item })
  }
  const takesMoves = item.folder && !isFixed
  // The card lights up as well while its row in the tree is the target.
  const hint = drag.hint?.target === item.id && drag.hint.position === 'into' ? drag.hint : undefined
  return (
    <DriveCard
      item={item}
      tab={query.tab}
      className={classNames(drag.source?.has(item.id) && 'is-source', hint?.refused && 'is-refused')}
      selected={selected.has(item.id)}
      menuOpen={menus.openKey === `card ${item.id}`}
      onOpen={(event) => (event ? selection.onCardClick(item.id, event) : onPreview(item))}
      onEnter={item.folder ? () => void drive.openCard(item) : undefined}
      onItemContextMenu={openMenu}
      onOpenItemMenu={isFixed ? undefined : openMenu}
      draggable={query.place !== null && canMove(item)}
      onDragStart={(event) => drag.startCards(event, selection.draggedWith(item).filter(canMove))}
      onDragEnd={drag.end}
      onDragOver={takesMoves ? (event) => !isFileDragEvent(event) && drag.overCard(event, item) : undefined}
      onDragLeave={takesMoves ? drag.leave : undefined}
      onDrop={takesMoves ? (event) => !isFileDragEvent(event) && drag.dropOnCard(event, item) : undefined}
      dropHover={dropFolderId === item.id || (hint !== undefined && !hint.refused)}
      folderUploadProgress={progress.get(item.id)}
      onPreview={() => onPreview(item)}
    />
  )
}
