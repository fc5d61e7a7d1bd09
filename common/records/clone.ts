// Viral replicate: a reference video made anew with the user's own pictures, voice and music.
import type { CloudItem } from './cloud'
import type { FileRecord } from './remix'

export interface CloneModel {
  name: string
  modelCode: string
  providerCode: string
  prices: { resolution: string; supported: 0 | 1 }[]
}
export interface CloneCreateRequest {
  catalogId: number
  prompt: string
  modelCode: string
  providerCode?: string
  ratio: string
  resolution: string
  sourceSegmentCloudFileIds: number[]
  originAudioCloudFileId?: number
  sourceCloudFileId?: number
  audio: boolean
  media: { slotCode: string; cloudFileId: number }[]
  userVoiceId?: number
  voiceCloudFileId?: number
  bgmCloudFileId?: number
}
export interface ClonePlayback {
  voiceVolume: number
  bgmVolume: number
  bgmStart: number
}
export interface CloneTask {
  id: number
  /** 0 and 1 running, 2 done, 3 failed. */
  taskStatus: 0 | 1 | 2 | 3
  createTime: string
  updateTime?: string
  duration?: number
  prompt?: string
  ratio?: string
  modelCode?: string
  resolution?: string
  audio?: 0 | 1
  catalogId?: number
  projectId?: number
  projectName?: string
  catalogName?: string
  inputSnapshot?: string
  coverUrl?: string
  media?: { slotCode: string; sortOrder?: number; file?: FileRecord }[]
  sourceSegments?: { file?: FileRecord }[]
  sourceOrigin?: { file?: FileRecord }
  voiceFile?: FileRecord
  bgmFile?: FileRecord
  resultUrl?: string
  resultFile?: FileRecord
  voiceAudioUrl?: string
  originAudioUrl?: string
  originVocalUrl?: string
  originAccompUrl?: string
  playbackJson?: string
}
export interface TaskListQuery {
  size?: number
  page?: number
  sortField?: 'createTime' | 'updateTime'
  recycled?: boolean
  projectId?: number
}
export interface CloneSplitRequest {
  parentId: number
  localPath?: string
  url?: string
  prepareOriginAudio?: boolean
}
export interface CloneSplitResult {
  items: CloudItem[]
  sourceName: string
  duration: number
  originAudioId: number
}
export interface CloneTrackRequest {
  parentId: number
  kind: 'voice' | 'bgm'
  sourcePath?: string
  url?: string
}
export interface CloneMixRequest {
  videoUrl: string
  filename?: string
  durationSec: number
  /** `name` is what the user calls the file. */
  tracks: { url: string; name?: string; gain: number; startSec: number }[]
  /** The file is for the program's next step: nobody is asked for its place, and it is gone after the next start. */
  passing?: boolean
}
