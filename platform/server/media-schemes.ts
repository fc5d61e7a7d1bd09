import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { rangeToSend } from '../../common/player-range'
import type { Desktop, MediaAnswer } from '../desktop'

type Answer = Parameters<Desktop['serveScheme']>[1]

async function write({ status, headers, body }: MediaAnswer, response: ServerResponse, withBody: boolean) {
  response.writeHead(status, headers)
  if (!(body instanceof Readable)) return void response.end(withBody ? body : undefined)
  if (withBody) return pipeline(body, response)
  body.destroy()
  response.end()
}

/**
 * `scheme://host/name` is an address of the main process. Pages know the same file under a loopback address with a secret,
 * since a browser loads nothing from a scheme that it does not know.
 */
export class MediaSchemes {
  /** Where the pages find them; known once the server listens. */
  base = ''
  #schemes = new Map<string, Answer>()

  serve(scheme: string, answer: Answer) {
    this.#schemes.set(scheme, answer)
  }

  toPage = (text: string) => {
    for (const scheme of this.#schemes.keys()) text = text.replaceAll(`${scheme}://`, `${this.base}/${scheme}/`)
    return text
  }

  toMain = (text: string) => {
    for (const scheme of this.#schemes.keys()) text = text.replaceAll(`${this.base}/${scheme}/`, `${scheme}://`)
    return text
  }

  /** `address` is what stands behind the base: "/scheme/host/name". */
  async respond(address: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, scheme = '', rest = ''] = /^\/([^/]+)\/(.*)$/.exec(address) ?? []
    const answer = this.#schemes.get(scheme)
    if (!answer) return void response.writeHead(404).end()
    const method = request.method ?? 'GET'
    if (method !== 'GET' && method !== 'HEAD') return void response.writeHead(405).end()
    const answered = await answer({ url: `${scheme}://${rest}`, method, range: rangeToSend(request.headers) })
    // Most players leave before the end of what they asked for.
    await write(answered, response, method === 'GET').catch(() => response.destroy())
  }
}
