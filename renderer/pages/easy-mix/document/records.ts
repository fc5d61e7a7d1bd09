// What the user chose for a task besides its script: as the page holds it, and as it is stored with the task.
import type { EasyMixLocalVideo as PreparedVideo } from '../../../../common/records/cloud'

/** A video that variants may use for a shot. Only files of this machine know their size. */
export interface EasyMixLocalVideo extends Omit<PreparedVideo, 'width' | 'height'> {
  width?: number
  height?: number
  /** Still being prepared. */
  loading?: boolean
}

export interface EasyMixClonedVoice {
  id: string
  name: string
  userVoiceId?: number
  /** Reference audio in the object storage; empty when there is none. */
  ossKey: string
  previewUrl: string
  path?: string
  durationSeconds?: number
}

export type EasyMixBgmSource = 'catalog' | 'local'

export interface EasyMixBgm {
  id: string
  name: string
  url: string
  durationSeconds: number
  coverUrl?: string
  path?: string
  source?: EasyMixBgmSource
}

export interface EasyMixSelection {
  localByShot: Readonly<Record<string, readonly EasyMixLocalVideo[]>>
  selectedVoiceIds: readonly number[]
  clonedVoices: readonly EasyMixClonedVoice[]
  selectedCloneVoiceIds: readonly string[]
  selectedBgmIds: readonly string[]
  selectedBgmById: Readonly<Record<string, EasyMixBgm>>
  useOriginalVideoByShot: Readonly<Record<string, true>>
}

export const EMPTY_SELECTION: EasyMixSelection = {
  localByShot: {},
  selectedVoiceIds: [],
  clonedVoices: [],
  selectedCloneVoiceIds: [],
  selectedBgmIds: [],
  selectedBgmById: {},
  useOriginalVideoByShot: {},
}

export interface EasyMixVideoEntry {
  id: string
  source: 'cloud' | 'local'
  cloudFileId?: number
  path?: string
  name: string
  durationSeconds: number
}

export type StoredVideos = Record<string, readonly EasyMixVideoEntry[]>

export interface EasyMixClonedVoiceEntry {
  id: string
  name: string
  userVoiceId?: number
  ossKey: string
  durationSeconds?: number
  path?: string
}

export interface EasyMixBgmEntry {
  id: string
  source: EasyMixBgmSource
  name: string
  durationSeconds: number
  url?: string
  coverUrl?: string
  path?: string
}

export interface EasyMixDocument {
  videosByShot: StoredVideos
  voices: {
    catalogVoiceIds: number[]
    cloned: EasyMixClonedVoiceEntry[]
    /** Older documents lack it: every cloned voice is chosen then. */
    selectedCloneIds?: string[]
  }
  bgms: EasyMixBgmEntry[]
  useOriginalVideoByShot?: Record<string, true>
}

export const isHttpUrl = (text: string): boolean => /^https?:\/\//i.test(text.trim())
export const isNumericId = (text: string): boolean => /^\d+$/.test(text.trim())

/** Addresses of registered media end with the application; only a path finds the file again. */
export function isLocalFilePath(text: string | undefined): text is string {
  const path = text?.trim() ?? ''
  return !isHttpUrl(path) && !path.startsWith('quorix-easy://') && (path.startsWith('/') || /^[a-z]:[\\/]/i.test(path))
}

export const easyMixAssetSource = ({ id, path }: Pick<EasyMixLocalVideo, 'id' | 'path'>): 'cloud' | 'local' =>
  isNumericId(id) && !isLocalFilePath(path) ? 'cloud' : 'local'

/** One that variants can use. */
export const isPlayableLocalVideo = ({
  loading,
  playUrl,
  durationSeconds,
}: Pick<EasyMixLocalVideo, 'loading' | 'playUrl' | 'durationSeconds'>): boolean =>
  loading !== true && playUrl !== '' && durationSeconds > 0
