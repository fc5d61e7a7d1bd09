import { useEffect, useState } from 'react'
import { coerceErrorText, failureText } from '../../../../common/errors'
import type { TtsVoiceCatalog } from '../../../../common/records/voice'
import { useI18n } from '../../../i18n/locale'
import type { Retry } from '../../../ui/kit/use-retry-while-seen'
import { useLatest } from '../../../ui/use-latest'
import { loadTtsVoices } from '../../../voice/tts-client'

interface CatalogState {
  catalog: TtsVoiceCatalog
  isLoading: boolean
  error?: string
}

const LOADING: CatalogState = { catalog: { voices: [], scenes: [] }, isLoading: true }

/** Loaded each time that the panel appears. */
export function useReadVoiceCatalog(): CatalogState & { retry: Retry } {
  const { t } = useI18n()
  const latest = useLatest(t)
  const [state, setState] = useState(LOADING)
  const [attempt, setAttempt] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks anew
  useEffect(() => {
    let isLeft = false
    loadTtsVoices().then(
      ({ voices, scenes }) =>
        !isLeft && setState({ catalog: { voices: voices ?? [], scenes: scenes ?? [] }, isLoading: false }),
      (failure) => {
        if (isLeft) return
        const isMissing = /No static resource|tts\/voices/.test(coerceErrorText(failure))
        const reason = isMissing ? latest.current('ttsPanel.unavailable') : failureText(failure)
        setState({ ...LOADING, isLoading: false, error: reason || latest.current('ttsPanel.loadVoicesFailed') })
      },
    )
    return () => {
      isLeft = true
    }
  }, [latest, attempt])
  const retry = (quietly: boolean) => {
    if (!quietly) setState(LOADING)
    setAttempt(attempt + 1)
  }
  return { ...state, retry }
}
