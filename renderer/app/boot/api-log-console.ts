import type { Bridge } from '../../../bridge/objects'
import type { ApiLogEntry } from '../../../common/records/core'

const isPresent = (value: unknown) => value !== undefined && value !== null

/** Without both a status of success and the backend's own code of success a call counts as failed. */
function isFailedCall({ status, code }: Partial<ApiLogEntry>): boolean {
  return !(typeof status === 'number' && status >= 200 && status < 300 && code === 200)
}

function describeCall({ method, url, status, code, msg, ms }: Partial<ApiLogEntry>): string {
  const parts = [
    method,
    url,
    isPresent(status) && `HTTP ${status}`,
    isPresent(code) && `code=${code}`,
    msg,
    isPresent(ms) && `${ms}ms`,
  ]
  return parts.filter(Boolean).join(' | ')
}

function printFailedCall(entry: Partial<ApiLogEntry>): void {
  if (!isFailedCall(entry)) return
  console.groupCollapsed(`[API] ${describeCall(entry)}`)
  if (isPresent(entry.request)) console.log('request →', entry.request)
  if (isPresent(entry.response)) console.log('response →', entry.response)
  console.groupEnd()
}

/** The backend is called by the main process, so the page's network panel shows nothing of it. */
export function printFailedCalls(): void {
  const { apiLog }: Partial<Bridge> = window
  apiLog?.onLog(printFailedCall)
}
