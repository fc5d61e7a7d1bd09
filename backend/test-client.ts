import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import path from 'node:path'
import { type Backend, type BackendOptions, startBackend } from './server'

// biome-ignore lint/suspicious/noExplicitAny: tests look into the data of every path
type Data = any

export class Client {
  token = ''
  readonly backend: Backend
  constructor(backend: Backend) {
    this.backend = backend
  }

  async envelope(line: string, body?: unknown): Promise<{ code: number; msg: string; data: Data }> {
    const [method = 'GET', address = ''] = line.split(' ')
    const answer = await fetch(this.backend.url + address, {
      method,
      headers: { token: this.token },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    return (await answer.json()) as { code: number; msg: string; data: Data }
  }
  /** The data; a refusal is thrown as "code text". */
  async call(line: string, body?: unknown): Promise<Data> {
    const { code, msg, data } = await this.envelope(line, body)
    if (code !== 200) throw new Error(`${code} ${msg}`)
    return data
  }

  async logIn(phone = '13900000001'): Promise<Data> {
    await this.call('POST /api/auth/sms/send', { scene: 'login', phone })
    const login = await this.call('POST /api/auth/login', { loginType: 1, phone, code: this.backend.smsCode(phone) })
    this.token = login.token
    return login
  }

  /** Another member of the caller's team. */
  async invite(nickname: string): Promise<Client> {
    const { qrUrl } = await this.call('GET /api/user/sub/invite-qrcode')
    await this.call('POST /join', { invitation: new URL(qrUrl).searchParams.get('invitation'), nickname })
    const { members } = await this.call('GET /api/user/info')
    const guest = new Client(this.backend)
    const login = { userId: members.at(-1).userId, secret: this.backend.loginSecret }
    guest.token = (await guest.call('POST /api/auth/login-by-user', login)).token
    return guest
  }

  async put(uploadUrl: string, bytes: Uint8Array<ArrayBuffer>): Promise<number> {
    return (await fetch(uploadUrl, { method: 'PUT', body: bytes })).status
  }
}

/** Services on folders of their own that end with the test file. */
export function testBackends() {
  const folder = mkdtempSync(path.join(tmpdir(), 'quorix-backend-'))
  const running = new Set<Backend>()
  const lines: string[] = []
  return {
    folder,
    /** What the services had to say; beside what is expected it tells why something else came. */
    lines,
    async start(options: Partial<BackendOptions> = {}): Promise<Client> {
      const backend = await startBackend({ folder, pace: 0.02, log: (line) => lines.push(line), ...options })
      running.add(backend)
      return new Client(backend)
    },
    async stopAll() {
      for (const backend of running) await backend.stop()
      running.clear()
    },
    async end() {
      await this.stopAll()
      rmSync(folder, { recursive: true, force: true })
    },
  }
}
