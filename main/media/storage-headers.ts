import type { Headers } from '../../platform/desktop'
import { desktop } from '../core/desktop'
import { storageDomains } from '../core/settings'

/** Storage often sends files as downloads and refuses other origins; pages play them, read them in ranges and draw them. */
const OPEN_HEADERS: Headers = {
  'Content-Disposition': 'inline',
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET,HEAD,OPTIONS',
  'Access-Control-Allow-Headers': '*',
  'Access-Control-Expose-Headers': 'Content-Length,Content-Range,Accept-Ranges,ETag',
}
const OWN_PAGE = /^(?:https?:\/\/(?:localhost|127\.0\.0\.1)(?::\d+)?\/|file:)/i

/** The headers without those named, in whatever letter case they came. */
function without(headers: Headers, names: string[]): Headers {
  const dropped = names.map((name) => name.toLowerCase())
  return Object.fromEntries(Object.entries(headers).filter(([name]) => !dropped.includes(name.toLowerCase())))
}

function request(headers: Headers): Headers {
  const referer = Object.entries(headers).find(([name]) => name.toLowerCase() === 'referer')?.[1] ?? ''
  return without(headers, OWN_PAGE.test(referer) ? ['origin', 'referer'] : ['origin'])
}

const response = (headers: Headers): Headers => ({
  ...without(headers, [...Object.keys(OPEN_HEADERS), 'x-oss-force-download']),
  ...OPEN_HEADERS,
})

export function registerOssMediaBypass(domains: readonly string[] = storageDomains()): void {
  if (!domains.length) return
  desktop().rewriteHeaders(
    domains.map((domain) => `*://*.${domain}/*`),
    { request, response },
  )
}
