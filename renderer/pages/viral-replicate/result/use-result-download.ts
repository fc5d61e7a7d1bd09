/*
 * Exports a task's film with its sound and tells the outcome in a toast. The download function
 * picks the sound settings and hands the request to save, while the ids of running exports are
 * kept in state for the caller.
 */
import { useState } from 'react'
import type { CloneMixRequest, CloneTask } from '../../../../common/records/clone'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { reasonOf } from '../document/ask'
import { mixRequestOf, parsePlaybackSettings } from '../players/result-tracks'
import type { ResultSound } from '../players/use-result-sound'

interface ShownResult {
  task: CloneTask | undefined
  /** 0 until the film has told it. */
  seconds: number
  sound: ResultSound
}

/** Saves a film with its sound as a file. What is on screen is saved as it is heard there. */
export function useResultDownload({ task: shown, seconds, sound }: ShownResult) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  const [downloading, setDownloading] = useState<readonly number[]>([])

  const save = async (request: CloneMixRequest | undefined) => {
    if (!request) return toast(t('aiFilm.toast.noResultToDownload'))
    const { cancelled } = await window.clone.exportMix(request)
    toast(t(cancelled ? 'aiFilm.toast.downloadCancelled' : 'aiFilm.toast.downloadSaved'))
  }
  const download = async (task: CloneTask) => {
    // A second click on the same task is dropped; other tasks may export alongside.
    if (downloading.includes(task.id)) return
    setDownloading((ids) => [...ids, task.id])
    try {
      // The shown task has its sound settings stored first. If that fails, a toast tells it and
      // the export still goes on, because it takes the live settings.
      if (task.id === shown?.id) {
        await sound.save().catch((failure) => toastError(reasonOf(failure, 'aiFilm.toast.playbackSaveFailed')))
        await save(mixRequestOf(task, sound.playback, seconds || undefined))
      } else await save(mixRequestOf(task, parsePlaybackSettings(task)))
    } catch (failure) {
      toastError(reasonOf(failure, 'aiFilm.err.download'))
    } finally {
      // Runs after success, cancelling and failure alike, so the task can be exported again.
      setDownloading((ids) => ids.filter((id) => id !== task.id))
    }
  }
  return { downloading, download }
}
