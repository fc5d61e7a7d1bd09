import type { MixProject, StickerStyle, TextStyle, VideoAdjust, VideoTransform } from '../../common/records/mix-project'

/** A place on the timeline, in seconds. */
export interface PlaybackSpan {
  timelineStart: number
  timelineDuration: number
}

export interface PlaybackVideoClip extends PlaybackSpan {
  id: string
  assetId: string
  /** What the user knows it by. */
  name?: string
  file: string
  cover?: string
  sourceStart: number
  sourceDuration: number
  speed: number
  muted: boolean
  /** 100 is the file's own. */
  volume: number
  videoAdjust?: VideoAdjust
  videoTransform?: VideoTransform
}

export interface PlaybackTextClip extends PlaybackSpan {
  id: string
  text: string
  style?: TextStyle
  voiceGroupId?: string
  /** False when another voice group of its slot, or another text group, is on show. */
  active: boolean
  textHidden: boolean
  /** Lies in the composite group, above the whole film. */
  composite: boolean
}

export interface PlaybackStickerClip extends PlaybackSpan {
  id: string
  url: string
  previewUrl?: string
  style?: StickerStyle
  selected: boolean
  composite: boolean
}

export interface PlaybackMusicClip extends PlaybackSpan {
  id: string
  materialId?: string
  trackId: string
  file: string
  sourceStart: number
  sourceDuration: number
  muted: boolean
  volume: number
  speed: number
}

export interface PlaybackVoiceClip extends PlaybackSpan {
  id: string
  materialId?: string
  /** Path of the copy on this machine when there is one, else the remote address. */
  file: string
  remoteFile?: string
  volume: number
  speed: number
  sourceStart: number
}

/** What a project shows and sounds like; the timeline sends a new one after every change. Times in seconds. */
export interface PlaybackSnapshot {
  project: MixProject
  /** Frames per second. */
  frameRate: number
  playhead: number
  duration: number
  /** Playback begins here again after the end. */
  playbackLoopStart?: number
  videoClips: readonly PlaybackVideoClip[]
  compositeVideoClips: readonly PlaybackVideoClip[]
  /** The clips that follow each other as the picture. */
  playbackVideoClipIds: readonly string[]
  activeVideoClipId?: string
  textClips: readonly PlaybackTextClip[]
  stickerClips: readonly PlaybackStickerClip[]
  bgmClips: readonly PlaybackMusicClip[]
  activeBgmTrackId?: string
  voiceClips: readonly PlaybackVoiceClip[]
  selectedClipCount: number
}
