/*
 * Starts a dubbing job for a voice request, follows it, and hands its sources to the batch.
 * Progress goes to the shell at once, but the final report is held back until `tellEnd` is called
 * or the effect is cleaned up. Without a request that speaks, or without a project, the hook is
 * ready immediately.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import type { MixProject } from '../../../../common/records/mix-project'
import { arrangeProject, DEFAULT_ARRANGE_OPTIONS } from '../../../model/tidy/arrange'
import { uniqueSubtitleTexts } from '../../../model/variants/subtitle-texts'
import type { VoiceDubbingProgress, VoiceRequest } from '../../../shell/preview-tab'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { startDubbingJob, subscribeDubbingJob } from '../../../workbench/dubbing/dubbing-job'
import { buildDubbingRequests } from '../../../workbench/dubbing/dubbing-requests'
import type { BatchDubbing } from '../variants/make-batch'

export interface Dubbing {
  /** There is nothing to wait for, or no longer. */
  isReady: boolean
  /** Missing when nothing could be spoken. */
  spoken?: BatchDubbing
  /** Of what is under way. */
  progress?: VoiceDubbingProgress
  /** Tells the end of the voice-over to the shell, which waits for the films as well. */
  tellEnd: () => void
}

/**
 * Carries its request, so that a result can be matched with the one now asked for.
 */
interface Outcome {
  request?: VoiceRequest
  progress?: VoiceDubbingProgress
  spoken?: BatchDubbing
}

const speaks = ({ config }: VoiceRequest) => config.enabled && config.voiceIds.length > 0

/** Has the texts of the project spoken in the voices that the user chose. */
export function useDubbing(
  asked: VoiceRequest | undefined,
  project: MixProject | undefined,
  onProgress: (progress: VoiceDubbingProgress) => void,
): Dubbing {
  const { toast } = useToast()
  const request = asked && speaks(asked) ? asked : undefined
  const [outcome, setOutcome] = useState<Outcome>({})
  // The final report, until it is told. `tellEnd` clears it, so a second call reports nothing.
  const end = useRef<VoiceDubbingProgress>(undefined)
  const tellEnd = useCallback(() => {
    if (end.current) onProgress(end.current)
    end.current = undefined
  }, [onProgress])
  // Read through a ref, so that an edit of the project does not by itself run the effect again.
  const latestProject = useLatest(project)

  useEffect(() => {
    const { current: latest } = latestProject
    if (!request || !latest) return
    const key = `batch-voice-${request.id}`
    // The texts are taken from the tidied project, and the same project is passed on with the
    // sources, so both describe one state.
    const tidied = arrangeProject(latest, DEFAULT_ARRANGE_OPTIONS).project
    startDubbingJob(key, () => buildDubbingRequests(uniqueSubtitleTexts(tidied), request.config.voiceIds))
    const leave = subscribeDubbingJob(key, (progress, sources) => {
      if (progress.finished) end.current = progress
      else onProgress(progress)
      if (progress.finished && progress.error) toast(progress.error)
      setOutcome({ request, progress, spoken: sources && { request, sources, tidied } })
    })
    // Leaves the job first, then tells an end that was still held back, so the shell does not miss
    // it when the page goes.
    return () => {
      leave?.()
      tellEnd()
    }
  }, [request, latestProject, onProgress, tellEnd, toast])

  if (!request || !project) return { isReady: true, tellEnd }
  // After a change of request the state still holds the old outcome for a while. Comparing by
  // identity keeps it from making the new request look ready.
  const { progress, spoken } = outcome.request === request ? outcome : {}
  return { isReady: !!progress?.finished, progress, spoken, tellEnd }
}
