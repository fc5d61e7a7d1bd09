import { useEffect, useState } from 'react'
import { failureText } from '../../common/errors'
import type { UserVoice } from '../../common/records/voice'
import { useI18n } from '../i18n/locale'
import { placeOrder } from '../task-center/paid-order'
import { createUserVoiceFromFile, listUserVoices, onUserVoiceProgress, pickUserVoiceFile } from './user-voices'

export interface SampleFile {
  path: string
  name: string
}

/** The form behind a new cloned voice. After a failure it stays filled for another try. */
export function useVoiceClone(onCreated: (voice: UserVoice) => void) {
  const { t } = useI18n()
  const [name, setName] = useState('')
  const [file, setFile] = useState<SampleFile | null>(null)
  const [agreed, setAgreed] = useState(false)
  const [busy, setBusy] = useState(false)
  const [progress, setProgress] = useState({ percent: 0, label: '' })
  const [error, setError] = useState('')
  useEffect(() => onUserVoiceProgress(({ percent, label }) => setProgress({ percent, label })), [])

  /** What was wrong with the last one does not hold for this one. */
  const takeFile = (taken: SampleFile) => {
    setFile(taken)
    setError('')
  }
  const pickFile = async () => {
    try {
      const answer = await pickUserVoiceFile()
      if (!answer.ok) setError(answer.error || t('voiceClonePage.create.pickFailed'))
      else if (answer.file) takeFile(answer.file)
    } catch (failure) {
      setError(failureText(failure) || t('voiceClonePage.create.pickFailed'))
    }
  }

  const voiceName = name.trim()
  const canStart = !!file && voiceName !== '' && agreed && !busy
  const start = async () => {
    if (!canStart) return
    setBusy(true)
    setError('')
    setProgress({ percent: 0, label: '' })
    try {
      const voice = await placeOrder(
        async () => (await listUserVoices()).voices,
        ({ name }) => name === voiceName,
        async () => {
          const answer = await createUserVoiceFromFile({ path: file.path, name: voiceName })
          if (answer.ok) return answer.voice
          throw new Error(answer.error)
        },
      )
      onCreated(voice)
    } catch (failure) {
      setError(failureText(failure) || t('voiceClonePage.create.failed'))
    }
    setBusy(false)
  }

  return { name, setName, file, takeFile, agreed, setAgreed, busy, progress, error, canStart, pickFile, start }
}
