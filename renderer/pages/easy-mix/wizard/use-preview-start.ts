import { useCallback, useRef, useState } from 'react'
import { useI18n } from '../../../i18n/locale'
import { useToast } from '../../../ui/toast/toast'
import { useLatest } from '../../../ui/use-latest'
import { type EasyMixPreviewSession, easyMixPreviewFingerprint } from '../document/preview-session'
import { type EasyMixReadiness, missingReadinessItems, missingText, READINESS_ITEMS } from '../document/readiness'
import type { TaskVariants } from '../variants/task-variants'
import type { WizardStep } from './steps'

interface PreviewStartOptions {
  readiness: EasyMixReadiness
  /** The task can be worked on, and has its source video. */
  taskReady: boolean
  hasVoiceSource: boolean
  /** How many shots have no text at all. */
  silentShots: number
  variants: TaskVariants
  buildSession: () => EasyMixPreviewSession | undefined
  flush: () => Promise<boolean>
}

/** Starts the batch preview when nothing is missing, and asks for a new one when its variants are out of date. */
export function usePreviewStart(options: PreviewStartOptions) {
  const { t } = useI18n()
  const { toast } = useToast()
  const latest = useLatest(options)
  const [isDirty, setIsDirty] = useState(false)
  /** Of the state for which the user declined a new preview. */
  const dismissed = useRef('')

  const checkPreviewReadiness = useCallback(() => {
    const { readiness, taskReady, hasVoiceSource, silentShots } = latest.current
    const missing = missingText(readiness, silentShots, READINESS_ITEMS)
    const problem = () => {
      if (missingReadinessItems(readiness).length) return missing
      if (!taskReady) return t('easyMix.toast.taskNotReady')
      return hasVoiceSource ? missing : t('easyMix.toast.pickVoice')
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
    await latest.current.variants.preview(session)
  }, [latest, checkPreviewReadiness, t, toast])

  /** For each change of the step. */
  const checkFreshness = useCallback(
    (from: WizardStep, to: WizardStep) => {
      const { variants, buildSession } = latest.current
      const { previewItems, lastPreviewFingerprint } = variants.state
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
