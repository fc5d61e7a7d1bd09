import { useCallback, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { type EasyMixPreviewSession, easyMixPreviewFingerprint } from '../document/preview-session'
import { type EasyMixReadiness, missingReadinessItems, READINESS_TEXTS } from '../document/readiness'
import type { EasyMixBatchPreview } from '../mounts'
import type { WizardStep } from './steps'

interface PreviewStartOptions {
  readiness: EasyMixReadiness
  /** The task can be worked on, and has its source video. */
  taskReady: boolean
  hasVoiceSource: boolean
  /** How many shots have no text at all. */
  silentShots: number
  preview: EasyMixBatchPreview
  buildSession: () => EasyMixPreviewSession | undefined
  flush: () => Promise<boolean>
}

/** Starts the batch preview when nothing is missing, and asks for a new one when its films are out of date. */
export function usePreviewStart(options: PreviewStartOptions) {
  const { t } = useI18n()
  const { toast } = useToast()
  const latest = useLatest(options)
  const [isDirty, setIsDirty] = useState(false)
  /** Of the state for which the user declined a new preview. */
  const dismissed = useRef('')

  const checkPreviewReadiness = useCallback(() => {
    const { readiness, taskReady, hasVoiceSource, silentShots } = latest.current
    const missing = missingReadinessItems(readiness).map((item) => t(READINESS_TEXTS[item]))
    const problem = () => {
      if (missing.length)
        return t('easyMix.toast.completeFirst', { items: missing.join(t('easyMix.toast.listSeparator')) })
      if (!taskReady) return t('easyMix.toast.taskNotReady')
      if (!hasVoiceSource) return t('easyMix.toast.pickVoice')
      return silentShots > 0 ? t('easyMix.toast.missingScript', { count: silentShots }) : ''
    }
    const text = problem()
    if (text) toast(text)
    return text === ''
  }, [latest, t, toast])

  const startEasyMixPreview = useCallback(async () => {
    if (!checkPreviewReadiness() || !(await latest.current.flush())) return
    const session = latest.current.buildSession()
    if (!session) return toast(t('easyMix.toast.taskNotReadyForPreview'))
    dismissed.current = ''
    await latest.current.preview.runPreview(session)
  }, [latest, checkPreviewReadiness, t, toast])

  /** For each change of the step. */
  const checkFreshness = useCallback(
    (from: WizardStep, to: WizardStep) => {
      const { preview, buildSession } = latest.current
      const { previewItems, lastPreviewFingerprint } = preview
      if (to !== 3 || from === 3 || !(previewItems.length || lastPreviewFingerprint)) return
      const session = buildSession()
      const fingerprint = session && easyMixPreviewFingerprint(session)
      if (fingerprint && fingerprint !== lastPreviewFingerprint && fingerprint !== dismissed.current) setIsDirty(true)
    },
    [latest],
  )
  const dismiss = useCallback(() => {
    const session = latest.current.buildSession()
    if (session) dismissed.current = easyMixPreviewFingerprint(session)
    setIsDirty(false)
  }, [latest])
  const confirm = useCallback(() => {
    setIsDirty(false)
    void startEasyMixPreview()
  }, [startEasyMixPreview])
  return { isDirty, dismiss, confirm, checkFreshness, startEasyMixPreview }
}
