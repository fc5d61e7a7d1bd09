// Visits to web pages of others in the installed browser, without a window.
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'
import type { Session } from './browser/connection'
import { HeadlessBrowser } from './browser/headless-browser'

export interface Cookie {
  name: string
  value: string
  domain: string
  path: string
  /** Seconds since 1970; missing for a cookie of the visit. */
  expires?: number
  secure?: boolean
  httpOnly?: boolean
}
export interface Visit {
  cookies?: Cookie[]
  userAgent?: string
  /** Called with every JSON answer that the page loads. */
  onJson?(url: string, body: unknown): void
  /** Ends the visit; its work then fails. */
  signal?: AbortSignal
}
export interface VisitedPage {
  /** Resolves when the document has come, after redirects. */
  open(url: string): Promise<void>
  /** Address that shows now. */
  url(): Promise<string>
  evaluate<Value>(script: string): Promise<Value>
  cookies(): Promise<Cookie[]>
}

/** Runs `work` on a page in a fresh profile; browser and profile are gone when it has settled, whatever happens. */
export async function visit<Result>(
  { cookies = [], userAgent, onJson, signal }: Visit,
  work: (page: VisitedPage) => Promise<Result>,
): Promise<Result> {
  signal?.throwIfAborted()
  const profile = await mkdtemp(path.join(tmpdir(), 'quorix-visit-'))
  let browser: HeadlessBrowser | undefined
  try {
    browser = await HeadlessBrowser.start(profile)
    const { session } = await browser.openPage({ width: 1280, height: 800, userAgent })
    if (cookies.length) await browser.root.send('Storage.setCookies', { cookies })
    if (onJson) reportJson(session, onJson)
    return await Promise.race([work(visitedPage(session, browser.root)), aborted(signal)])
  } finally {
    await browser?.close()
    await rm(profile, { recursive: true, force: true, maxRetries: 5 })
  }
}

function aborted(signal: AbortSignal | undefined): Promise<never> {
  return new Promise((_resolve, reject) => {
    if (signal?.aborted) reject(signal.reason)
    signal?.addEventListener('abort', () => reject(signal.reason), { once: true })
  })
}

function visitedPage(session: Session, root: Session): VisitedPage {
  return {
    async open(address) {
      const url = new URL(address)
      if (url.protocol !== 'http:' && url.protocol !== 'https:') throw new Error('Only web pages can be visited')
      const { errorText } = await session.send<{ errorText?: string }>('Page.navigate', { url: url.href })
      if (errorText) throw new Error(`${url.host} could not be opened: ${errorText}`)
    },
    url: () => session.evaluate('location.href'),
    evaluate: (script) => session.evaluate(script),
    cookies: async () => {
      const { cookies } = await root.send<{ cookies: (Cookie & { expires: number })[] }>('Storage.getCookies')
      return cookies.map(({ name, value, domain, path, expires, secure, httpOnly }) => ({
        name,
        value,
        domain,
        path,
        secure,
        httpOnly,
        ...(expires > 0 && { expires }),
      }))
    },
  }
}

function reportJson(session: Session, onJson: NonNullable<Visit['onJson']>) {
  const answers = new Map<string, string>()
  session.on<{ requestId: string; response: { url: string; mimeType: string } }>(
    'Network.responseReceived',
    ({ requestId, response }) => {
      if (/json/i.test(response.mimeType)) answers.set(requestId, response.url)
    },
  )
  session.on<{ requestId: string }>('Network.loadingFinished', async ({ requestId }) => {
    const url = answers.get(requestId)
    if (url === undefined) return
    answers.delete(requestId)
    const body = await readJson(session, requestId)
    if (body !== undefined) onJson(url, body)
  })
}

/** Undefined when the page has left meanwhile or the answer is no JSON after all. */
async function readJson(session: Session, requestId: string): Promise<unknown> {
  try {
    const { body, base64Encoded } = await session.send<{ body: string; base64Encoded: boolean }>(
      'Network.getResponseBody',
      { requestId },
    )
    return JSON.parse(base64Encoded ? Buffer.from(body, 'base64').toString('utf8') : body)
  } catch {
    return undefined
  }
}
