import { Image, Music, Play, Upload } from 'lucide-react'
import { type CSSProperties, useEffect, useRef } from 'react'
import { twoDigits } from '../../../common/numbers'
import type { BackgroundTask, CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { useTaskCenter } from '../../task-center/task-center-provider'
import { Checkbox } from '../../ui/kit/choices'
import { EmptyState } from '../../ui/kit/states'
import { MaterialCard } from '../grid/material-card'
import { VirtualGrid, type VirtualGridHandle } from '../grid/virtual-grid'
import { durationFromIndexJson, isMultiClick, itemCoverUrl } from '../material/cloud-item'
import { ASSET_PICKER_KINDS, type AssetPickerKind, isSoundKind, sourceVideoRange } from './asset-kinds'
import { shownAssets } from './shown-assets'
import type { useAssetImports } from './use-asset-imports'

export interface AssetGridProps {
  kind: AssetPickerKind
  items: readonly CloudItem[]
  search: string
  /** Folders of task outputs take no files. */
  canAdd: boolean
  imports: ReturnType<typeof useAssetImports>
  highlightId: number | null
  isSelected: (item: CloudItem) => boolean
  onToggle: (item: CloudItem) => void
  onOpenFolder: (folder: CloudItem) => void
}

type Cell =
  { cell: 'upload' } | { cell: 'importing' } | { cell: 'uploading'; taskId: string } | { cell: 'item'; item: CloudItem }

const keyOf = (cell: Cell): string | number =>
  cell.cell === 'item' ? cell.item.id : cell.cell === 'uploading' ? cell.taskId : cell.cell

const SCROLL_DELAY_MS = 120

export function AssetGrid(props: AssetGridProps) {
  const { kind, items, search, canAdd, imports, highlightId } = props
  const { t } = useI18n()
  const grid = useRef<VirtualGridHandle>(null)
  const shown = shownAssets(items, kind, search)
  const cells: Cell[] = [
    ...(canAdd ? [{ cell: 'upload' } as const] : []),
    ...(imports.importingSound ? [{ cell: 'importing' } as const] : []),
    ...imports.taskIds.map((taskId) => ({ cell: 'uploading', taskId }) as const),
    ...shown.map((item) => ({ cell: 'item', item }) as const),
  ]
  const highlighted = cells.findIndex((cell) => cell.cell === 'item' && cell.item.id === highlightId)
  useEffect(() => {
    if (highlighted < 0) return
    const timer = setTimeout(() => grid.current?.scrollToIndex(highlighted, 'center'), SCROLL_DELAY_MS)
    return () => clearTimeout(timer)
  }, [highlighted])

  const draw = (cell: Cell) => {
    if (cell.cell === 'upload') return <UploadTile kind={kind} imports={imports} />
    if (cell.cell === 'importing') return <ProcessingCell />
    if (cell.cell === 'uploading') return <UploadingCell taskId={cell.taskId} />
    return <AssetCard {...props} item={cell.item} />
  }
  return (
    <div className="asset-picker__grid scroll">
      <VirtualGrid
        ref={grid}
        items={cells}
        keyOf={keyOf}
        renderItem={draw}
        minColumnWidth={kind === 'source' ? 160 : 136}
        columnGap={14}
        rowGap={18}
        cardHeight={(width) => width + 46}
      />
      {!shown.length && (
        <EmptyState
          className="asset-picker__empty"
          title={
            search.trim()
              ? t('mixCloud.search.nothingFound', { keyword: search.trim() })
              : t('aiFilm.picker.emptyInFolder', { label: t(ASSET_PICKER_KINDS[kind].labelKey) })
          }
        />
      )}
    </div>
  )
}

const KIND_ICONS = { source: Play, voice: Music, bgm: Music, product: Image, person: Image, background: Image }
const MEBIBYTE = 1024 ** 2

const formatAssetSize = (bytes = 0): string =>
  bytes >= MEBIBYTE ? `${(bytes / MEBIBYTE).toFixed(1)}MB` : `${Math.max(1, Math.round(bytes / 1024))}KB`

function shortDate({ createTime, updateTime }: CloudItem): string {
  const date = new Date(createTime || updateTime || '')
  if (Number.isNaN(date.getTime())) return ''
  return [date.getMonth() + 1, date.getDate()].map(twoDigits).join('/')
}

function AssetCard({
  kind,
  item,
  highlightId,
  isSelected,
  onToggle,
  onOpenFolder,
}: AssetGridProps & { item: CloudItem }) {
  const { t } = useI18n()
  const selected = !item.folder && isSelected(item)
  const Icon = KIND_ICONS[kind]
  const seconds = Math.round(durationFromIndexJson(item))
  const measure = () => {
    if (item.folder) return t('aiFilm.picker.folder')
    if ((kind === 'source' || isSoundKind(kind)) && seconds > 0) return `${seconds}s`
    // Nobody has measured what tasks have made.
    return item.fileSize ? formatAssetSize(item.fileSize) : ''
  }
  return (
    <MaterialCard
      item={item}
      folderStack={item.folder ? 'deck' : 'default'}
      folderCountKind={isSoundKind(kind) ? 'audio' : kind === 'source' ? 'all' : 'image'}
      audioIconCover={isSoundKind(kind)}
      reachable={item.folder}
      selected={selected}
      highlight={item.id === highlightId}
      onOpen={(event) => !item.folder && !isMultiClick(event?.detail) && onToggle(item)}
      onEnter={item.folder ? () => onOpenFolder(item) : undefined}
      thumbBadge={!item.folder && <span className="tag tag--film">{t(ASSET_PICKER_KINDS[kind].labelKey)}</span>}
      metaText={[shortDate(item), measure()].filter(Boolean).join(' · ')}
      thumbOverlay={
        !item.folder && (
          <>
            {!isSoundKind(kind) && !itemCoverUrl(item) && <Icon className="i i-24 asset-picker__kind" />}
            <Checkbox
              className="asset-picker__check"
              checked={selected}
              aria-label={item.name}
              onClick={(event) => event.stopPropagation()}
              onCheckedChange={() => onToggle(item)}
            />
          </>
        )
      }
    />
  )
}

function UploadTile({ kind, imports }: Pick<AssetGridProps, 'kind' | 'imports'>) {
  const { t } = useI18n()
  const add = () => void imports.add()
  return (
    <div className="asset-picker__tile">
      <button type="button" disabled={imports.importingSound} onClick={add}>
        <Upload className="i i-20" />
        <span>{t('aiFilm.picker.uploadTitle')}</span>
        <small>{t(ASSET_PICKER_KINDS[kind].uploadHintKey, { range: sourceVideoRange() })}</small>
      </button>
      <button type="button" disabled={imports.importingSound} onClick={add}>
        {t('aiFilm.picker.uploadFile')}
      </button>
    </div>
  )
}

function ProcessingCell() {
  const { t } = useI18n()
  return (
    <div className="home-work-card asset-picker__pending">
      <div className="home-work-card__thumb">
        <span className="tag tag--run corner corner--tl">{t('aiFilm.picker.processing')}</span>
        <span className="asset-picker__progress">{t('aiFilm.picker.extracting')}</span>
      </div>
      <p className="home-work-card__title cut">{t('aiFilm.picker.extractTitle')}</p>
    </div>
  )
}

const percentOf = (task: BackgroundTask | undefined) => Math.min(100, Math.max(0, Math.round(task?.percent ?? 0)))

function UploadingCell({ taskId }: { taskId: string }) {
  const { t } = useI18n()
  const { tasks, cancelTask } = useTaskCenter()
  const task = tasks.find(({ id }) => id === taskId)
  const percent = percentOf(task)
  const name = task?.meta.fileName || t('aiFilm.picker.asset')
  return (
    <div className="home-work-card asset-picker__pending">
      <div className="home-work-card__thumb">
        <span className="tag tag--run corner corner--tl">{t('aiFilm.picker.uploading')}</span>
        <span className="asset-picker__progress num">
          <b>{percent}%</b>
          <span className="bar" style={{ '--v': `${percent}%` } as CSSProperties} />
          {t(task?.status === 'error' ? 'aiFilm.picker.uploadFailed' : 'aiFilm.picker.processing')}
        </span>
      </div>
      <div>
        <p className="home-work-card__title cut" title={name}>
          {name}
        </p>
        <div className="home-work-card__meta num">
          <span className="cut">{t('aiFilm.picker.uploadingPercent', { percent })}</span>
          <button type="button" className="link" onClick={() => cancelTask(taskId)}>
            {t('common.cancel')}
          </button>
        </div>
      </div>
    </div>
  )
}
