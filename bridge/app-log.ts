import type { Answer } from '../common/records/compose'
import type { RendererErrorReport } from '../common/records/core'
import { message, record } from './member'

export const appLog = {
  openDir: record<() => Answer<object>>('app-log:openDir'),
  reportError: message<RendererErrorReport>('app-log:renderer-error'),
}
