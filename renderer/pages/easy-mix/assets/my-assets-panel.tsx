/*
 * Shows the videos and folders of one drive folder in a grid, from which they are dragged onto
 * shots, and lets the user upload, sort, create, rename, delete and preview. The catalog hook
 * opens a catalog on the folder path, and the path's `folderId` drives the listing, the uploads
 * and the item actions. Listed items pass through `useAssetOrder` before they reach the selection
 * and the grid, so both work on the same order. Changes come back through `refresh`, and the owner
 * reaches the current folder through the handle in `ref`.
 */
import { type DragEvent, type RefObject, useEffect, useImperativeHandle, useMemo, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { MaterialCatalogPicker } from '../../../library/catalog/material-catalog-picker'
import { AssetBlankContextMenu, AssetItemContextMenu } from '../../../library/grid/context-menus'
import { ImportGuideCard } from '../../../library/grid/import-guide-card'
import { MaterialsLocationBar } from '../../../library/grid/location-bar'
import { MaterialCard } from '../../../library/grid/material-card'
import { itemCoverUrl, VIDEO_UPLOAD_TYPE } from '../../../library/material/cloud-item'
import { setMultiDragImage } from '../../../library/material/drag-image'
import { useFolderListing } from '../../../library/material/use-folder-listing'
import { CloudGrid, type CloudGridLook, useCloudGridSelection } from '../../../library/panels/cloud-grid'
import { useFolderRefresh } from '../../../library/panels/materials/use-folder-refresh'
import { useFoldersWithVideos } from '../../../library/panels/materials/use-folders-with-videos'
import { useItemActions } from '../../../library/panels/materials/use-item-actions'
import { useItemMenus } from '../../../library/panels/materials/use-item-menus'
import { useMaterialCatalog } from '../../../library/panels/materials/use-material-catalog'
import { useFolderPath } from '../../../library/panels/use-folder-path'
import { useFolderUploads } from '../../../library/panels/use-folder-uploads'
import { UploadPlaceholderCard } from '../../../library/uploads/upload-placeholder-card'
import { folderUploads, uploadRowsForFolder } from '../../../library/uploads/upload-rows'
import { useUnlistedUploads } from '../../../library/uploads/use-unlisted-uploads'
import { CoverPlayButton } from '../../../playback/video-cover/cover-play-button'
import { InspirePreviewModal } from '../../../playback/video-cover/preview-modal'
import { useTaskCenter } from '../../../task-center/task-center-provider'
import { ErrorState } from '../../../ui/kit/states'
import { buildEasyMixMaterialPayload, writeEasyMixMaterialDragData } from '../document/material-payloads'
import { AssetsHead } from './assets-head'
import './my-assets-panel.css'
import { useAssetOrder } from './use-asset-order'

const GRID: CloudGridLook = {
  className: 'easy-mix-assets__grid',
  minColumnWidth: 100,
  columnGap: 12,
  rowGap: 12,
  textHeight: 23,
}
/**
 * One shared set, so the default for `usedMaterialIds` is the same object on each render.
 */
const NOTHING_USED: ReadonlySet<string> = new Set()

/**
 * What the owner and the cloud import may ask of the panel. `isReady` should be asked first, since
 * `getFolderId` gives 0 or less while no folder is open.
 */
export interface MyAssetsPanelHandle {
  getFolderId: () => number
  getCatalogId: () => number
  isReady: () => boolean
  refresh: () => void
}

interface MyAssetsPanelProps {
  ref?: RefObject<MyAssetsPanelHandle | null>
  disabled?: boolean
  /** Absent until the task has loaded; 0 when it has none. */
  initialCatalogId?: number
  usedMaterialIds?: ReadonlySet<string>
  onReadyChange?: (ready: boolean) => void
}

/** The videos of the user's drive, to be dragged onto shots. */
export function MyAssetsPanel({ disabled = false, usedMaterialIds = NOTHING_USED, ...props }: MyAssetsPanelProps) {
  const { t } = useI18n()
  const { tasks } = useTaskCenter()
  const path = useFolderPath()
  const { crumbs, folderId } = path
  // The catalog decides where browsing starts: what it opens goes to `path.openCatalog`, and the
  // listing below follows from the path.
  const catalog = useMaterialCatalog({
    memoryKey: '',
    taskCatalogId: props.initialCatalogId,
    started: true,
    onOpen: path.openCatalog,
  })
  // Null stands for no request, which is passed until the path has a folder with an id above 0.
  const { items, error, reload, refresh, ...listing } = useFolderListing(
    folderId > 0 ? { uploadType: VIDEO_UPLOAD_TYPE, folderId, mediaType: 'video' } : null,
  )
  // A user without any catalog has nothing to wait for, so the grid shows the import guide instead
  // of the loading text.
  const loading = listing.loading && !catalog.hasNone
  useFolderRefresh(folderId, items, refresh)
  const order = useAssetOrder(items)
  const { shown } = order
  // Upload progress by folder id, which the folder cards look up; worked out again only when the
  // tasks change.
  const uploads = useMemo(() => folderUploads(tasks, VIDEO_UPLOAD_TYPE), [tasks])
  const unlisted = useUnlistedUploads({ items, askedAt: listing.askedAt })
  const uploading = uploadRowsForFolder(tasks, folderId, VIDEO_UPLOAD_TYPE, { unlisted })
  // Takes the sorted items, as the grid shows them, and the number of upload placeholders, because
  // those cards stand before the items.
  const selection = useCloudGridSelection(shown, uploading.length)
  const { selected, clear } = selection
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was selected belongs to the folder that was left
  useEffect(clear, [folderId])

  // Files picked or dropped go into the open folder, and the listing is refreshed once they are
  // uploaded.
  const { pickFiles, pickFolders, fileDrop } = useFolderUploads({
    folderId,
    files: { uploadType: VIDEO_UPLOAD_TYPE, videoOnly: true },
    disabled,
    nothingKey: 'mixCloud.toast.noVideoToUpload',
    onUploaded: refresh,
  })
  const actions = useItemActions({
    items,
    folderId,
    crumbs,
    clearSelection: clear,
    appearance: 'light',
    onChanged: refresh,
    onFolderDeleted: () => path.goTo(0),
  })
  const menus = useItemMenus(selection, actions)
  // The item whose preview is open; undefined keeps the modal closed.
  const [played, setPlayed] = useState<CloudItem>()

  // Needs both an open folder and a finished listing. It enables the refresh button, is reported
  // through `onReadyChange` and is what the handle answers.
  const isReady = folderId > 0 && !loading
  // Taken out of `props` so that the effects can depend on these two alone; the `props` object is
  // a new one on each render.
  const { ref, onReadyChange } = props
  useEffect(() => onReadyChange?.(isReady), [isReady, onReadyChange])
  // The functions close over the values of one render, so the handle is built again when one of
  // them changes. Were `folderId` missing from the list, an import could read the folder that was
  // left.
  useImperativeHandle(
    ref,
    () => ({
      getFolderId: () => folderId,
      getCatalogId: () => catalog.catalogId,
      isReady: () => isReady,
      refresh,
    }),
    [folderId, catalog.catalogId, isReady, refresh],
  )

  // Maps a folder's id to the ids of its videos. Dragging a folder and counting its used videos
  // both rely on it.
  const videosOf = useFoldersWithVideos(items, uploads)
  // Dragging a card takes along what `draggedWith` returns for it, and items that give no payload
  // drop out.
  const drag = (event: DragEvent, item: CloudItem) => {
    const payloads = selection.draggedWith(item).flatMap((one) => buildEasyMixMaterialPayload(one, videosOf) ?? [])
    // Cancelling `dragstart` keeps the browser from beginning a drag that would carry nothing.
    if (!payloads.length) return event.preventDefault()
    writeEasyMixMaterialDragData(event.dataTransfer, payloads)
    // The drag image takes its cover from the card under the pointer, whatever else is dragged
    // with it; a folder gives none.
    const cover = item.folder ? undefined : itemCoverUrl(item)
    setMultiDragImage(event.dataTransfer, { count: payloads.length, cover, unitLabel: t('mixMaterials.unit.video') })
  }
  // The set holds strings while drive ids are numbers, so 42 is looked up as '42'. Without the
  // conversion nothing would ever match.
  const isUsed = (id: number) => usedMaterialIds.has(String(id))

  // `draggable` asks the same builder as `drag`, so a card without a payload cannot be picked up.
  // A video in use is marked as `added`, while a folder counts its used videos: with 7, 8 and 9
  // inside and '7' and '9' in use, it shows 2.
  const card = (item: CloudItem) => (
    <MaterialCard
      item={item}
      folderStack="deck"
      selected={selected.has(item.id)}
      menuOpen={menus.itemMenu?.item.id === item.id}
      onOpen={(event) => selection.onCardClick(item.id, event)}
      onEnter={item.folder ? () => path.enter(item) : undefined}
      onItemContextMenu={(event) => menus.openItemMenu(event, item)}
      draggable={!disabled && buildEasyMixMaterialPayload(item, videosOf) !== undefined}
      onDragStart={(event) => drag(event, item)}
      added={!item.folder && isUsed(item.id)}
      inUseCount={videosOf.get(item.id)?.filter(isUsed).length}
      folderUploadProgress={uploads.get(item.id)}
      dropHover={item.folder && fileDrop.dropFolderId === item.id}
      thumbOverlay={
        !item.folder &&
        item.url && (
          <span className="easy-mix-assets__play corner corner--bl">
            <CoverPlayButton playTestId={`easy-mix-my-assets-play-${item.id}`} onPlay={() => setPlayed(item)} />
          </span>
        )
      }
    />
  )
  // While `disabled`, uploading, refreshing, dragging, deleting from the grid and the menu of the
  // blank area are blocked, but sorting and changing folders still work. An error takes the place
  // of the whole grid, with `reload` as the retry. With more than one item selected the menu
  // offers only deletion, since a rename applies to a single item.
  return (
    <aside className="card easy-mix-assets" data-testid="easy-mix-my-assets">
      <AssetsHead
        order={order}
        disabled={disabled}
        canRefresh={!disabled && isReady}
        onRefresh={refresh}
        onPickFiles={pickFiles}
        onPickFolders={pickFolders}
      />
      <MaterialCatalogPicker
        className="easy-mix-assets__catalog"
        compactLayout="inline"
        value={catalog.catalogId}
        onChange={(id) => void catalog.choose(id)}
        onCatalogsChange={catalog.onCatalogsChange}
      />
      <MaterialsLocationBar
        className="easy-mix-assets__path"
        crumbs={crumbs}
        rootLabel={crumbs[0]?.name ?? t('mixCloud.defaultCatalog')}
        breadcrumbTestId="easy-mix-my-assets-breadcrumb"
        rootTitleTestId="easy-mix-my-assets-root-title"
        onGoToCrumb={path.goTo}
      />
      {error ? (
        <ErrorState className="easy-mix-assets__message" message={error} onRetry={reload} />
      ) : (
        <CloudGrid
          testId="easy-mix-my-assets-grid"
          look={GRID}
          items={shown}
          leading={uploading.map((row) => ({
            key: row.key,
            card: <UploadPlaceholderCard placeholder={row} showFileName />,
          }))}
          selection={selection}
          renderItem={card}
          ratio={3 / 4}
          active={!disabled}
          keepsFocus
          folderId={folderId}
          fileDrop={fileDrop}
          onDelete={() => !disabled && actions.openDelete([...selected])}
          onBlankMenu={(event) => !disabled && menus.openBlankMenu(event, folderId)}
          empty={
            loading ? (
              <p className="easy-mix-assets__message">{t('common.loading')}</p>
            ) : (
              <ImportGuideCard
                hintPrefix={t('mixMaterials.upload.hintPrefix')}
                onPickFiles={pickFiles}
                onPickFolders={pickFolders}
              />
            )
          }
        />
      )}
      <AssetBlankContextMenu
        menu={menus.blankMenu}
        onClose={menus.close}
        onAction={() => actions.openCreate(folderId)}
      />
      <AssetItemContextMenu
        menu={menus.itemMenu}
        actions={selected.size > 1 ? ['delete'] : ['rename', 'delete']}
        onClose={menus.close}
        onAction={menus.run}
      />
      {actions.dialog}
      <InspirePreviewModal
        open={played !== undefined}
        src={played?.url ?? ''}
        title={t('mixCloud.preview.title')}
        testId="easy-mix-my-assets-media-modal"
        onClose={() => setPlayed(undefined)}
      />
    </aside>
  )
}
