import type { MixProject, TrackHeightMode } from '../../../common/records/mix-project'

/** In menu order. */
export const TRACK_HEIGHT_MODES: readonly TrackHeightMode[] = ['large', 'medium', 'small']
export const TRACK_HEIGHT_FACTORS: Readonly<Record<TrackHeightMode, number>> = { large: 1.4, medium: 1, small: 0.78 }
export const MIN_TRACK_HEIGHT = 18

/** Row heights at mode "medium". */
export const TRACK_HEIGHTS = {
  video: 42,
  edit: 54,
  sticker: 24,
  storyboard: 30,
  text: 24,
  voice: 34,
  compositeHeader: 49,
  music: 36,
  musicDropTarget: 56,
} as const
export const COMPOSITE_HEADER_HEIGHT = TRACK_HEIGHTS.compositeHeader

export const isTrackHeightMode = (value: unknown): value is TrackHeightMode =>
  TRACK_HEIGHT_MODES.includes(value as TrackHeightMode)

export const trackHeightModeOf = (project: Pick<MixProject, 'trackHeightMode'>): TrackHeightMode =>
  isTrackHeightMode(project.trackHeightMode) ? project.trackHeightMode : 'medium'

const scaled = (height: number, factor: number): number => Math.max(MIN_TRACK_HEIGHT, Math.round(height * factor))

export const scaledTrackHeight = (project: Pick<MixProject, 'trackHeightMode'>, baseHeight: number): number =>
  scaled(baseHeight, TRACK_HEIGHT_FACTORS[trackHeightModeOf(project)])

/** Changes the working copy; true when a height or the mode changed. */
export function applyTrackHeightMode(project: MixProject, mode: TrackHeightMode): boolean {
  const factor = TRACK_HEIGHT_FACTORS[mode] / TRACK_HEIGHT_FACTORS[trackHeightModeOf(project)]
  let changed = project.trackHeightMode !== mode
  for (const track of factor === 1 ? [] : project.tracks) {
    const height = scaled(track.height, factor)
    changed ||= height !== track.height
    track.height = height
  }
  project.trackHeightMode = mode
  return changed
}
