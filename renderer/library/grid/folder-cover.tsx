import { Folder, Music } from 'lucide-react'
import type { CSSProperties } from 'react'
import type { CloudItem } from '../../../common/records/cloud'
import { useI18n } from '../../i18n/locale'
import { classNames } from '../../ui/kit/class-names'
import { FOLDER_ROLE } from '../catalog/catalog-tree'
import { folderPreviewCoverCount } from '../material/folder-preview'
import { type FolderCountKind, useFolderPreview } from './use-folder-preview'

const KIND_COUNTS = { all: 'fileCount', audio: 'audioCount', image: 'imageCount' } as const

/** A folder of task outputs counts its tasks. */
const taskCountOf = ({ folderRole, businessItemCount }: CloudItem): number | undefined =>
  folderRole === FOLDER_ROLE.business && typeof businessItemCount === 'number' ? businessItemCount : undefined

export interface FolderCoverProps {
  item: CloudItem
  countKind: FolderCountKind
  audioIconCover: boolean
}

export function FolderCover({ item, countKind, audioIconCover }: FolderCoverProps) {
  const taskCount = taskCountOf(item)
  const preview = useFolderPreview(item, { countKind: taskCount === undefined ? countKind : 'all' })
  // Undefined while the count of the wanted kind is still on its way.
  const count = taskCount ?? preview?.[KIND_COUNTS[countKind]]
  const isSettledZero = countKind !== 'all' && count === 0
  const shown = folderPreviewCoverCount(taskCount ?? preview?.fileCount)
  const covers = isSettledZero && taskCount === undefined ? [] : (preview?.covers.slice(0, shown) ?? [])
  if (covers.length > 0)
    return (
      <FolderCoverStack
        id={item.id}
        covers={covers}
        coverFormats={preview?.coverFormats}
        total={count ?? 0}
        extra={item.previewExtraCount ?? Math.max(0, (count ?? 0) - covers.length)}
        audioIconCover={audioIconCover}
      />
    )
  return <FolderEmptyIcon count={taskCount !== undefined || isSettledZero || (count ?? 0) > 0 ? count : undefined} />
}

export interface FolderCoverStackProps {
  id: number
  covers: readonly string[]
  /** File format of each cover, 0 when unknown. */
  coverFormats?: readonly number[]
  total: number
  /** Files without a cover in the stack; shown when the total is not known. */
  extra?: number
  showZero?: boolean
  audioIconCover?: boolean
}

const isAudioCover = (url: string, format = 0) => (format > 0 ? format >= 30 && format < 40 : /\/music\//i.test(url))

/** The first cover in the middle, the others fanned out behind it, by turns right and left. */
export function FolderCoverStack({
  id,
  covers,
  coverFormats = [],
  total,
  extra = 0,
  showZero = false,
  audioIconCover = false,
}: FolderCoverStackProps) {
  const { t } = useI18n()
  const badge = total > 0 || showZero ? String(total) : extra > 0 ? `+${extra}` : ''
  const title =
    total > 0
      ? t('mixAssetCard.folderTotal', { count: total })
      : t('mixAssetCard.folderMore', { count: Math.max(extra, total) })
  return (
    <>
      <div className="deck folder-deck" data-testid={`mix-assets-folder-preview-${id}`}>
        {covers.map((cover, depth) => (
          <i
            // biome-ignore lint/suspicious/noArrayIndexKey: two files of a folder can share their cover
            key={depth}
            style={
              { '--stack-depth': depth, '--stack-side': Math.ceil(depth / 2) * (depth % 2 ? 1 : -1) } as CSSProperties
            }
          >
            {audioIconCover && isAudioCover(cover, coverFormats[depth]) ? (
              <AudioTile testId={`mix-assets-folder-preview-audio-${id}-${depth}`} />
            ) : (
              <img src={cover} alt="" loading="lazy" decoding="async" draggable={false} />
            )}
          </i>
        ))}
      </div>
      {badge && (
        <span
          className="tag tag--film corner corner--br"
          title={title}
          data-testid={`mix-assets-folder-preview-count-${id}`}
        >
          {badge}
        </span>
      )}
    </>
  )
}

export function FolderEmptyIcon({ count }: { count?: number }) {
  const { t } = useI18n()
  return (
    <>
      <span className="material-card__tile">
        <Folder className="i i-24" />
      </span>
      {count !== undefined && (
        <span className="tag tag--film corner corner--br" title={t('mixAssetCard.folderTotal', { count })}>
          {count}
        </span>
      )}
    </>
  )
}

export const AudioTile = ({ testId }: { testId?: string }) => (
  <span className={classNames('material-card__tile', 'material-card__tile--audio')} data-testid={testId}>
    <Music className="i i-24" />
  </span>
)
