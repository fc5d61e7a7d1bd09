import { type DragEvent, useEffect, useState } from 'react'
import type { MaterialPayload } from '../../../../common/material'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { useTaskCenter } from '../../../task-center/task-center-provider'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useToast } from '../../../ui/toast/toast'
import { MaterialCatalogPicker } from '../../catalog/material-catalog-picker'
import { AssetBlankContextMenu, type AssetBlankMenu } from '../../grid/context-menus'
import { ImportGuideCard } from '../../grid/import-guide-card'
import { MaterialsLocationBar } from '../../grid/location-bar'
import { MaterialCard } from '../../grid/material-card'
import { MaterialsToolbar } from '../../grid/toolbar'
import { durationFromIndexJson, isAudioFile, isMultiClick } from '../../material/cloud-item'
import { formatClock } from '../../material/format'
import type { MusicPreview } from '../../music/use-music-preview'
import { UploadPlaceholderCard } from '../../uploads/upload-placeholder-card'
import { uploadRowsForFolder } from '../../uploads/upload-rows'
import { useUnlistedUploads } from '../../uploads/use-unlisted-uploads'
import { CloudGrid, type LeadingCard, useCloudGridSelection } from '../cloud-grid'
import { startMaterialDrag } from '../materials/drag-materials'
import { useFolderUploads } from '../use-folder-uploads'
import { useItemOrder } from '../use-item-order'
import { AddButton } from './add-button'
import { AUDIO_UPLOAD_TYPE, cloudAudioPayload, cloudAudioPreview } from './audio-items'
import { CreateFolderDialog } from './create-folder-dialog'
import { ExtractLinksDialog } from './extract-links-dialog'
import { ExtractMenu } from './extract-menu'
import { AudioExtractPendingCard } from './extract-pending-card'
import { useAudioExtraction } from './use-audio-extraction'
import { useMyAudio } from './use-my-audio'

export interface MyAudioProps {
  /** The panel is on screen and shows this view. */
  shown: boolean
  panelActive: boolean
  /** The page around the panel is the one that the user sees. */
  pageActive: boolean
  initialCatalogId: number | undefined
  addedMaterialIds: ReadonlySet<string>
  search: { searchKeyword: string; onSearchChange: (keyword: string) => void }
  preview: MusicPreview
  onAdd: (payload: MaterialPayload | undefined) => void
}

