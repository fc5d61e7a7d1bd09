import { useEffect, useState } from 'react'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { loadTtsVoices } from '../../../voice/tts-client'
import type { OpenTask } from '../saving/open-task'

const NO_VOICES: TtsVoiceCatalog = { voices: [], scenes: [] }

/** Loaded once for the page. Chosen voices that it lacks are dropped from the task. */
export function useVoiceCatalogue(task: OpenTask | undefined): TtsVoiceCatalog {
  const { t } = useI18n()
  const { toast } = useToast()
  const [catalogue, setCatalogue] = useState(NO_VOICES)
  const warn = useLatest(() => toast(t('easyMix.toast.voiceLoadFailed')))
  useEffect(() => {
    let isCurrent = true
    loadTtsVoices().then(
      (loaded) => {
        if (isCurrent) setCatalogue(loaded)
      },
      () => {
        if (isCurrent) warn.current()
      },
    )
    return () => {
      isCurrent = false
    }
  }, [warn])
  const { voices } = catalogue
  useEffect(() => {
    // An empty catalogue says nothing about the chosen ones.
    if (voices.length) task?.setKnownVoices(new Set(voices.map(({ voiceId }) => voiceId)))
  }, [task, voices])
  return catalogue
}
