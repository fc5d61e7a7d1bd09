import type { ContentRect } from '../../../common/frame-layout'
import type { StickerStyle, VideoTransform } from '../../../common/records/mix-project'
import type { KeywordPaint } from '../../../common/records/variant'
import type {
  PlaybackMusicClip,
  PlaybackStickerClip,
  PlaybackTextClip,
  PlaybackVideoClip,
  PlaybackVoiceClip,
} from '../playback-snapshot'
import type { PreviewMaterial, PreviewSeekRequest, PreviewTransition, SelectedVideoFrame } from '../preview-material'

/** The timeline as the preview plays it; times in seconds. */
export interface TimelineContent {
  timelineDuration?: number
  /** Frames per second. */
  timelineFrameRate?: number
  /** Where playback begins again after the end. */
  timelineLoopStart?: number
  timelineVideoClips?: readonly PlaybackVideoClip[]
  /** The clips that follow each other as the picture; all when absent. */
  playbackVideoClipIds?: readonly string[]
  activeTimelineVideoClipId?: string
  timelineCompositeVideoClips?: readonly PlaybackVideoClip[]
  timelineTransitions?: readonly PreviewTransition[]
  bgmClips?: readonly PlaybackMusicClip[]
  /** The one music track that sounds. */
  activeBgmTrackId?: string
  timelineVoiceClips?: readonly PlaybackVoiceClip[]
}

export interface TimelineOverlays {
  timelineTextClips?: readonly PlaybackTextClip[]
  /** Given while keywords are highlighted. */
  subtitleKeywordPaint?: KeywordPaint
  timelineStickerClips?: readonly PlaybackStickerClip[]
  selectedVideoFrame?: SelectedVideoFrame
  selectedTimelineTextClipId?: string
}

/** What the user changes on the picture. A gesture lies between its start and its end. */
export interface OverlayCallbacks {
  onActivateVideoClip?: (clipId: string) => void
  onVideoFrameChange?: (patch: Partial<VideoTransform>) => void
  onSelectTimelineTextClip?: (clipId: string) => void
  onTimelineTextPositionChange?: (clipId: string, positionX: number, positionY: number) => void
  onTimelineTextBoxChange?: (
    clipId: string,
    boxScaleX: number,
    boxScaleY: number,
    fontSize: number,
    scale: number,
  ) => void
  /** Texts can be turned only where this is given. */
  onTimelineTextRotationChange?: (clipId: string, rotation: number) => void
  onSelectTimelineStickerClip?: (clipId: string) => void
  onTimelineStickerStyleChange?: (clipId: string, patch: Partial<StickerStyle>) => void
  onEditGestureStart?: () => void
  onEditGestureEnd?: () => void
}

export interface MixPreviewPanelProps extends TimelineContent, TimelineOverlays, OverlayCallbacks {
  playbackMode?: 'timeline' | 'library'
  /** Plays in library mode. */
  video?: PreviewMaterial | null
  timelineTime?: number
  seekRequest?: PreviewSeekRequest
  /** Each rise plays or pauses. */
  playbackToggleRequest?: number
  /** Id of an aspect preset; the panel keeps its own choice without it. */
  canvasRatio?: string
  /** Where the panel lies in the page, in pixels. */
  layoutFrame?: ContentRect
  floating?: boolean
  onTimelineTimeChange?: (seconds: number, forced: boolean) => void
  onTimelineSeek?: (seconds: number, pause: boolean) => void
  onCurrentTimeChange?: (seconds: number) => void
  onVideoLoadingChange?: (isLoading: boolean) => void
  onCanvasRatioChange?: (ratio: string) => void
}
