import type { MixProject, MixTrack } from '../../../common/records/mix-project'
import { clipEnd } from './lookup'
import { secondsToTicks, ticksToPixels } from './time'
import { isFreeTextTrack } from './track-rules'

export const MIN_PIXELS_PER_SECOND = 1
export const MAX_PIXELS_PER_SECOND = 600
export const ZOOM_IN_FACTOR = 1.33
export const ZOOM_OUT_FACTOR = 1.85
export const WHEEL_ZOOM_FACTOR = 1.16

export const TRACK_HEADER_WIDTH = 174
/** Where tick 0 stands inside the scroll area. */
export const TIMELINE_LEFT_INSET = 6
export const TRACK_AREA_BOTTOM_PADDING = 80
export const MIN_CONTENT_SECONDS = 60
export const TRACK_GAP_SMALL = 2
export const TRACK_GAP_AFTER_COMPOSITE = 8
export const FRAME_STRIP_MIN_THUMB_PX = 30

export function contentEndTicks(project: MixProject): number {
  let end = project.duration
  for (const track of project.tracks) for (const clip of track.clips) end = Math.max(end, clipEnd(clip))
  return end
}

/** Scrollable width: the content and some room behind it to drop clips into. */
export function timelineContentWidth(project: MixProject, pixelsPerSecond: number, minimumWidth = 0): number {
  const content = Math.max(contentEndTicks(project), secondsToTicks(MIN_CONTENT_SECONDS))
  const room = Math.max(240, Math.round(6 * pixelsPerSecond))
  return Math.max(1000, minimumWidth, ticksToPixels(content, pixelsPerSecond) + room)
}

export function trackGapBefore(tracks: readonly MixTrack[], index: number): number {
  const track = tracks[index]
  const above = tracks[index - 1]
  if (!track || !above) return 0
  if (track.kind === 'bgm' && above.compositeRole) return TRACK_GAP_AFTER_COMPOSITE
  const isBelowVoice = above.kind === 'voice'
  if (isFreeTextTrack(track) && isBelowVoice) return TRACK_GAP_SMALL
  return track.kind === 'bgm' && (isBelowVoice || isFreeTextTrack(above)) ? TRACK_GAP_SMALL : 0
}

/** How a clip shows its speed, such as "1.3". */
export const formatSpeedLabel = (speed: number): string => String(Math.round(speed * 100) / 100)
