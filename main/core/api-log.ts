// Records the backend calls that write. Failed ones also reach the developer: on the console and in the pages.
import { objects } from '../../bridge/objects'
import type { ApiLogEntry } from '../../common/records/core'
import { localTime, writeAppLog } from './app-log'
import { broadcast } from './channels'
import { desktop } from './desktop'
import { redactPayload, redactValue, truncateForLog } from './log-payload'

const API_LOG_METHODS = new Set(['POST', 'PUT', 'PATCH', 'DELETE'])
/** The timeline autosave runs every few seconds. */
const API_LOG_SKIP_PATHS = ['/api/remix/task/*/edit']

export function emitApiLog(entry: ApiLogEntry): void {
  // Long listings are read all the time; cleaning what nobody records would slow them.
  if (!shouldLogApiToFile(entry.method, entry.url)) return
  const { request, response } = entry
  logApi({
    ...entry,
    url: redactQuery(entry.url),
    request: request === undefined || request === null ? request : truncateForLog(redactPayload(request)),
    response: response === undefined || response === null ? response : truncateForLog(redactPayload(response)),
  })
}

/** The payload's rule for the values of a query; the rest of the address stays as it is. */
function redactQuery(url: string): string {
  const start = url.indexOf('?') + 1
  if (!start) return url
  const shown = url
    .slice(start)
    .split('&')
    .map((pair) => {
      const [[key, value] = ['', '']] = new URLSearchParams(pair)
      const redacted = redactValue(key, value)
      return redacted === value ? pair : `${pair.slice(0, pair.indexOf('='))}=${encodeURIComponent(String(redacted))}`
    })
  return url.slice(0, start) + shown.join('&')
}

function logApi(entry: ApiLogEntry): void {
  const { method, status, code, msg, ms, request: req, response: res } = entry
  const path = toApiLogPath(entry.url)
  writeAppLog({ kind: 'api', method, path, status, code, msg, ms, req, res })
  if (!isApiLogError(entry)) return
  if (!desktop().packaged || process.env.QUORIX_API_LOG === '1') printFailure(path, entry)
  broadcast(objects.apiLog.onLog, entry)
}

export function shouldLogApiToFile(method: string, url: string): boolean {
  const segments = withoutOrigin(url).replace(/\?.*/, '').split('/')
  const skipped = API_LOG_SKIP_PATHS.map((pattern) => pattern.split('/')).some(
    (pattern) =>
      pattern.length === segments.length && pattern.every((part, index) => part === '*' || part === segments[index]),
  )
  return API_LOG_METHODS.has(method) && !skipped
}

const withoutOrigin = (url: string) => url.replace(/^[a-z][a-z\d+.-]*:\/\/[^/?]*/i, '')

const isApiLogError = ({ status, code }: ApiLogEntry): boolean =>
  status === undefined || status < 200 || status > 299 || code !== 200

/** Path and query without the "/api" that all paths share. */
function toApiLogPath(url: string): string {
  const path = withoutOrigin(url).replace(/^\/api(?=[/?]|$)/, '')
  return path.startsWith('/') ? path : `/${path}`
}

function printFailure(path: string, { method, status, code, msg, ms, request, response }: ApiLogEntry): void {
  const parts = [
    `[API] ${method} ${path}`,
    status !== undefined && `HTTP ${status}`,
    code !== undefined && `code=${code}`,
    msg && `msg=${msg}`,
    ms !== undefined && `${ms}ms`,
  ]
  console.groupCollapsed(`[${localTime()}] ${parts.filter(Boolean).join(' | ')}`)
  printPayload('request ->', request)
  printPayload('response ->', response)
  console.groupEnd()
  console.log('')
}

function printPayload(label: string, value: unknown): void {
  if (value !== undefined && value !== null) console.log(`${label}\n${JSON.stringify(value, null, 2)}`)
}
