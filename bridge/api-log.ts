import type { ApiLogEntry } from '../common/records/core'
import { push } from './member'

export const apiLog = { onLog: push<ApiLogEntry>('api:log') }
