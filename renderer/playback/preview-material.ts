import type { TransitionType, VideoTransform } from '../../common/records/mix-project'

/** A single material that the preview plays in place of the timeline. */
export interface PreviewMaterial {
  id: string
  name: string
  file: string
  cover?: string
  muted?: boolean
  sourceClipId?: string
  /** Seconds of the material. */
  initialTime?: number
  playbackEndTime?: number
}

/** One order to seek; each id is carried out once for each mode, and only in its own. */
export interface PreviewSeekRequest {
  requestId: number
  seconds: number
  pause?: boolean
  mode?: 'timeline' | 'library'
}

/** Begins with the incoming slot. */
export interface PreviewTransition {
  startSeconds: number
  durationSeconds: number
  type: TransitionType
}

export interface SelectedVideoFrame {
  clipId: string
  transform: VideoTransform
}
