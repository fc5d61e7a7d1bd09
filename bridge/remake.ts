/*
 * Runs and cancels a remake; progress arrives by push, while the result or the user's error text
 * comes from run itself.
 */
import type { PhaseProgress } from '../common/records/core'
import type { RemakeResult, RemakeSource } from '../common/records/remix'
import { plain, push, unwrapped } from './member'

export const remake = {
  run: unwrapped<(source: RemakeSource) => RemakeResult>('remake:run'),
  cancel: plain<() => { ok: true }>('remake:cancel'),
  onProgress: push<PhaseProgress>('remake:progress'),
}
