// What a log keeps of requests and replies: no secrets, and never much.

const SENSITIVE_KEYS = new Set(['password', 'token', 'apikey', 'api_key', 'accesskey', 'secret'])
const HEAVY_LOG_KEYS = new Set([
  'indexjson',
  'asrjson',
  'editjson',
  'rewriteshots',
  'frames',
  'images',
  'fulltext',
  'base64',
  'thumbnail',
  'coverdata',
])
const MAX_LOG_STRING_CHARS = 120
const MAX_LOG_ARRAY_ITEMS = 3
const MAX_LOG_JSON_CHARS = 1500
const MAX_DEPTH = 7
const PREVIEW_CHARS = 400

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null
/** What is left out shows as "…". */
export const cut = (text: string, length: number): string => (text.length > length ? `${text.slice(0, length)}…` : text)

/** The value of one key as a log may show it; codes sent by SMS keep their first two characters. */
export function redactValue(key: string, value: unknown): unknown {
  const name = key.toLowerCase()
  if (SENSITIVE_KEYS.has(name)) return '***'
  if (name === 'code' && typeof value === 'string' && value.length > 2) return `${value.slice(0, 2)}***`
  return redactPayload(value)
}

export function redactPayload(value: unknown): unknown {
  // Whoever holds a presigned address may use it.
  if (typeof value === 'string') return value.replace(/([?&][\w-]*signature=)[^&\s]+/gi, '$1***')
  if (Array.isArray(value)) return value.map(redactPayload)
  if (!isObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, redactValue(key, item)]))
}

export function compactForLog(value: unknown, depth = 0): unknown {
  if (typeof value === 'string') return cut(value, MAX_LOG_STRING_CHARS)
  if (!isObject(value)) return value
  if (depth >= MAX_DEPTH) return '[MaxDepth]'
  if (Array.isArray(value)) {
    const kept = value.slice(0, MAX_LOG_ARRAY_ITEMS).map((item) => compactForLog(item, depth + 1))
    const left = value.length - kept.length
    return left ? [...kept, `…+${left} more`] : kept
  }
  const entries = Object.entries(value).map(([key, item]) => [
    key,
    HEAVY_LOG_KEYS.has(key.toLowerCase()) ? summarizeHeavyValue(key, item) : compactForLog(item, depth + 1),
  ])
  return Object.fromEntries(entries)
}

function summarizeHeavyValue(key: string, value: unknown): unknown {
  if (typeof value === 'string')
    return { _omitted: key, length: value.length, preview: cut(value, MAX_LOG_STRING_CHARS) }
  if (!isObject(value)) return value
  return { _omitted: key, length: Array.isArray(value) ? value.length : jsonText(value)?.length }
}

export function truncateForLog(value: unknown): unknown {
  const compact = compactForLog(value)
  const json = jsonText(compact)
  if (!json || json.length <= MAX_LOG_JSON_CHARS) return compact
  return { _truncated: true, length: json.length, preview: cut(json, PREVIEW_CHARS) }
}

function jsonText(value: unknown): string | undefined {
  try {
    return JSON.stringify(value)
  } catch {
    return undefined
  }
}
