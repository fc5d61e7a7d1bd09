import { useEffect, useState } from 'react'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { loadTtsVoices } from '../../../voice/tts-client'
import type { OpenTask } from '../saving/open-task'

const NO_VOICES: TtsVoiceCatalog = { voices: [], scenes: [] }

/**
 * Chosen voices that it lacks are dropped from the task. Loaded once for the page; after a failure again with the task,
 * which is read each time the page shows: `loads` counts that.
 */
export function useVoiceCatalogue(task: OpenTask | undefined, loads: number): TtsVoiceCatalog {
  const { t } = useI18n()
  const { toast } = useToast()
  const [catalogue, setCatalogue] = useState(NO_VOICES)
  const warn = useLatest(() => toast(t('easyMix.toast.voiceLoadFailed')))
  const isLoaded = catalogue !== NO_VOICES
  // biome-ignore lint/correctness/useExhaustiveDependencies: each reading of the task is another chance
  useEffect(() => {
    if (isLoaded) return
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
  }, [warn, isLoaded, loads])
  const { voices } = catalogue
  useEffect(() => {
    // An empty catalogue says nothing about the chosen ones.
    if (voices.length) task?.setKnownVoices(new Set(voices.map(({ voiceId }) => voiceId)))
  }, [task, voices])
  return catalogue
}
