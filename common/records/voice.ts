/** A voice that the user cloned. Status: 0 cloning, 1 ready, 2 failed. */
export interface UserVoice {
  id: number
  name: string
  status: 0 | 1 | 2
  statusLabel?: string
  failReason?: string
  previewText?: string
  /** 0 pending, 2 failed, anything else done. */
  previewTtsStatus?: number
  previewAudioUrl?: string
  createTime?: string
  updateTime?: string
}

/** Scenes group the voices of the catalogue. Their names are the same in both languages of the interface. */
export const VOICE_SCENE_NAMES: Readonly<Record<number, string>> = {
  1: '社交陪伴',
  2: '童声',
  3: '客服',
  4: '语音助手',
  5: '有声书',
  6: '短视频配音',
  7: '直播带货',
  8: '新闻播报',
  9: '方言',
  10: '出海营销',
}

export interface TtsVoice {
  voiceId: number
  voiceName: string
  previewUrl?: string
  scene: number
  sceneName: string
  scenes?: number[]
  sceneNames?: string[]
  languages?: string[]
}
export interface TtsVoiceCatalog {
  voices: TtsVoice[]
  scenes: { scene: number; sceneName: string }[]
}

/** One sentence to speak, with exactly one source of the voice. */
export interface TtsRequestItem {
  clientUuid: string
  text: string
  userVoiceId?: number
  ossKey?: string
  voiceId?: number
}
export interface TtsBatchRequest {
  items: TtsRequestItem[]
  persist: 0 | 1
}

/** A sentence's state after normalising. Status: 0 pending, 1 done, 2 failed. */
export interface TtsBatchItem {
  clientUuid: string
  ttsId: number
  voiceId: number
  userVoiceId?: number
  sourceText: string
  ttsStatus: number
  audioUrl: string
  audioExpireTime: string
}
