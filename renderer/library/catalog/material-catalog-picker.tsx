import { FolderPlus, Plus } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import type { CloudUploadType } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { Button, IconButton } from '../../ui/kit/button'
import { classNames } from '../../ui/kit/class-names'
import type { Appearance } from '../../ui/kit/modal'
import { useRetryWhileSeen } from '../../ui/kit/use-retry-while-seen'
import { CatalogDialog } from './catalog-dialog'
import { CatalogList } from './catalog-list'
import { CatalogSelect } from './catalog-select'
import type { CatalogNode } from './catalog-tree'
import './material-catalog-picker.css'
import { useCatalogActions } from './use-catalog-actions'
import { useCatalogDrag } from './use-catalog-drag'
import { type CatalogStatus, useCatalogs } from './use-catalogs'

export interface MaterialCatalogPickerProps {
  /** 0 for none. */
  value: number
  onChange: (id: number) => void
  variant?: 'compact' | 'list'
  /** Where the compact drop-down stands: in the header row or below it. */
  compactLayout?: 'inline' | 'stack'
  appearance?: Appearance
  className?: string
  /** After every load that succeeded. */
  onCatalogsChange?: (catalogs: CatalogNode[], sharedCatalogId: number) => void
  /** For what stands beside the catalogs while there are none. */
  onStatusChange?: (status: CatalogStatus) => void
  /** After every create, rename, delete and move. */
  onMutate?: () => void
  /** Selects the shared catalog, or the first one, when the value names none. */
  autoSelectDefault?: boolean
  headExtra?: ReactNode
  addLabel?: string
  showNested?: boolean
  enableDrag?: boolean
  showItemMenu?: boolean
  /** Material projects in place of folders. */
  projectMode?: boolean
  folderUploadType?: CloudUploadType
  listTitle?: string
  showFolderIcon?: boolean
}

/** What stands in place of the catalogs. Only a list that was read can be empty. */
const EMPTY_TEXTS = {
  loading: 'common.loading',
  ready: 'aiFilm.picker.noCatalog',
  failed: 'aiFilm.picker.loadCatalogsFailed',
} as const

export function MaterialCatalogPicker({
  value,
  onChange,
  variant = 'compact',
  compactLayout = 'stack',
  appearance = 'light',
  className,
  onCatalogsChange,
  onStatusChange,
  onMutate,
  autoSelectDefault = false,
  headExtra,
  addLabel,
  showNested = false,
  enableDrag = false,
  showItemMenu = true,
  projectMode = false,
  folderUploadType = 1,
  listTitle,
  showFolderIcon = false,
}: MaterialCatalogPickerProps) {
  const { t } = useI18n()
  const source = { projectMode, folderUploadType }
  const tree = useCatalogs(source, { value, onChange, autoSelectDefault, onCatalogsChange })
  const { catalogs, sharedCatalogId, status, load } = tree
  useEffect(() => onStatusChange?.(status), [status, onStatusChange])
  const box = useRef<HTMLElement>(null)
  const retry = (quietly: boolean) => void tree.loadFirst(quietly)
  useRetryWhileSeen(box, status === 'failed' ? retry : undefined)
  const actions = useCatalogActions({ ...source, value, onChange, catalogs, load, onMutate })
  const drag = useCatalogDrag({
    enabled: enableDrag && variant === 'list' && !projectMode,
    catalogs,
    sharedCatalogId,
    load,
    actions,
  })
  const { busy, dialog, edits } = actions
  const blocked = busy || status === 'loading'
  const title = listTitle ?? t(projectMode ? 'mixCloud.project' : 'mixCloud.defaultCatalog')
  const isList = variant === 'list'
  const inline = !isList && compactLayout === 'inline'
  const AddIcon = inline ? FolderPlus : Plus
  const emptyText = catalogs.length ? undefined : t(EMPTY_TEXTS[status])
  const addText = addLabel ?? t(isList ? 'mixMaterials.action.newCatalog' : 'catalogPicker.new')

  const select = (
    <CatalogSelect
      label={title}
      catalogs={catalogs}
      value={value}
      placeholder={emptyText ?? t('aiFilm.picker.pickCatalog')}
      disabled={blocked || !catalogs.length}
      edits={edits}
      onChange={onChange}
      // Other pages make projects too, while this one stays open.
      onOpen={() => void load({ silent: true })}
    />
  )
  return (
    <section
      ref={box}
      className={classNames(
        'catalog-picker',
        `catalog-picker--${variant}`,
        appearance === 'dark' && 'ui-dark',
        className,
      )}
      aria-label={title}
      data-shared-catalog-id={sharedCatalogId > 0 ? sharedCatalogId : undefined}
    >
      <header className="catalog-picker__head">
        {inline ? select : <h3 className="catalog-picker__title cut">{title}</h3>}
        {!inline && headExtra}
        {status === 'failed' && (
          <Button variant="ghost" size="sm" onClick={() => retry(false)}>
            {t('common.retry')}
          </Button>
        )}
        {isList ? (
          <IconButton label={addText} disabled={blocked} onClick={actions.openCreate}>
            <Plus className="i" />
          </IconButton>
        ) : (
          <Button variant={inline ? 'secondary' : 'soft'} size="sm" disabled={blocked} onClick={actions.openCreate}>
            <AddIcon className="i i-14" />
            {addText}
          </Button>
        )}
      </header>
      {!isList && !inline && select}
      {isList && emptyText && <p className="catalog-picker__empty">{emptyText}</p>}
      {isList && !emptyText && (
        <CatalogList
          {...{ catalogs, value, onChange, edits, drag, showNested, showFolderIcon, showItemMenu }}
          expandedIds={tree.expandedIds}
          onToggle={tree.toggle}
        />
      )}
      {dialog && (
        <CatalogDialog
          key={JSON.stringify(dialog)}
          {...{ dialog, projectMode, busy, appearance }}
          onClose={actions.closeDialog}
          onConfirm={actions.confirm}
        />
      )}
    </section>
  )
}
