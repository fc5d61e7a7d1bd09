import { useEffect, useState } from 'react'
import { coerceErrorText, failureText } from '../../../../common/errors'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import { useLatest } from '../../../ui/use-latest'
import { loadTtsVoices } from '../../../voice/tts-client'

interface CatalogState {
  catalog: TtsVoiceCatalog
  isLoading: boolean
  error?: string
}

const EMPTY: TtsVoiceCatalog = { voices: [], scenes: [] }

/** Loaded each time that the panel appears. */
export function useReadVoiceCatalog(): CatalogState {
  const { t } = useI18n()
  const latest = useLatest(t)
  const [state, setState] = useState<CatalogState>({ catalog: EMPTY, isLoading: true })
  useEffect(() => {
    let isLeft = false
    loadTtsVoices().then(
      ({ voices, scenes }) =>
        !isLeft && setState({ catalog: { voices: voices ?? [], scenes: scenes ?? [] }, isLoading: false }),
      (failure) => {
        if (isLeft) return
        const isMissing = /No static resource|tts\/voices/.test(coerceErrorText(failure))
        const reason = isMissing ? latest.current('ttsPanel.unavailable') : failureText(failure)
        setState({ catalog: EMPTY, isLoading: false, error: reason || latest.current('ttsPanel.loadVoicesFailed') })
      },
    )
    return () => {
      isLeft = true
    }
  }, [latest])
  return state
}
