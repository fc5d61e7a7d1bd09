import { useStore } from '../../../ui/store'
import { useToast } from '../../../ui/toast/toast'
import { ClipFolderDialog } from './clip-folder-dialog'
import { ClipSaveProgress } from './clip-save-progress'
import { clipSavesOfWindow, type OriginalClip } from './clip-save-queue'

interface SaveOriginalClipsProps {
  /** Null while the dialog is closed; the queue goes on. */
  clips: readonly OriginalClip[] | null
  taskId: number
  taskTitle: string
  videoUrl: string
  onClose: () => void
  /** The user has chosen a folder; the clips are in the queue. */
  onQueued: () => void
}

/** Asks where stretches of the source video should go, and saves them there behind the user's back. */
export function SaveOriginalClips({ clips, onClose, onQueued, ...source }: SaveOriginalClipsProps) {
  const { toast } = useToast()
  const queue = clipSavesOfWindow(toast)
  const state = useStore(queue, (now) => now)
  const save = (target: { id: number; path: string }) => {
    const { taskId, taskTitle: title, videoUrl } = source
    if (clips) queue.add({ taskId, title, videoUrl, clips: [...clips], parentId: target.id, targetPath: target.path })
    onQueued()
  }
  return (
    <>
      {clips && <ClipFolderDialog clipCount={clips.length} onClose={onClose} onConfirm={save} />}
      <ClipSaveProgress {...state} />
    </>
  )
}
