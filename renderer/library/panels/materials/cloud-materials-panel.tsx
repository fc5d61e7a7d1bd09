import { type DragEvent, useEffect, useMemo, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { useIsActivePage } from '../../../shell/active-page'
import { useTaskCenter } from '../../../task-center/task-center-provider'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { MaterialCatalogPicker } from '../../catalog/material-catalog-picker'
import { AssetBlankContextMenu, AssetItemContextMenu } from '../../grid/context-menus'
import { ImportGuideCard } from '../../grid/import-guide-card'
import { MaterialsLocationBar } from '../../grid/location-bar'
import { MaterialCard } from '../../grid/material-card'
import { MaterialsToolbar } from '../../grid/toolbar'
import { isVideoFile, VIDEO_UPLOAD_TYPE } from '../../material/cloud-item'
import { publishMaterialFolderPath } from '../../material/folder-path'
import { useFolderListing } from '../../material/use-folder-listing'
import { UploadPlaceholderCard } from '../../uploads/upload-placeholder-card'
import { countOtherFolderUploads, folderUploads, uploadRowsForFolder } from '../../uploads/upload-rows'
import { useUnlistedUploads } from '../../uploads/use-unlisted-uploads'
import { CloudGrid, useCloudGridSelection } from '../cloud-grid'
import { type PanelBox, PanelFrame } from '../panel-frame'
import { useFolderPath } from '../use-folder-path'
import { useFolderUploads } from '../use-folder-uploads'
import { useItemOrder } from '../use-item-order'
import { startMaterialDrag, toCloudMaterialPayload } from './drag-materials'
import {
  AVAILABLE_MATERIAL_CATEGORIES,
  MATERIAL_CATEGORY_LABELS,
  type MaterialCategory,
  MaterialCategoryNav,
} from './material-category-nav'
import { useFolderRefresh } from './use-folder-refresh'
import { useFoldersWithVideos } from './use-folders-with-videos'
import { useItemActions } from './use-item-actions'
import { useItemMenus } from './use-item-menus'
import { useMaterialCatalog } from './use-material-catalog'

/** A material that the preview can show. */
export interface LibraryVideo {
  id: string
  name: string
  file: string
  cover: string
}

export interface CloudMaterialsPanelProps extends PanelBox {
  title?: string
  /** The material that the preview shows. */
  activeVideoId?: string
  /** Told the one selected video, or nothing. */
  onSelectVideo?: (video: LibraryVideo | null) => void
  /** Ids of the files that the timeline uses. */
  addedMaterialIds: ReadonlySet<string>
  catalogMemoryKey: string
  /** 0 for none; undefined while the task is still loading. */
  initialCatalogId?: number
  panelActive?: boolean
  pageKey: string
}

/** The materials tab of the editor: the cloud's videos, to be dragged onto the timeline. */
export function CloudMaterialsPanel({ panelActive = true, ...props }: CloudMaterialsPanelProps) {
  const { t } = useI18n()
  const [category, setCategory] = useState<MaterialCategory>('mine')
  const available = AVAILABLE_MATERIAL_CATEGORIES.has(category)
  return (
    <PanelFrame
      box={props}
      label={props.title}
      data-testid="mix-library-panel"
      data-kind="materials"
      data-category={category}
      nav={<MaterialCategoryNav category={category} panelActive={panelActive} onChange={setCategory} />}
    >
      <CloudFolder {...props} panelActive={panelActive && available} hidden={!available} />
      {!available && (
        <div className="library-panel__message" data-testid="mix-materials-category-placeholder">
          <EmptyState title={t('mixMaterials.empty.comingSoon', { label: t(MATERIAL_CATEGORY_LABELS[category]) })} />
        </div>
      )}
    </PanelFrame>
  )
}

interface CloudFolderProps extends CloudMaterialsPanelProps {
  panelActive: boolean
  /** Another category is shown; the folder stays open behind it. */
  hidden: boolean
}

function CloudFolder(props: CloudFolderProps) {
  const { panelActive, pageKey, hidden, addedMaterialIds, onSelectVideo, catalogMemoryKey, initialCatalogId } = props
  const { t } = useI18n()
  const { tasks } = useTaskCenter()
  const started = useStarted(panelActive)
  const path = useFolderPath()
  const { crumbs, folderId } = path
  const catalog = useMaterialCatalog({
    memoryKey: catalogMemoryKey,
    taskCatalogId: initialCatalogId,
    started,
    onOpen: path.openCatalog,
  })
  useEffect(() => {
    if (crumbs.length) publishMaterialFolderPath(crumbs)
  }, [crumbs])

  const { items, error, reload, refresh, ...listing } = useFolderListing(
    folderId > 0 ? { uploadType: VIDEO_UPLOAD_TYPE, folderId, mediaType: 'video' } : null,
  )
  const loading = listing.loading && !catalog.hasNone
  useFolderRefresh(folderId, items, refresh, useIsActivePage(pageKey))
  const [searchKeyword, onSearchChange] = useState('')
  const order = useItemOrder(items, isVideoFile, { searchKeyword, onSearchChange })
  const { shown } = order
  const uploads = useMemo(() => folderUploads(tasks, VIDEO_UPLOAD_TYPE), [tasks])
  const unlisted = useUnlistedUploads({ items, askedAt: listing.askedAt })
  const uploading = uploadRowsForFolder(tasks, folderId, VIDEO_UPLOAD_TYPE, { unlisted })
  const elsewhere = countOtherFolderUploads(tasks, folderId, VIDEO_UPLOAD_TYPE)
  const selection = useCloudGridSelection(shown, uploading.length)
  const { selected, clear } = selection
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was selected belongs to the folder that was left
  useEffect(clear, [folderId])

  const { pickFiles, pickFolders, fileDrop } = useFolderUploads({
    folderId,
    files: { uploadType: VIDEO_UPLOAD_TYPE, videoOnly: true },
    disabled: !panelActive,
    nothingKey: 'mixCloud.toast.noVideoToUpload',
    onUploaded: refresh,
  })
  const actions = useItemActions({
    items,
    folderId,
    crumbs,
    onChanged: refresh,
    clearSelection: clear,
    onFolderDeleted: () => path.goTo(0),
  })
  const menus = useItemMenus(selection, actions)

  const selectedVideo = selected.size === 1 ? items.find(({ id }) => selected.has(id)) : undefined
  // biome-ignore lint/correctness/useExhaustiveDependencies: told when another video is the one
  useEffect(() => {
    const { id, name, url = '', coverUrl, spriteUrl } = selectedVideo ?? {}
    const isVideo = selectedVideo !== undefined && isVideoFile(selectedVideo)
    onSelectVideo?.(
      isVideo ? { id: String(id), name: name ?? '', file: url, cover: coverUrl || spriteUrl || '' } : null,
    )
  }, [selectedVideo?.id, selectedVideo?.url])

  const foldersWithVideos = useFoldersWithVideos(items, uploads)
  const isDraggable = (item: CloudItem) => (item.folder ? foldersWithVideos.has(item.id) : Boolean(item.url))
  /** A folder that was found by its name shows everything in it. */
  const enter = (folder: CloudItem) => {
    path.enter(folder)
    onSearchChange('')
  }
  const drag = (event: DragEvent, item: CloudItem) => {
    const dragged = selection.draggedWith(item).filter(isDraggable)
    const payloads = dragged.flatMap((one) => toCloudMaterialPayload(one) ?? [])
    startMaterialDrag(event, payloads, item, t('mixMaterials.unit.video'))
  }

  const atRoot = crumbs.length <= 1
  const nothing = !items.length && !uploading.length && !order.isSearching && !loading && !error
  const card = (item: CloudItem) => (
    <MaterialCard
      item={item}
      layout="dravio"
      selected={selected.has(item.id)}
      highlight={String(item.id) === props.activeVideoId}
      menuOpen={menus.itemMenu?.item.id === item.id}
      onOpen={(event) => selection.onCardClick(item.id, event)}
      onEnter={item.folder ? () => enter(item) : undefined}
      onItemContextMenu={(event) => menus.openItemMenu(event, item)}
      draggable={isDraggable(item)}
      onDragStart={(event) => drag(event, item)}
      added={!item.folder && addedMaterialIds.has(String(item.id))}
      addedLabel={t('easyMixAssets.added')}
      folderUploadProgress={uploads.get(item.id)}
      dropHover={item.folder && fileDrop.dropFolderId === item.id}
    />
  )
  if (hidden) return null
  return (
    <>
      <div className="library-panel__bar">
        <MaterialCatalogPicker
          compactLayout="inline"
          appearance="dark"
          addLabel={t('mixMaterials.action.newCatalog')}
          value={catalog.catalogId}
          onChange={(id) => void catalog.choose(id)}
          onCatalogsChange={catalog.onCatalogsChange}
        />
      </div>
      <div className="library-panel__bar">
        <MaterialsToolbar {...order.search} {...order.sorting} onPickFiles={pickFiles} onPickFolders={pickFolders} />
      </div>
      {!(atRoot && nothing) && (
        <MaterialsLocationBar
          crumbs={crumbs}
          rootLabel={crumbs[0]?.name ?? t('mixCloud.defaultCatalog')}
          breadcrumbTestId="mix-materials-breadcrumb"
          rootTitleTestId="mix-materials-root-title"
          onGoToCrumb={path.goTo}
        />
      )}
      {elsewhere > 0 && (
        <p className="library-panel__note" data-testid="mix-materials-background-uploads">
          {t('mixMaterials.upload.inOtherFolders', { count: elsewhere })}
        </p>
      )}
      {error ? (
        <ErrorState className="library-panel__message" message={error} onRetry={reload} />
      ) : (
        <CloudGrid
          testId="mix-materials-grid"
          items={shown}
          leading={uploading.map((row) => ({ key: row.key, card: <UploadPlaceholderCard placeholder={row} /> }))}
          selection={selection}
          renderItem={card}
          ratio={3 / 4}
          active={panelActive}
          folderId={folderId}
          fileDrop={fileDrop}
          onDelete={() => actions.openDelete([...selected])}
          onBlankMenu={(event) => menus.openBlankMenu(event, folderId)}
          empty={
            loading ? (
              <p className="library-panel__message">{t('common.loading')}</p>
            ) : order.isSearching ? (
              <EmptyState title={t('mixCloud.search.nothingFound', { keyword: searchKeyword.trim() })} />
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
        theme="dark"
        menu={menus.blankMenu}
        {...order.sorting}
        onClose={menus.close}
        onAction={() => actions.openCreate(folderId)}
      />
      <AssetItemContextMenu theme="dark" menu={menus.itemMenu} onClose={menus.close} onAction={menus.run} />
      {actions.dialog}
    </>
  )
}

/** True from the first time on that the panel was on screen: it asks nothing of the drive before. */
function useStarted(active: boolean): boolean {
  const [started, setStarted] = useState(active)
  if (active && !started) setStarted(true)
  return started
}
