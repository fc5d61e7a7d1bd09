import { createReadStream, createWriteStream } from 'node:fs'
import { rm } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream/promises'
import { rangeToSend } from '../../common/player-range'
import type { ForcedAnswer, Line } from './faults'
import { mimeType } from './media-types'
import type { Objects } from './objects'

const MOST_BYTES = 2 * 1024 ** 3

// Pages draw these media on canvases and decode them, so every origin may read them.
const OPEN_TO_PAGES = {
  'Access-Control-Allow-Origin': '*',
  'Access-Control-Allow-Methods': 'GET, HEAD, PUT, OPTIONS',
  'Access-Control-Allow-Headers': '*',
  'Access-Control-Expose-Headers': 'Content-Length, Content-Range, Accept-Ranges, ETag',
  'Cross-Origin-Resource-Policy': 'cross-origin',
}

/** Object storage over HTTP: presigned uploads, ranged reads. */
export class StorageDoor {
  readonly #objects: Objects
  readonly #line: Line

  constructor(objects: Objects, line: Line) {
    this.#objects = objects
    this.#line = line
  }

  async serve(request: IncomingMessage, response: ServerResponse, url: URL, forced: ForcedAnswer): Promise<void> {
    for (const [name, value] of Object.entries(OPEN_TO_PAGES)) response.setHeader(name, value)
    const key = url.pathname.slice(1)
    if (forced.body !== undefined) return finish(response, forced.status ?? 200, forced.body)
    if (request.method === 'OPTIONS') return finish(response, 204)
    if (request.method === 'PUT') return this.#receive(request, response, key, url.searchParams)
    if (request.method === 'GET' || request.method === 'HEAD') return this.#send(request, response, key, forced)
    finish(response, 405)
  }

  async #receive(request: IncomingMessage, response: ServerResponse, key: string, query: URLSearchParams) {
    if (!this.#objects.mayUpload(key, query)) return finish(response, 403, 'The address is not valid, or no longer.')
    const length = Number(request.headers['content-length'] ?? Number.NaN)
    if (!Number.isFinite(length)) return finish(response, 411)
    if (length > MOST_BYTES) return finish(response, 413)
    const draft = await this.#objects.draft()
    try {
      // Whoever hears that his film is here may delete his own.
      await pipeline(request, (chunks) => this.#paced(chunks), createWriteStream(draft, { flush: true }))
      await this.#objects.keep(draft, key)
      finish(response, 200)
    } finally {
      await rm(draft, { force: true })
    }
  }

  async #send(request: IncomingMessage, response: ServerResponse, key: string, forced: ForcedAnswer) {
    const object = await this.#objects.open(key)
    if (!object) return finish(response, 404)
    const { file, size, tag } = object
    response.setHeader('Accept-Ranges', 'bytes')
    response.setHeader('ETag', tag)
    response.setHeader('Cache-Control', 'public, max-age=86400')
    if (request.headers['if-none-match'] === tag) return finish(response, 304)

    const range = readRange(rangeToSend(request.headers), size)
    if (range === 'unsatisfiable') {
      response.setHeader('Content-Range', `bytes */${size}`)
      return finish(response, 416)
    }
    const { start, end } = range ?? { start: 0, end: size - 1 }
    if (range) response.setHeader('Content-Range', `bytes ${start}-${end}/${size}`)
    response.writeHead(forced.status ?? (range ? 206 : 200), {
      'Content-Type': mimeType(key),
      'Content-Length': end - start + 1,
    })
    if (request.method === 'HEAD' || size === 0) return void response.end()
    const cut = forced.cutAfterBytes
    const body = createReadStream(file, { start, end: cut === undefined ? end : Math.min(end, start + cut - 1) })
    await pipeline(body, (chunks) => this.#paced(chunks), response, { end: cut === undefined })
    if (cut !== undefined) response.destroy()
  }

  async *#paced(chunks: AsyncIterable<Buffer>) {
    for await (const chunk of chunks) {
      await this.#line.carry(chunk.length)
      yield chunk
    }
  }
}

function finish(response: ServerResponse, status: number, body = ''): void {
  // Neither 204 nor 304 may name a length of 0 for what they leave out.
  if (body || (status !== 204 && status !== 304)) response.setHeader('Content-Length', Buffer.byteLength(body))
  response.writeHead(status).end(body)
}

/** A single range; several at once, or something unreadable, count as none. */
function readRange(header: string | undefined, size: number) {
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(header ?? '') ?? []
  if (!from && !to) return undefined
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return start > end ? 'unsatisfiable' : { start, end }
}
