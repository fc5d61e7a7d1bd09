import { type ExportContentMetrics, resolveExportContentMetrics } from '../../../common/export-settings'
import type { RenderProfile } from './profiles'

/** A film's frame, with the column that the design frame takes in it, and its length in seconds. */
export interface Stage extends ExportContentMetrics {
  profile: RenderProfile
  duration: number
}

export const stageOf = (profile: RenderProfile, duration: number): Stage => ({
  ...resolveExportContentMetrics(profile),
  profile,
  duration,
})
