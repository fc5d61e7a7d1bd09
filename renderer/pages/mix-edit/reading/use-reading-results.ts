import { useMemo } from 'react'
import { useI18n } from '../../../i18n/locale'
import type { TimelineResultCallbacks } from '../../../timeline/timeline-contract'
import { useToast } from '../../../ui/toast/toast'

/** The timeline's answers to new voices. */
export function useReadingResults(): Pick<TimelineResultCallbacks, 'onVoiceRedubResult' | 'onVoiceTtsImportResult'> {
  const { t } = useI18n()
  const { toast } = useToast()
  return useMemo(
    () => ({
      onVoiceRedubResult: (changed) => toast(t(changed ? 'mixEdit.toast.voiceReplaced' : 'mixEdit.toast.noVoiceGroup')),
      onVoiceTtsImportResult: (_mode, changed) =>
        toast(t(changed ? 'mixEdit.toast.voiceWritten' : 'mixEdit.toast.noVoiceContent')),
    }),
    [t, toast],
  )
}
