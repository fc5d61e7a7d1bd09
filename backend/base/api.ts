import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { type Fields, isRecord } from '../../common/values'
import type { ForcedAnswer } from './faults'
import { Input } from './input'
import { BareJson, HtmlPage } from './page'
import { badArgument, loggedOut, missing, Refusal } from './refusal'
import type { Call, OpenCall, RouteTable } from './routes'
import type { Service } from './service'
import type { User } from './state'

const LONGEST_WAIT_MS = 20_000
const MOST_BODY_BYTES = 64 * 1024 ** 2

interface Envelope {
  code: number
  msg: string
  data?: unknown
}

async function readBody(request: IncomingMessage): Promise<Fields> {
  const chunks: Buffer[] = []
  let length = 0
  for await (const chunk of request) {
    length += chunk.length
    if (length > MOST_BODY_BYTES) throw badArgument('请求内容过大')
    chunks.push(chunk)
  }
  const text = Buffer.concat(chunks).toString('utf8').trim()
  if (!text) return {}
  try {
    const body: unknown = JSON.parse(text)
    if (isRecord(body)) return body
  } catch {}
  throw badArgument()
}

/** Finds what answers a request, and wraps the answer: the code in the envelope decides, never the HTTP status. */
export class ApiDoor {
  readonly #service: Service
  readonly #routes: RouteTable
  readonly #userOf: (token: string) => User | undefined

  constructor(service: Service, routes: RouteTable, userOf: (token: string) => User | undefined) {
    this.#service = service
    this.#routes = routes
    this.#userOf = userOf
  }

  async serve(request: IncomingMessage, response: ServerResponse, url: URL, forced: ForcedAnswer): Promise<void> {
    const answer = forced.refuse ? { msg: '', ...forced.refuse } : await this.#answer(request, url, forced)
    const page = answer.data instanceof HtmlPage ? answer.data.html : undefined
    const body = new TextEncoder().encode(
      forced.body ?? page ?? JSON.stringify(answer.data instanceof BareJson ? answer.data.data : answer),
    )
    const type = page || forced.body?.startsWith('<') ? 'text/html' : 'application/json'
    response.writeHead(forced.status ?? 200, {
      'Content-Type': `${type}; charset=utf-8`,
      'Content-Length': body.length,
    })
    response.end(body)
  }

  async #answer(request: IncomingMessage, url: URL, { change }: ForcedAnswer): Promise<Envelope> {
    try {
      const data = await this.#run(request, url)
      return { code: 200, msg: '操作成功', data: change ? change(data, url.searchParams) : data }
    } catch (failure) {
      if (failure instanceof Refusal) return { code: failure.code, msg: failure.message }
      this.#service.log(
        `${request.method} ${url.pathname} failed: ${failure instanceof Error ? failure.stack : failure}`,
      )
      return { code: 500, msg: '服务异常，请稍后再试' }
    }
  }

  async #run(request: IncomingMessage, url: URL): Promise<unknown> {
    const found = this.#routes.find(request.method ?? 'GET', url.pathname)
    if (!found) throw missing('接口不存在')
    const body = await readBody(request)
    const token = String(request.headers.token ?? '')
    const user = this.#userOf(token)
    const service = this.#service
    const input = new Input({ ...Object.fromEntries(url.searchParams), ...body, ...found.names })
    if (found.route.open) return found.route.answer({ service, input, user, token } satisfies OpenCall)
    if (!user) throw loggedOut()
    if (request.method === 'GET') await this.#filled(user, url.pathname)
    const me = { enterpriseId: user.enterpriseId, userId: user.id }
    const { store } = service
    const { changes } = store
    const data = await found.route.answer({ service, input, user, me } satisfies Call)
    // Whoever hears that something is done gives up his own copy of it.
    const isSaved = request.method === 'GET' || store.changes === changes || (await store.flush())
    if (!isSaved) throw new Refusal(500, '没能保存，请检查磁盘空间')
    return data
  }

  /** A first look at the samples waits until there is something to see, but not as long as a caller would. */
  async #filled({ enterpriseId }: User, pathname: string): Promise<void> {
    const { filling } = this.#service
    if (filling?.enterpriseId !== enterpriseId) return
    const [, area] = /^\/api\/(cloud|remix)\//.exec(pathname) ?? []
    const awaited = area && (area === 'remix' ? filling.task : filling.drive)
    if (awaited) await Promise.race([awaited, wait(LONGEST_WAIT_MS, undefined, { ref: false })])
  }
}
