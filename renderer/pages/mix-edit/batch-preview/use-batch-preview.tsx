import { useCallback, useMemo, useState } from 'react'
import type { MixProject } from '../../../../common/records/mix-project'
import { useI18n } from '../../../i18n/locale'
import { dominantVoiceSpeed } from '../../../model/commands/voice-queries'
import { countPreviewCombinations } from '../../../model/variants/counts'
import type { BatchVoiceRequest } from '../../../shell/preview-tab'
import { useToast } from '../../../ui/toast/toast'
import { exportRefusal } from '../export-gate'
import type { EditorSession } from '../session/editor-session'
import { type BatchPreviewChoice, voiceRequestOf } from './batch-preview-choice'
import { BatchPreviewDialog } from './batch-preview-dialog'

type OnPreview = (project: MixProject, variantCount: number, voices: BatchVoiceRequest, taskId?: number) => void

/** The way from the timeline to its variants. */
export function useBatchPreview(session: EditorSession, taskId: number | undefined, onPreview: OnPreview) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [lastChoice, setLastChoice] = useState<BatchPreviewChoice>()
  const [project, setProject] = useState<MixProject>()

  const exportGate = useCallback(() => {
    const { project } = session
    if (!project) return toast(t('mixEdit.toast.timelineInit'))
    session.playback.pauseAtPlayhead()
    const refusal = exportRefusal(project, t)
    if (refusal) toast(refusal)
    else setProject(project)
  }, [session, t, toast])

  const dialog = useMemo(() => {
    if (!project) return null
    const confirm = (choice: BatchPreviewChoice) => {
      setLastChoice(choice)
      setProject(undefined)
      onPreview(session.project ?? project, choice.variantCount, voiceRequestOf(choice), taskId)
    }
    return (
      <BatchPreviewDialog
        open
        maxVariantCount={countPreviewCombinations(project)}
        defaults={lastChoice}
        trackSpeed={dominantVoiceSpeed(project)}
        onClose={() => setProject(undefined)}
        onConfirm={confirm}
      />
    )
  }, [project, lastChoice, session, taskId, onPreview])
  return { exportGate, dialog }
}
