// The user's cloned voices. Older clients lack the bridge object for them.
import type { Bridge } from '../../bridge/objects'
import type { PhaseProgress } from '../../common/records/core'
import type { UserVoice } from '../../common/records/voice'

type UserVoiceBridge = Bridge['userVoice']

function bridge(): UserVoiceBridge {
  const { userVoice }: Partial<Bridge> = window
  if (!userVoice) throw new Error('当前客户端版本不支持声音克隆')
  return userVoice
}

export const listUserVoices = async (keyword = '') => bridge().list({ keyword })
export const previewUserVoice = async (id: number, text: string) => bridge().preview({ id, text })
export const removeUserVoice = async (id: number): Promise<void> => void (await bridge().remove(id))
export const createUserVoiceFromFile = async (file: { path: string; name: string }) => bridge().createFromFile(file)
export const pickUserVoiceFile = async () => bridge().pickFile()
export const saveUserVoiceAudio = async (url: string, fileName: string) => bridge().saveAudio({ url, fileName })

/** Answers the function that ends it. Without the bridge nothing ever comes. */
export function onUserVoiceProgress(listener: (progress: PhaseProgress) => void): () => void {
  const { userVoice }: Partial<Bridge> = window
  return userVoice?.onProgress(listener) ?? (() => {})
}

type Status = Pick<UserVoice, 'status' | 'previewTtsStatus'>

export const isUserVoiceReady = (voice: Status | null | undefined): boolean => voice?.status === 1

/** Still being cloned, or without its sample. */
export const isUserVoicePending = (voice: Status | null | undefined): boolean =>
  voice?.status === 0 || (voice?.status === 1 && voice.previewTtsStatus === 0)

export function userVoiceStatusLabel(voice: Status): '克隆失败' | '配音中' | '试听失败' | '' {
  if (voice.status === 2) return '克隆失败'
  if (isUserVoicePending(voice)) return '配音中'
  return voice.previewTtsStatus === 2 ? '试听失败' : ''
}

export const VOICE_CLONE_GUIDE_KEYS = [
  'voiceClonePage.train.line1',
  'voiceClonePage.train.line2',
  'voiceClonePage.train.line3',
  'voiceClonePage.train.line4',
  'voiceClonePage.train.line5',
] as const