/** The user's own sounds in the cloud. */
export function MyAudio(props: MyAudioProps) {
  const { shown: isShown, panelActive, pageActive, initialCatalogId, addedMaterialIds, preview, onAdd } = props
  const { t } = useI18n()
  const { toast } = useToast()
  const { tasks } = useTaskCenter()
  const audio = useMyAudio(panelActive, pageActive, initialCatalogId)
  const { items, loading, error, folderId, crumbs, refresh } = audio
  const order = useItemOrder(items, isAudioFile, props.search)
  const keyword = props.search.searchKeyword.trim()
  const unlisted = useUnlistedUploads(audio)
  const uploads = uploadRowsForFolder(tasks, folderId, AUDIO_UPLOAD_TYPE, { unlisted })
  const extraction = useAudioExtraction({ folderId, onExtracted: refresh })
  const { running, links } = extraction
  const pending: LeadingCard[] =
    running || uploads.length > 1
      ? [{ key: 'extract', card: <AudioExtractPendingCard running={running} links={links} uploads={uploads} /> }]
      : uploads.map((row) => ({ key: row.key, card: <UploadPlaceholderCard placeholder={row} /> }))
  const selection = useCloudGridSelection(order.shown, pending.length)
  const { selected, clear } = selection
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was selected belongs to the folder that was left
  useEffect(clear, [folderId])

  const { pickFiles, pickFolders, fileDrop } = useFolderUploads({
    folderId,
    files: { uploadType: AUDIO_UPLOAD_TYPE, audioOnly: true },
    disabled: !isShown,
    nothingKey: 'mixAudio.noAudioToUpload',
    onUploaded: refresh,
  })
  const [menu, setMenu] = useState<AssetBlankMenu | null>(null)
  const [dialog, setDialog] = useState<'links' | 'folder' | null>(null)
  const [linkText, setLinkText] = useState('')
  useEffect(() => {
    if (!pageActive) setDialog(null)
  }, [pageActive])

  /** A folder that was found by its name shows everything in it. */
  const enter = (folder: CloudItem) => {
    audio.enter(folder)
    props.search.onSearchChange('')
  }
  const drag = (event: DragEvent, item: CloudItem) => {
    const payloads = selection.draggedWith(item).flatMap((one) => cloudAudioPayload(one) ?? [])
    startMaterialDrag(event, payloads, item, t('mixAudio.unitAudio'))
  }

  const card = (item: CloudItem) => {
    const seconds = durationFromIndexJson(item)
    const isAudio = !item.folder
    return (
      <MaterialCard
        item={item}
        layout="dravio"
        audioIconCover
        folderCountKind="audio"
        selected={selected.has(item.id)}
        onOpen={(event) => {
          selection.onCardClick(item.id, event)
          if (isAudio && !isMultiClick(event?.detail)) void preview.toggleMusicPreview(cloudAudioPreview(item))
        }}
        onEnter={item.folder ? () => enter(item) : undefined}
        draggable={isAudio && Boolean(item.url)}
        onDragStart={(event) => drag(event, item)}
        added={isAudio && addedMaterialIds.has(String(item.id))}
        addedLabel={t('easyMixAssets.added')}
        dropHover={item.folder && fileDrop.dropFolderId === item.id}
        metaExtra={
          isAudio && (
            <small className="home-work-card__meta num cut">
              {[item.extension?.toUpperCase() || t('mixAudio.metaMusic'), seconds > 0 && formatClock(seconds)]
                .filter(Boolean)
                .join(' ')}
            </small>
          )
        }
        thumbOverlay={
          isAudio &&
          item.url && <AddButton id={item.id} name={item.name} onAdd={() => onAdd(cloudAudioPayload(item))} />
        }
      />
    )
  }
  const isFirstTime = crumbs.length <= 1 && !items.length && !pending.length && !order.isSearching && !loading && !error
  if (!isShown) return null
  return (
    <>
      <div className="library-panel__bar">
        <MaterialCatalogPicker
          compactLayout="inline"
          appearance="dark"
          folderUploadType={AUDIO_UPLOAD_TYPE}
          addLabel={t('mixMaterials.action.newCatalog')}
          value={audio.catalogId}
          onChange={(id) => void audio.chooseCatalog(id)}
          onCatalogsChange={audio.onCatalogsChange}
        />
      </div>
      <div className="library-panel__bar">
        <MaterialsToolbar
          {...order.search}
          {...order.sorting}
          onPickFiles={pickFiles}
          onPickFolders={pickFolders}
          extraActions={
            <ExtractMenu
              running={running}
              onFiles={extraction.extractFiles}
              onFolder={extraction.extractFolder}
              onLinks={() => setDialog('links')}
            />
          }
        />
      </div>
      {!isFirstTime && (
        <MaterialsLocationBar
          crumbs={crumbs}
          rootLabel={t('mixCloud.defaultCatalog')}
          breadcrumbTestId="mix-audio-breadcrumb"
          rootTitleTestId="mix-audio-root-title"
          onGoToCrumb={audio.goTo}
        />
      )}
      {error && !items.length ? (
        <ErrorState className="library-panel__message" message={error} onRetry={audio.reload} />
      ) : (
        <CloudGrid
          testId="mix-audio-mine-grid"
          items={order.shown}
          leading={pending}
          selection={selection}
          renderItem={card}
          ratio={1}
          active={isShown}
          folderId={folderId}
          fileDrop={fileDrop}
          onBlankMenu={({ clientX, clientY }) =>
            setMenu({ x: clientX, y: clientY, target: 'blank', folderId, folderName: '', parentId: folderId })
          }
          empty={
            loading ? (
              <p className="library-panel__message">{t('common.loading')}</p>
            ) : isFirstTime ? (
              <ImportGuideCard
                hintPrefix={t('mixAudio.uploadHintPrefix')}
                hintAccent={t('mixAudio.uploadHintAccent')}
                onPickFiles={pickFiles}
                onPickFolders={pickFolders}
              />
            ) : (
              <EmptyState title={keyword ? t('mixCloud.search.nothingFound', { keyword }) : t('mixMaterials.empty')} />
            )
          }
        />
      )}
      <AssetBlankContextMenu
        theme="dark"
        menu={menu}
        {...order.sorting}
        onClose={() => setMenu(null)}
        onAction={() => (folderId ? setDialog('folder') : toast(t('mixCloud.toast.pickCatalogFirst')))}
      />
      {dialog === 'folder' && (
        <CreateFolderDialog parentId={folderId} onClose={() => setDialog(null)} onCreated={refresh} />
      )}
      {dialog === 'links' && (
        <ExtractLinksDialog
          text={linkText}
          onTextChange={setLinkText}
          running={running}
          onClose={() => setDialog(null)}
          onConfirm={() => extraction.extractLinks(linkText) && setDialog(null)}
        />
      )}
    </>
  )
}
