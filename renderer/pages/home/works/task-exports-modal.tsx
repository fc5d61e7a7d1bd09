/*
 * Shows the films exported from one work in a modal, each with its cover, its name and a download
 * action. The outer component holds the frame and the Escape key, while the inner one loads the
 * listing and picks between error, skeletons, empty state and grid. So the frame and its title
 * stand from the start, whatever the request brings.
 */
import type { ReactNode } from 'react'
import type { RemixExport } from '../../../../common/records/remix'
import { useI18n } from '../../../i18n/locale'
import { InspireVideoCover } from '../../../playback/video-cover/video-cover'
import { stripVideoExtension } from '../../../ui/file-names'
import { useGuardedAction } from '../../../ui/kit/guarded-action'
import { Modal } from '../../../ui/kit/modal'
import { EmptyState, ErrorState } from '../../../ui/kit/states'
import './task-exports-modal.css'
import { useEscape } from '../../../ui/kit/use-escape'
import { useTaskExports } from './use-task-exports'
import { useWorkDownloads } from './use-work-downloads'
import { WorkSkeletons } from './work-skeletons'

interface TaskExportsModalProps {
  taskId: number
  onClose: () => void
}

/** The finished films of a work, to be watched and saved. */
export function TaskExportsModal({ taskId, onClose }: TaskExportsModalProps) {
  const { t } = useI18n()
  useEscape(onClose)
  return (
    <Modal open title={t('remixExports.title')} width="1080px" onClose={onClose}>
      <Films taskId={taskId} />
    </Modal>
  )
}

function Films({ taskId }: { taskId: number }): ReactNode {
  // All hooks run before the early returns below, since React needs them in the same order on each
  // render.
  const { t } = useI18n()
  const { exports, error, reload } = useTaskExports(taskId)
  const download = useWorkDownloads()
  const { tryRunGuarded } = useGuardedAction()
  // The error is asked for first: a failed listing has no `exports` either, and would otherwise
  // look like one that is still loading.
  if (error) return <ErrorState title={error} onRetry={reload} />
  if (!exports) return <WorkSkeletons className="task-exports" count={6} />
  if (!exports.length) return <EmptyState title={t('remixExports.empty')} />
  return (
    // biome-ignore lint/a11y/useSemanticElements: a list that is laid out as a grid
    <div className="task-exports" role="list">
      {exports.map((film) => (
        <Film key={film.exportId} film={film} onDownload={() => tryRunGuarded(() => download(film))} />
      ))}
    </div>
  )
}

function Film({ film, onDownload }: { film: RemixExport; onDownload: () => void }) {
  const { t } = useI18n()
  const { exportId: id, resultFile } = film
  // A missing file, or a name of which nothing is left without its extension, falls back to the
  // default name. A film with id 7 and no file is thus named by its 7.
  const name = stripVideoExtension(resultFile?.name ?? '') || t('remixExports.defaultName', { id })
  return (
    <div>
      <InspireVideoCover
        mediaUrl={resultFile?.url.trim() ?? ''}
        coverUrl={resultFile?.coverUrl?.trim() || undefined}
        previewTitle={name}
        sideActions={[{ key: 'download', kind: 'download', label: t('common.download'), onClick: onDownload }]}
      />
      <p className="cut" title={name}>
        {name}
      </p>
    </div>
  )
}
