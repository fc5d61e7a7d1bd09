import { useState } from 'react'
import type { ClonePlayback, CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../form/ask'
import { exportTracks, parsePlaybackSettings } from '../players/result-tracks'
import type { ResultSound } from './use-result-sound'

interface ShownResult {
  task: CloneTask | undefined
  seconds: number
  sound: ResultSound
}

/** Saves a film with its sound as a file. What is on screen is saved as it is heard there. */
export function useResultDownload(shown: ShownResult) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [downloading, setDownloading] = useState<readonly number[]>([])

  const exportFilm = async (task: CloneTask, playback: ClonePlayback, seconds: number) => {
    const videoUrl = task.resultUrl || task.resultFile?.url
    if (!videoUrl) return toast(t('aiFilm.toast.noResultToDownload'))
    const answer = await window.clone.exportMix({
      videoUrl,
      filename: task.resultFile?.name || t('aiFilm.export.fileName', { id: task.id }),
      durationSec: seconds,
      tracks: exportTracks(task, playback),
    })
    toast(t(answer.cancelled ? 'aiFilm.toast.downloadCancelled' : 'aiFilm.toast.downloadSaved'))
  }

  const download = async (task: CloneTask) => {
    if (downloading.includes(task.id)) return
    setDownloading((ids) => [...ids, task.id])
    try {
      if (task.id === shown.task?.id) {
        await shown.sound.save().catch((failure) => toastError(reasonOf(failure, 'aiFilm.toast.playbackSaveFailed')))
        await exportFilm(task, shown.sound.playback, shown.seconds || task.duration || 0)
      } else await exportFilm(task, parsePlaybackSettings(task), task.duration ?? 0)
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.download'))
    } finally {
      setDownloading((ids) => ids.filter((id) => id !== task.id))
    }
  }
  return { downloading, download }
}
