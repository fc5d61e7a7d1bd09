import { randomBytes } from 'node:crypto'
import type { WebSocket } from 'ws'
import { PageGone } from '../browser/connection'
import type { Page } from '../desktop'
import { decode, encode } from '../wire'
import type { ChannelTable, Handler } from './channels'
import type { MediaSchemes } from './media-schemes'

interface FromPage {
  /** Missing for a one-way message. */
  id?: number
  channel: string
  args: unknown[]
}

/** The main window's page as a caller. It outlives reloads, each of which brings a new socket. */
export class ConnectedPage implements Page {
  /** Path of the page's socket. Only the injected script learns it. */
  readonly secret = randomBytes(24).toString('hex')
  #socket: WebSocket | undefined

  constructor(
    private readonly channels: ChannelTable,
    private readonly schemes: MediaSchemes,
    /** Requests of the platform's own page script. */
    private readonly services: Record<string, Handler>,
    /** The page has gone or starts anew. */
    private readonly onLeft: () => void,
  ) {}

  send(event: string, payload?: unknown) {
    this.#post(this.#socket, { event, payload })
  }

  connect(socket: WebSocket) {
    this.disconnect()
    this.#socket = socket
    socket.on('message', (data: Buffer, binary) => void this.#receive(socket, binary ? data : data.toString('utf8')))
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      if (this.#socket === socket) this.disconnect()
    })
  }

  isConnected() {
    return this.#socket !== undefined
  }

  disconnect() {
    if (!this.#socket) return
    this.#socket.terminate()
    this.#socket = undefined
    this.onLeft()
  }

  #post(socket: WebSocket | undefined, message: object) {
    if (socket && socket.readyState === socket.OPEN) socket.send(encode(message, this.schemes.toPage))
  }

  async #receive(socket: WebSocket, data: string | Buffer) {
    const { id, channel, args } = decode(data, this.schemes.toMain) as FromPage
    const service = this.services[channel]
    if (id === undefined) {
      if (service) await this.#serveMessage(service, args)
      else this.channels.message(this, channel, args)
      return
    }
    try {
      const result = await (service ? service(this, ...(args as never[])) : this.channels.request(this, channel, args))
      this.#post(socket, { id, result })
    } catch (error) {
      this.#post(socket, { id, error: `Error invoking remote method '${channel}': ${error}` })
    }
  }
  async #serveMessage(service: Handler, args: unknown[]) {
    try {
      await service(this, ...(args as never[]))
    } catch (error) {
      if (!(error instanceof PageGone)) console.error(error)
    }
  }
}
