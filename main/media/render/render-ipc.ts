/*
 * Connects the rendering requests of the `timeline` object with the functions that carry them out;
 * the work itself is done elsewhere.
 */
import { objects } from '../../../bridge/objects'
import { handle } from '../../core/channels'
import { cancelJob, composeBatch, exportCompositions } from './compose-jobs'
import { exportComposition } from './export-one'

const { timeline } = objects

/** The requests of the `timeline` object that render. */
export function registerRenderRequests(): void {
  handle(timeline.exportCompositions, exportCompositions)
  handle(timeline.exportComposition, exportComposition)
  handle(timeline.composeBatch, composeBatch)
  // A cancel request without a body reaches `cancelJob` as undefined.
  handle(timeline.composeCancel, (_page, request) => cancelJob(request?.jobId))
}
