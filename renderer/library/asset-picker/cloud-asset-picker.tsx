import { ChevronRight, CircleX } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { Button } from '../../ui/kit/button'
import { Modal } from '../../ui/kit/modal'
import { ErrorState } from '../../ui/kit/states'
import { useEscape } from '../../ui/kit/use-escape'
import { MaterialsLocationBar } from '../grid/location-bar'
import { durationFromIndexJson } from '../material/cloud-item'
import { AssetCatalogButton } from './asset-catalog-button'
import { AssetGrid } from './asset-grid'
import {
  ASSET_PICKER_KINDS,
  type AssetPickerKind,
  isSoundKind,
  SOURCE_VIDEO_MAX_SECONDS,
  SOURCE_VIDEO_MIN_SECONDS,
} from './asset-kinds'
import { AssetSearch } from './asset-search'
import './cloud-asset-picker.css'
import { PickerHeader } from './picker-header'
import { assetPickerProjectKey } from './picker-memory'
import { SourceLinkBar } from './source-link-bar'
import { useAssetBrowser } from './use-asset-browser'
import { useAssetImports } from './use-asset-imports'
import { useAssetSelection } from './use-asset-selection'

export type { AssetPickerKind } from './asset-kinds'

/** Where the picker stood. `projectId` is 0 for a catalog without a project. */
export interface AssetPickerLocation {
  catalogId: number
  catalogName: string
  projectId: number
}

export interface CloudAssetPickerProps {
  open: boolean
  kind: AssetPickerKind
  /** What the pictures are, where they are none of the kind's own. */
  title?: string
  /** Voice and music always hold one. */
  maxCount: number
  /** Read once. */
  initialSelected?: readonly CloudItem[]
  /** Under this key the last folder is remembered; the kind by default. */
  cacheKey?: string
  /** Under this key the last project is remembered, for all pickers that share it. */
  projectKey?: string
  onProjectChange?: (projectId: number, catalogName: string) => void
  onClose: () => void
  /** In the order of choosing; possibly none. */
  onConfirm: (items: CloudItem[], location: AssetPickerLocation) => void
}

const HIGHLIGHT_MS = 2600

const hasWrongLength = (item: CloudItem): boolean => {
  const seconds = Math.round(durationFromIndexJson(item))
  return seconds > 0 && (seconds < SOURCE_VIDEO_MIN_SECONDS || seconds > SOURCE_VIDEO_MAX_SECONDS)
}

/** Chooses files of the cloud drive for the AI tools, and brings new ones in. */
export function CloudAssetPicker({
  open,
  kind,
  initialSelected,
  cacheKey,
  projectKey = assetPickerProjectKey(kind, cacheKey),
  onProjectChange,
  onClose,
  onConfirm,
  ...props
}: CloudAssetPickerProps) {
  const { t } = useI18n()
  const maxCount = isSoundKind(kind) ? 1 : props.maxCount
  const { titleKey, hintKey } = ASSET_PICKER_KINDS[kind]
  const title = props.title ?? t(titleKey)
  const [search, setSearch] = useState('')
  const [wrongLength, setWrongLength] = useState(false)
  const { highlightId, highlight } = useHighlight()
  const browser = useAssetBrowser({
    open,
    kind,
    cacheKey: cacheKey || kind,
    projectKey,
    onProjectChange,
    onMove: () => {
      setSearch('')
      setWrongLength(false)
    },
  })
  const selection = useAssetSelection(initialSelected, maxCount)
  const { selected, setSelected } = selection
  const imports = useAssetImports({
    kind,
    maxCount,
    folderId: browser.folderId,
    reload: browser.reload,
    setSelected,
    onSoundImported: ({ id }) => highlight(id),
  })

  useEscape(onClose, open)
  if (!open) return null

  const locateSelected = () => {
    const [first] = selected
    if (!first) return
    browser.locate(first)
    highlight(first.id)
  }
  const finish = (items: readonly CloudItem[]) => {
    onConfirm([...items], browser.location())
    setSelected([])
    setWrongLength(false)
    onClose()
  }
  const confirm = () => {
    if (kind === 'source' && selected.some(hasWrongLength)) return setWrongLength(true)
    browser.keepCurrentProject()
    finish(selected)
  }
  const { listing } = browser
  return (
    <Modal
      open
      hideHeader
      width="960px"
      title={title}
      panelClassName="ui-modal__panel--rounded asset-picker"
      onClose={onClose}
      footer={
        <div className="ui-modal__actions">
          <Button variant="secondary" onClick={onClose}>
            {t('common.cancel')}
          </Button>
          <Button onClick={confirm}>{t('aiFilm.picker.confirm')}</Button>
        </div>
      }
    >
      <PickerHeader
        title={title}
        hint={t(props.title ? 'aiFilm.picker.image.hint' : hintKey, { max: maxCount })}
        count={selected.length}
        onLocate={locateSelected}
        onClose={onClose}
      />
      {kind === 'source' && <SourceLinkBar folderId={browser.folderId} onFetched={(item) => finish([item])} />}
      <div className="asset-picker__bar">
        <AssetCatalogButton
          catalogs={browser.catalogs}
          sharedCatalogId={browser.sharedCatalogId}
          current={browser.catalog}
          onChoose={browser.chooseCatalog}
        />
        <AssetSearch takesFocus={kind !== 'source'} value={search} onChange={setSearch} />
      </div>
      {browser.path.length > 1 && (
        <MaterialsLocationBar
          className="asset-picker__path"
          separator={<ChevronRight className="i i-12" />}
          crumbs={browser.path}
          rootLabel=""
          onGoToCrumb={browser.goToCrumb}
        />
      )}
      {listing.error ? (
        <ErrorState className="asset-picker__note" title={listing.error} onRetry={browser.reload} />
      ) : listing.loading && !listing.items.length ? (
        <p className="asset-picker__note">{t('common.loading')}</p>
      ) : (
        <AssetGrid
          key={browser.folderId}
          kind={kind}
          items={listing.items}
          search={search}
          canAdd={!browser.inBusinessFolder}
          imports={imports}
          highlightId={highlightId}
          isSelected={selection.isSelected}
          onToggle={(item) => {
            setWrongLength(false)
            selection.toggle(item)
          }}
          onOpenFolder={browser.openFolder}
        />
      )}
      {wrongLength && (
        <p className="field__error asset-picker__error" role="alert">
          <CircleX className="i i-14" />
          {t('aiFilm.picker.sourceDuration', { min: SOURCE_VIDEO_MIN_SECONDS, max: SOURCE_VIDEO_MAX_SECONDS })}
        </p>
      )}
    </Modal>
  )
}

/** Marks one entry for a moment. */
function useHighlight() {
  const [highlightId, setHighlightId] = useState<number | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const highlight = (id: number) => {
    clearTimeout(timer.current)
    setHighlightId(id)
    timer.current = setTimeout(() => setHighlightId(null), HIGHLIGHT_MS)
  }
  return { highlightId, highlight }
}
