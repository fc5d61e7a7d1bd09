/*
 * Lets the user pick a folder of the drive and hands its id and path to `onConfirm`; the saving
 * itself is left to the caller. `useClipFolder` holds the project, the crumbs, the folders shown
 * and the chosen one, and the catalog picker, the location bar and the tiles all change that one
 * state. Creating and renaming go through `useItemActions`, which reports back with callbacks that
 * refresh the place or move it. The body shows an error, a loading text or the grid, in that order
 * of precedence.
 */
import { FolderOpen, FolderPlus, PencilLine, Plus } from 'lucide-react'
import { type MouseEvent, useState } from 'react'
import type { CloudItem } from '../../../../common/records/cloud'
import { useI18n } from '../../../i18n/locale'
import { FOLDER_ROLE } from '../../../library/catalog/catalog-tree'
import { MaterialCatalogPicker } from '../../../library/catalog/material-catalog-picker'
import { MaterialsLocationBar } from '../../../library/grid/location-bar'
import { MaterialCard } from '../../../library/grid/material-card'
import { useItemActions } from '../../../library/panels/materials/use-item-actions'
import { Button } from '../../../ui/kit/button'
import { MenuItem, PointMenu } from '../../../ui/kit/menu'
import { Modal } from '../../../ui/kit/modal'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import { useEscape } from '../../../ui/kit/use-escape'
import './clip-folder-dialog.css'
import { useClipFolder } from './use-clip-folder'

interface ClipFolderDialogProps {
  /**
   * With 0 clips the confirm button stays disabled, even when a folder is chosen.
   */
  clipCount: number
  onClose: () => void
  onConfirm: (target: { id: number; path: string }) => void
}

