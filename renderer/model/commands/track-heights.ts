import type { MixProject, TrackHeightMode } from '../../../common/records/mix-project'
import { edit } from '../document/edit'
import { applyTrackHeightMode, trackHeightModeOf } from '../document/track-height'

export const setTrackHeightMode = (project: MixProject, mode: TrackHeightMode): MixProject =>
  trackHeightModeOf(project) === mode ? project : edit(project, (draft) => applyTrackHeightMode(draft, mode))
