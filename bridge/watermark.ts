import type { LogLine, PhaseProgress } from '../common/records/core'
import type { WatermarkResult } from '../common/records/remix'
import { push, unwrapped } from './member'

export const watermark = {
  run: unwrapped<(request: { url: string }) => WatermarkResult>('watermark:run'),
  onLog: push<LogLine>('watermark:log'),
  onProgress: push<PhaseProgress>('watermark:progress'),
}