/** Chooses the folder of the drive that clips are saved into. */
export function ClipFolderDialog({ clipCount, onClose, onConfirm }: ClipFolderDialogProps) {
  const { t } = useI18n()
  const place = useClipFolder()
  const { folders, crumbs, folderId, target, error, isLoading, choose, enter } = place
  // Null means closed. Without `folder` the menu belongs to the open folder, because the click
  // fell on the grid and not on a tile.
  const [menu, setMenu] = useState<{ x: number; y: number; folder?: CloudItem } | null>(null)
  const actions = useItemActions({
    items: folders,
    folderId,
    crumbs,
    appearance: 'light',
    onChanged: place.refresh,
    // The only selection in this dialog is the chosen folder, so clearing it means choosing none.
    clearSelection: () => choose(undefined),
    onFolderDeleted: () => place.goTo(0),
    // A folder may have been created inside one of the tiles, out of sight. With folder 5 open and
    // tile 8 in it, a new folder under 8 makes the dialog enter 8 and then choose the new one.
    // Created in 5 itself, no tile matches the parent, and the folder is chosen where it is.
    onFolderCreated: (folder) => {
      const parent = folders.find(({ id }) => id === folder.parentId)
      if (parent) enter(parent)
      choose(folder)
    },
  })
  // The condition is false while a create or rename dialog of `actions` is on screen, so that
  // Escape does not close the whole window beneath it.
  useEscape(onClose, !actions.dialog)
  // Serves the tiles and the grid around them. Without `stopPropagation` a right click on a tile
  // would bubble to the grid, whose handler would set the menu again without a folder.
  const openMenu = (event: MouseEvent, folder?: CloudItem) => {
    event.preventDefault()
    event.stopPropagation()
    // As long as no folder is open there is nothing to create in, so no menu appears; the system's
    // own menu has been held back by then all the same.
    if (folderId > 0) setMenu({ x: event.clientX, y: event.clientY, folder })
  }
  // Gives the line under a tile. A content root and a folder that counts nothing get the plain
  // label, and a missing count is taken as 0.
  const contentOf = ({ folderRole, childFolderCount = 0, childFileCount = 0 }: CloudItem) => {
    if (folderRole === FOLDER_ROLE.contentRoot || !(childFolderCount + childFileCount))
      return t('easyMix.clipSave.folder.label')
    // Subfolders go before files: a folder with 2 subfolders and 5 files mentions only the 2, and
    // the files are counted only where there are no subfolders.
    return childFolderCount
      ? t('easyMix.clipSave.folder.subCount', { count: childFolderCount })
      : t('easyMix.clipSave.folder.itemCount', { count: childFileCount })
  }
  const grid = (
    // biome-ignore lint/a11y/noStaticElementInteractions: its menu has the entries of the first tile
    <div className="easy-mix-clip-folders__grid" onContextMenu={(event) => openMenu(event)}>
      <button
        type="button"
        className="easy-mix-clip-folders__new"
        data-testid="remix-clip-save-create"
        onClick={() => actions.openCreate(folderId)}
      >
        <Plus className="i i-20" />
        {t('easyMix.clipSave.folder.create')}
      </button>
      {folders.map((folder) => (
        <MaterialCard
          key={folder.id}
          item={folder}
          reachable
          folderStack="deck"
          selected={folder.id === place.chosenId}
          metaText={contentOf(folder)}
          onOpen={() => choose(folder)}
          onEnter={() => enter(folder)}
          onItemContextMenu={(event) => openMenu(event, folder)}
        />
      ))}
      {!folders.length && <EmptyState title={t('easyMix.clipSave.folder.empty')} />}
    </div>
  )
  // The menu builds on `menu.folder`: with a tile it offers to enter it and to create a child in
  // it, without one it creates in the open folder. Renaming is left out for folders that have a
  // `folderRole`. `onConfirm` runs only with a target, which the button checks as well as its
  // handler.
  return (
    <Modal
      open
      title={t('easyMix.clipSave.dialog.title')}
      width="760px"
      onClose={onClose}
      footer={
        <>
          <p className="easy-mix-clip-folders__target cut" title={target?.path} data-testid="remix-clip-save-target">
            {target
              ? t('easyMix.clipSave.dialog.target', { path: target.path })
              : t('easyMix.clipSave.dialog.noTarget')}
          </p>
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button
            disabled={!target || !clipCount}
            data-testid="remix-clip-save-confirm"
            onClick={() => target && onConfirm(target)}
          >
            {t('easyMix.clipSave.action.saveToCloud')}
          </Button>
        </>
      }
    >
      <p data-testid="remix-clip-save-summary">{t('easyMix.clipSave.dialog.summary', { count: clipCount })}</p>
      <MaterialCatalogPicker
        className="easy-mix-clip-folders__project"
        projectMode
        autoSelectDefault
        compactLayout="inline"
        value={place.projectId}
        onCatalogsChange={place.setProjects}
        onChange={(id) => void place.openProject(id)}
      />
      <MaterialsLocationBar crumbs={crumbs} rootLabel={crumbs[0]?.name ?? ''} onGoToCrumb={place.goTo} />
      <div className="easy-mix-clip-folders__body scroll" data-testid="remix-clip-save-body">
        {error ? (
          <ErrorState message={error} onRetry={place.retry} />
        ) : isLoading ? (
          <p className="easy-mix-clip-folders__loading">{t('common.loading')}</p>
        ) : (
          grid
        )}
      </div>
      <small className="easy-mix-clip-folders__hint">{t('easyMix.clipSave.dialog.folderHint')}</small>
      <PointMenu at={menu} data-testid="remix-clip-save-menu" onClose={() => setMenu(null)}>
        {menu?.folder && (
          <MenuItem icon={<FolderOpen className="i i-14" />} onSelect={() => menu.folder && enter(menu.folder)}>
            {t('easyMix.clipSave.folder.enter')}
          </MenuItem>
        )}
        <MenuItem
          icon={<FolderPlus className="i i-14" />}
          onSelect={() => actions.openCreate(menu?.folder?.id ?? folderId)}
        >
          {t(menu?.folder ? 'easyMix.clipSave.folder.createChild' : 'easyMix.clipSave.folder.create')}
        </MenuItem>
        {menu?.folder && !menu.folder.folderRole && (
          <MenuItem
            icon={<PencilLine className="i i-14" />}
            onSelect={() => menu.folder && actions.openRename(menu.folder)}
          >
            {t('easyMix.clipSave.folder.rename')}
          </MenuItem>
        )}
      </PointMenu>
      {actions.dialog}
    </Modal>
  )
}
