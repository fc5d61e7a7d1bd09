import type { LocalFile } from '../common/records/cloud'
import type { LogLine, PhaseProgress } from '../common/records/core'
import type { SmartParseRequest, SmartParseResult } from '../common/records/remix'
import { lastingPush, plain, unwrapped } from './member'

export const smartParse = {
  run: unwrapped<(request: SmartParseRequest) => SmartParseResult>('smart-parse:run'),
  pickLocal: plain<() => LocalFile | null>('smart-parse:pick-local'),
  refreshCookie: plain<() => { file: string; refreshed: boolean; cookieCount: number }>('smart-parse:refresh-cookie'),
  onLog: lastingPush<LogLine>('smart-parse:log'),
  onProgress: lastingPush<PhaseProgress>('smart-parse:progress'),
}
