import { useEffect, useRef, useState } from 'react'
import { extractErrorText, toUserFacingErrorMessage } from '../../../common/errors'
import type { UserVoice } from '../../../common/records/voice'
import { useI18n } from '../../i18n/locale'
import { useStore } from '../../ui/store'
import { useToast } from '../../ui/toast/toast'
import { listUserVoices, previewUserVoice, saveUserVoiceAudio } from '../../voice/user-voices'
import type { SampleSound } from './sample-sound'

const reasonOf = (failure: unknown, otherwise: string) => toUserFacingErrorMessage(extractErrorText(failure), otherwise)

/** One opening of the preview: a text, and the sound of the voice that reads it. */
export function useVoicePreview(voice: UserVoice, sound: SampleSound, onChanged: (voice: UserVoice) => void) {
  const { t } = useI18n()
  const { toast } = useToast()
  const [text, setText] = useState(voice.previewText ?? '')
  const [audioUrl, setAudioUrl] = useState('')
  const [isSynthesizing, setSynthesizing] = useState(false)
  const [isSaving, setSaving] = useState(false)
  const [synthesisError, setSynthesisError] = useState('')
  const hasFailedToPlay = useStore(sound, ({ hasFailed }) => hasFailed)
  const opened = useRef<string>(undefined)

  const open = (url: string, playsAtOnce: boolean) => {
    opened.current = url
    setAudioUrl(url)
    sound.open(url, playsAtOnce)
  }
  const { previewAudioUrl = '' } = voice
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another address opens another sound
  useEffect(() => {
    if (previewAudioUrl && previewAudioUrl !== opened.current) open(previewAudioUrl, false)
  }, [previewAudioUrl])
  useEffect(
    () => () => {
      opened.current = undefined
      sound.close()
    },
    [sound],
  )
  const isOpen = useIsMounted()

  const synthesize = async () => {
    setSynthesizing(true)
    setSynthesisError('')
    try {
      const answer = await previewUserVoice(voice.id, text.trim())
      if (isOpen.current) {
        open(answer.voice.previewAudioUrl ?? '', true)
        toast(t('voiceClonePage.preview.success'), { tone: 'success' })
      }
      onChanged(answer.voice)
    } catch (failure) {
      setSynthesisError(reasonOf(failure, t('voiceClonePage.preview.failed')))
    }
    setSynthesizing(false)
  }
  const listen = () => {
    if (isSynthesizing) return
    if (!text.trim()) toast(t('voiceClonePage.preview.emptyText'))
    else if (audioUrl && text.trim() === voice.previewText?.trim()) sound.toggle()
    else void synthesize()
  }

  /** Addresses of sounds run out, so the newest one is asked for. */
  const freshUrl = async () => {
    const { voices } = await listUserVoices().catch(() => ({ voices: [] as UserVoice[] }))
    return voices.find(({ id }) => id === voice.id)?.previewAudioUrl || audioUrl
  }
  const download = async () => {
    setSaving(true)
    try {
      await saveUserVoiceAudio(await freshUrl(), t('voiceClonePage.preview.fileName', { name: voice.name }))
    } catch (failure) {
      toast(reasonOf(failure, t('voiceClonePage.preview.downloadFailed')), { tone: 'error' })
    }
    setSaving(false)
  }

  return {
    text,
    setText,
    isEdited: text !== (voice.previewText ?? ''),
    hasAudio: audioUrl !== '',
    isSynthesizing,
    isSaving,
    error: synthesisError || (hasFailedToPlay ? t('voiceClonePage.preview.playFailed') : ''),
    listen,
    download: () => void download(),
  }
}

function useIsMounted() {
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])
  return isMounted
}
