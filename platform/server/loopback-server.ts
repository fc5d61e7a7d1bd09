import { randomBytes } from 'node:crypto'
import { createReadStream } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import type { WebSocketServer } from 'ws'
import type { ConnectedPage } from './connected-page'
import { type Instance, takeInstance } from './instance'
import type { MediaSchemes } from './media-schemes'
import { servePageFile } from './page-files'

const LARGEST_MESSAGE = 2 ** 30
export const BOOT_PATH = '/boot'

/** What the open window shows and who may ask for it. */
export interface Served {
  /** Differs from the server's own while developing. */
  pageOrigin: string
  background: string
  icon?: string
  /** Missing until the window stands. */
  page?: ConnectedPage
}

/** Serves pages, media and the page's messages on one loopback port. */
export class LoopbackServer {
  origin = ''
  served: Served | undefined
  #mediaPath = `/${randomBytes(24).toString('hex')}`
  #instance: Instance | undefined
  #sockets: WebSocketServer | undefined

  constructor(
    private readonly pages: string,
    private readonly schemes: MediaSchemes,
  ) {}

  /** False when another instance holds the data folder. */
  async listen(dataFolder: string, onSecondStart: () => void): Promise<boolean> {
    this.#instance = await takeInstance(dataFolder, onSecondStart, (request, response) => {
      this.#respond(request, response).catch((error) => {
        console.error(error)
        if (response.headersSent) response.destroy()
        else response.writeHead(500).end()
      })
    })
    if (!this.#instance) return false
    this.origin = `http://127.0.0.1:${this.#instance.port}`
    this.schemes.base = this.origin + this.#mediaPath
    this.#instance.server.on('upgrade', (request, socket, head) => this.#upgrade(request, socket, head))
    return true
  }

  /** The window stands: later starts shall come back to this port. */
  async keepPort() {
    await this.#instance?.keepPort()
  }

  /** To be awaited before a page is served. The package takes its time to load, so it does while the browser starts. */
  async acceptSockets() {
    const { WebSocketServer } = await import('ws')
    this.#sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE, perMessageDeflate: false })
  }

  stop() {
    this.served?.page?.disconnect()
    this.#instance?.server.close()
    this.#instance?.server.closeAllConnections()
  }

  /** A foreign name may be made to point at this machine; its pages must not count as ours. */
  #isOwnHost = ({ headers }: IncomingMessage) => `http://${headers.host}` === this.origin

  /** Browsers say where a request comes from; pages of others, frames included, get no media even if they knew an address. */
  #isForeign({ headers }: IncomingMessage): boolean {
    const { pageOrigin = this.origin } = this.served ?? {}
    if (headers.origin && headers.origin !== pageOrigin) return true
    const site = headers['sec-fetch-site'] ?? 'same-origin'
    return site !== 'same-origin' && !(site === 'same-site' && pageOrigin !== this.origin)
  }

  async #respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (!this.#isOwnHost(request)) return void response.writeHead(403).end()
    const address = request.url ?? '/'
    if (address.startsWith(`${this.#mediaPath}/`)) {
      if (this.#isForeign(request)) return void response.writeHead(403).end()
      if (this.served && this.served.pageOrigin !== this.origin)
        response.setHeader('access-control-allow-origin', this.served.pageOrigin)
      return this.schemes.respond(address.slice(this.#mediaPath.length), request, response)
    }
    const { pathname } = new URL(address, this.origin)
    if (pathname === BOOT_PATH) return this.#respondBoot(response)
    if (pathname === '/favicon.ico' && this.served?.icon) return this.#respondIcon(this.served.icon, response)
    return servePageFile(this.pages, pathname, response)
  }

  /** An empty page in the window's colour: the browser starts on it while the real page's script is prepared. */
  #respondBoot(response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
    response.end(`<!doctype html><html style="background:${this.served?.background}"><title>Nimbrel</title></html>`)
  }

  #respondIcon(icon: string, response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'image/png' })
    createReadStream(icon)
      .on('error', () => response.destroy())
      .pipe(response)
  }

  #upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const { page, pageOrigin } = this.served ?? {}
    const allowed =
      page && this.#isOwnHost(request) && request.url === `/${page.secret}` && request.headers.origin === pageOrigin
    if (!allowed) return void socket.destroy()
    this.#sockets?.handleUpgrade(request, socket, head, (opened) => page.connect(opened))
  }
}
