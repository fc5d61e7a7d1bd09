import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'

interface Call {
  method: string
  sessionId?: string
  resolve(result: never): void
  reject(error: Error): void
}
interface Message {
  id?: number
  sessionId?: string
  method?: string
  params?: unknown
  result?: unknown
  error?: { message: string }
}
export interface Target {
  targetId: string
  type: string
  url: string
}

interface TargetCreated {
  targetInfo: Target
}

/** Nobody is left to answer a call. */
export class PageGone extends Error {}
class BrowserEnded extends PageGone {
  constructor(method: string) {
    super(`${method}: the browser has ended`)
  }
}
/** The browser's answer on a page that closed a moment before. */
const NO_PAGE = 'No target with given id'

/** Messages are JSON texts that end with a zero byte and may span several chunks. */
function readMessages(reader: Readable, receive: (message: Message) => void) {
  let parts: Buffer[] = []
  reader.on('data', (chunk: Buffer) => {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      parts.push(chunk.subarray(start, end))
      start = end + 1
      const text = Buffer.concat(parts).toString('utf8')
      parts = []
      receive(JSON.parse(text))
    }
    if (start < chunk.length) parts.push(chunk.subarray(start))
  })
}

/** The browser's debugging protocol over the two pipes of --remote-debugging-pipe. */
export class Connection {
  /** Speaks to the browser as a whole. */
  readonly browser = new Session(this)
  readonly closed: Promise<void>
  #last = 0
  #over = false
  #calls = new Map<number, Call>()
  #sessions = new Map<string, Session>()
  #targets: Target[] = []

  constructor(
    private readonly writer: Writable,
    reader: Readable,
  ) {
    readMessages(reader, (message) => this.#receive(message))
    this.browser.on<TargetCreated>('Target.targetCreated', ({ targetInfo }) => this.#targets.push(targetInfo))
    this.browser.send('Target.setDiscoverTargets', { discover: true }).catch(() => undefined)
    this.closed = new Promise((resolve) => {
      for (const stream of [reader, writer])
        for (const event of ['close', 'error']) stream.on(event, () => resolve(this.#end()))
    })
  }

  request<Result>(method: string, params: object, sessionId?: string): Promise<Result> {
    if (this.#over) return Promise.reject(new BrowserEnded(method))
    const id = ++this.#last
    return new Promise((resolve, reject) => {
      this.#calls.set(id, { method, sessionId, resolve, reject })
      this.writer.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  /** The first page that fits, as soon as there is one. */
  async findTarget(fits: (target: Target) => boolean): Promise<Target> {
    const known = this.#targets.find(fits)
    if (known) return known
    const found = new Promise<Target>((resolve) => {
      const stop = this.browser.on<TargetCreated>('Target.targetCreated', ({ targetInfo }) => {
        if (!fits(targetInfo)) return
        stop()
        resolve(targetInfo)
      })
    })
    return Promise.race([
      found,
      this.closed.then(() => {
        throw new Error('The browser ended before it opened its page')
      }),
    ])
  }

  /** Never pauses the target: a browser that waits for a debugger freezes windows that pages open. */
  async attach(targetId: string): Promise<Session> {
    const { sessionId } = await this.browser.send<{ sessionId: string }>('Target.attachToTarget', {
      targetId,
      flatten: true,
    })
    const session = new Session(this, sessionId)
    this.#sessions.set(sessionId, session)
    this.browser.on<{ targetId: string }>('Target.targetCrashed', (crashed) => {
      if (crashed.targetId === targetId) this.#abandon(sessionId, 'the page has crashed')
    })
    return session
  }

  /** Calls that wait for a page whose process is gone would never be answered. */
  #abandon(sessionId: string, reason: string) {
    for (const [id, call] of this.#calls) {
      if (call.sessionId !== sessionId) continue
      this.#calls.delete(id)
      call.reject(new PageGone(`${call.method}: ${reason}`))
    }
  }

  #receive({ id, sessionId, method, params, result, error }: Message) {
    if (method === 'Target.detachedFromTarget') {
      const gone = (params as { sessionId: string }).sessionId
      this.#sessions.delete(gone)
      this.#abandon(gone, 'the page has closed')
    }
    if (method) return void (sessionId ? this.#sessions.get(sessionId) : this.browser)?.emit(method, params)
    const call = this.#calls.get(id as number)
    if (!call) return
    this.#calls.delete(id as number)
    const Failure = error?.message.includes(NO_PAGE) ? PageGone : Error
    if (error) call.reject(new Failure(`${call.method}: ${error.message}`))
    else call.resolve(result as never)
  }

  #end() {
    this.#over = true
    for (const { method, reject } of this.#calls.values()) reject(new BrowserEnded(method))
    this.#calls.clear()
  }
}

interface Evaluated {
  result: { value?: unknown; objectId?: string }
  exceptionDetails?: { text: string; exception?: { description?: string } }
}

/** One page, or the browser itself, behind a connection. */
export class Session {
  #events = new EventEmitter().setMaxListeners(0)

  constructor(
    private readonly connection: Connection,
    private readonly id?: string,
  ) {}

  send<Result = unknown>(method: string, params: object = {}): Promise<Result> {
    return this.connection.request(method, params, this.id)
  }

  on<Event>(event: string, listener: (event: Event) => void): () => void {
    this.#events.on(event, listener)
    return () => void this.#events.off(event, listener)
  }

  emit(event: string, params: unknown) {
    this.#events.emit(event, params)
  }

  /** The value of a script, awaited. `userGesture`: as if the user had just clicked. */
  async evaluate<Value>(expression: string, { userGesture = false } = {}): Promise<Value> {
    const { value } = await this.#run({ expression, userGesture, awaitPromise: true, returnByValue: true })
    return value as Value
  }

  /** A reference to the script's value, which stays in the page. */
  async evaluateHandle(expression: string, objectGroup: string): Promise<string | undefined> {
    return (await this.#run({ expression, objectGroup })).objectId
  }

  async #run(options: object) {
    const { result, exceptionDetails } = await this.send<Evaluated>('Runtime.evaluate', options)
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result
  }
}
