import { useEffect } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { I18nKey } from '../../../i18n/translate'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { takeWorkbenchCreateHandoff } from '../../../workbench/hand-off'
import { reasonOf } from '../document/ask'
import { fetchSourceFromLink, splitLocalSource } from '../document/reference-video'
import type { ReplicateForm } from '../document/replicate-form'
import type { PagePlayers } from '../players/use-page-players'

/** Brings reference videos in, also the one that another page has left for this one. */
export function useSourceVideo(form: ReplicateForm, players: PagePlayers) {
  const { t } = useI18n()
  const { toast, toastError } = useToast()
  /** A new video is there: it waits for a click, and can be heard. */
  const announce = () => {
    players.stop()
    players.unmute('source')
  }
  const bring = async (work: Promise<boolean>, fallback: I18nKey) => {
    try {
      if (!(await work)) return
      announce()
      toast(t('aiFilm.toast.sourceReady'))
    } catch (failure) {
      toastError(reasonOf(failure, fallback))
    }
  }
  const fetchLink = (link?: string) => void bring(fetchSourceFromLink(form, link), 'aiFilm.err.parseFailed')

  const takeHandoff = useLatest(() => {
    const handoff = takeWorkbenchCreateHandoff()
    if (handoff?.kind === 'link') fetchLink(handoff.url)
    else if (handoff) void bring(splitLocalSource(form, handoff.path, handoff.name), 'aiFilm.err.uploadFailed')
  })
  useEffect(() => {
    let isMounted = true
    // A mount that is undone at once must leave the video to the next one.
    queueMicrotask(() => isMounted && takeHandoff.current())
    return () => {
      isMounted = false
    }
  }, [takeHandoff])
  return { fetchLink, announce }
}
