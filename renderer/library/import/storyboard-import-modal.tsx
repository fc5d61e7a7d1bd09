/*
 * Shows a dialog in which the user walks through cloud folders and chooses videos or whole folders
 * for a storyboard slot. The path hook decides which folder is shown, and the import hook holds
 * the selection and runs the import. Both live in the dialog and not in the grid, which is keyed
 * by folder id and mounted anew for another folder; that is how a selection survives the walk.
 * Clicks in the grid go up through onToggle and onEnter, and the new selection comes back down as
 * props.
 */
import { Check, Plus } from 'lucide-react'
import type { MaterialPayload } from '../../../common/material'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Modal } from '../../ui/kit/modal'
import { EmptyState, ErrorState } from '../../ui/kit/states'
import { useEscape } from '../../ui/kit/use-escape'
import { useOpeningFocus } from '../../ui/kit/use-opening-focus'
import { MaterialsLocationBar } from '../grid/location-bar'
import { MaterialCard } from '../grid/material-card'
import { VirtualGrid } from '../grid/virtual-grid'
import { isMultiClick } from '../material/cloud-item'
import { useFolderListing } from '../material/use-folder-listing'
import './storyboard-import-modal.css'
import { isListed, isSelectable } from './importable-items'
import { useFollowedFolderPath } from './use-followed-folder-path'
import { useStoryboardImport } from './use-storyboard-import'

export interface StoryboardImportModalProps {
  /** Names the slot. */
  storyboardLabel: string
  /**
   * Also called after a successful import. The dialog is drawn as open as long as it is mounted,
   * so the parent has to take it away here.
   */
  onClose: () => void
  /** Takes what was chosen. The dialog closes only on a true answer. */
  onPick: (payloads: MaterialPayload[]) => Promise<boolean>
}

/** Chooses videos and whole folders, across folders, for one slot of the storyboard. */
export function StoryboardImportModal({ storyboardLabel, onClose, onPick }: StoryboardImportModalProps) {
  const { t } = useI18n()
  useEscape(onClose)
  const path = useFollowedFolderPath()
  // While `importing` is true the footer buttons and the select buttons are disabled. Clicks on
  // the cards themselves still arrive, and `toggle` ignores them.
  const { selection, toggle, importing, run } = useStoryboardImport({ onPick, onClose })
  return (
    <Modal
      open
      appearance="dark"
      width="1040px"
      panelClassName="ui-modal__panel--rounded storyboard-import"
      title={t('storyboardImport.title', { label: storyboardLabel })}
      testId="storyboard-import-modal"
      closeTestId="storyboard-import-close"
      onClose={onClose}
      footer={
        <div className="storyboard-import__footer">
          <p data-testid="storyboard-import-hint">
            {t('storyboardImport.hint')}
            {selection.size > 0 && <b>{t('storyboardImport.selectedCount', { count: selection.size })}</b>}
          </p>
          <Button variant="secondary" disabled={importing} data-testid="storyboard-import-cancel" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button busy={importing} disabled={importing} data-testid="storyboard-import-done" onClick={() => void run()}>
            {t(importing ? 'storyboardImport.importing' : 'storyboardImport.done')}
          </Button>
        </div>
      }
    >
      <div className="storyboard-import__body">
        <MaterialsLocationBar
          crumbs={path.crumbs}
          rootLabel=""
          breadcrumbTestId="storyboard-import-breadcrumb"
          onGoToCrumb={path.goTo}
        />
        <ImportGrid
          key={path.folderId}
          folderId={path.folderId}
          selection={selection}
          disabled={importing}
          onToggle={toggle}
          onEnter={path.enter}
        />
      </div>
    </Modal>
  )
}

interface ImportGridProps {
  folderId: number
  /**
   * Keyed by item id. It may hold items from other folders than the one shown.
   */
  selection: ReadonlyMap<number, CloudItem>
  disabled: boolean
  onToggle: (item: CloudItem) => void
  onEnter: (folder: CloudItem) => void
}

