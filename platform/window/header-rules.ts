import type { Session } from '../browser/connection'
import type { HeaderRules, Headers } from '../desktop'

interface HeaderEntry {
  name: string
  value: string
}
interface Paused {
  requestId: string
  request: { url: string; method: string; headers: Headers }
  responseErrorReason?: string
  responseStatusCode?: number
  responseHeaders?: HeaderEntry[]
}
interface Rule extends HeaderRules {
  patterns: string[]
  addresses: RegExp[]
}

/** `*` stands for any text. */
function toRegExp(pattern: string): RegExp {
  const parts = pattern.split('*').map((part) => part.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
  return new RegExp(`^${parts.join('.*')}$`, 'i')
}

const toEntries = (headers: Headers): HeaderEntry[] =>
  Object.entries(headers).map(([name, value]) => ({ name, value: String(value) }))

/** Repeated headers are joined as HTTP allows; cookies, the exception, stay out of the rules' sight. */
function rewriteEntries(entries: HeaderEntry[], rewrite: (headers: Headers) => Headers): HeaderEntry[] {
  const isCookie = ({ name }: HeaderEntry) => name.toLowerCase() === 'set-cookie'
  const headers: Headers = {}
  for (const { name, value } of entries.filter((entry) => !isCookie(entry)))
    headers[name] = name in headers ? `${headers[name]}, ${value}` : value
  return [...toEntries(rewrite(headers)), ...entries.filter(isCookie)]
}

/** Rewrites headers on the way; bodies keep streaming. */
export class HeaderRewriting {
  #rules: Rule[] = []
  #page: Session | undefined

  add(patterns: string[], rules: HeaderRules) {
    this.#rules.push({ patterns, addresses: patterns.map(toRegExp), ...rules })
    if (this.#page) this.#enable(this.#page).catch(console.error)
  }

  async attach(page: Session) {
    this.#page = page
    page.on<Paused>('Fetch.requestPaused', (paused) => {
      const [method, answer] = this.#decide(paused)
      // The page may have left meanwhile.
      page.send(`Fetch.${method}`, { requestId: paused.requestId, ...answer }).catch(() => undefined)
    })
    if (this.#rules.length) await this.#enable(page)
  }

  #enable(page: Session) {
    const patterns = this.#rules.flatMap((rule) => rule.patterns)
    return page.send('Fetch.enable', {
      patterns: patterns.flatMap((urlPattern) =>
        ['Request', 'Response'].map((requestStage) => ({ urlPattern, requestStage })),
      ),
    })
  }

  #decide({ request, responseErrorReason, responseStatusCode, responseHeaders = [] }: Paused): [string, object] {
    const rule = this.#rules.find(({ addresses }) => addresses.some((address) => address.test(request.url)))
    if (!rule || responseErrorReason) return ['continueRequest', {}]
    if (responseStatusCode !== undefined)
      return [
        'continueResponse',
        { responseCode: responseStatusCode, responseHeaders: rewriteEntries(responseHeaders, rule.response) },
      ]
    // Storage hosts refuse the question that browsers ask before some requests.
    if (request.method === 'OPTIONS')
      return ['fulfillRequest', { responseCode: 204, responseHeaders: toEntries(rule.response({})) }]
    return ['continueRequest', { headers: toEntries(rule.request(request.headers)) }]
  }
}