function ImportGrid({ folderId, selection, disabled, onToggle, onEnter }: ImportGridProps) {
  const { t } = useI18n()
  const scroller = useOpeningFocus<HTMLDivElement>()
  const { items, loading, error, reload } = useFolderListing({ uploadType: 1, folderId, mediaType: 'video' })
  // Filtered before the empty check below, so a folder that holds nothing but hidden entries reads
  // as empty.
  const listed = items.filter(isListed)
  // A file ignores the later clicks of a multiple click, since a double click would otherwise
  // choose it and drop it again. An item that can't be chosen gets no select button, though its
  // card is still drawn.
  const card = (item: CloudItem) => (
    <MaterialCard
      item={item}
      layout="dravio"
      reachable={item.folder}
      selected={selection.has(item.id)}
      // The second click on a folder takes back what the first one chose: together they enter it.
      onOpen={(event) => (item.folder || !isMultiClick(event?.detail)) && onToggle(item)}
      onEnter={item.folder ? () => onEnter(item) : undefined}
      thumbOverlay={
        isSelectable(item) && (
          <SelectButton item={item} chosen={selection.has(item.id)} disabled={disabled} onToggle={onToggle} />
        )
      }
    />
  )
  // Entries win over the loading and error states, so a list that is already there stays visible
  // during a reload. The "scroll" class is what VirtualGrid finds its scroller by. With a width of
  // 960, floor((960 + 18) / (148 + 18)) gives 5 columns of (960 - 72) / 5 = 177.6, and a card is
  // estimated at 177.6 * 4 / 3 + 20 = 256.8 high until it is measured.
  return (
    <div ref={scroller} className="storyboard-import__grid scroll" tabIndex={-1} data-testid="storyboard-import-grid">
      {listed.length > 0 ? (
        <VirtualGrid
          items={listed}
          keyOf={({ id }) => id}
          renderItem={card}
          minColumnWidth={148}
          columnGap={18}
          rowGap={16}
          cardHeight={(width) => (width * 4) / 3 + 20}
        />
      ) : loading ? (
        <p className="storyboard-import__note">{t('common.loading')}</p>
      ) : error ? (
        <ErrorState title={error} onRetry={reload} />
      ) : (
        <EmptyState title={t('storyboardImport.emptyFolder')} />
      )}
    </div>
  )
}

interface SelectButtonProps {
  item: CloudItem
  chosen: boolean
  disabled: boolean
  onToggle: (item: CloudItem) => void
}

/**
 * A folder is entered by a double click on its card, so this button offers a way to choose it with
 * one click.
 */
function SelectButton({ item, chosen, disabled, onToggle }: SelectButtonProps) {
  const { t } = useI18n()
  const Icon = chosen ? Check : Plus
  // Used while the item isn't chosen; a chosen folder and a chosen file share the same title.
  const choose = item.folder ? 'storyboardImport.selectFolderTitle' : 'storyboardImport.selectItemTitle'
  return (
    <button
      type="button"
      className="storyboard-import__select"
      aria-label={t(item.folder ? 'storyboardImport.selectFolderAria' : 'storyboardImport.selectItemAria', {
        name: item.name,
      })}
      aria-pressed={chosen}
      title={t(chosen ? 'storyboardImport.deselect' : choose)}
      disabled={disabled}
      data-testid="storyboard-import-select"
      data-material-id={item.id}
      data-material-folder={item.folder}
      data-selected={chosen}
      onClick={(event) => {
        // The button sits inside the card, whose own click handler toggles the same item. Both
        // together would cancel out. Double clicks are held back below so that they don't enter
        // the folder.
        event.stopPropagation()
        onToggle(item)
      }}
      onDoubleClick={(event) => event.stopPropagation()}
    >
      <Icon className="i i-14" />
    </button>
  )
}
