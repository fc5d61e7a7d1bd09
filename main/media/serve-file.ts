import { type FileHandle, open } from 'node:fs/promises'
import type { MediaAnswer, MediaRequest } from '../../platform/desktop'

export interface ServedFile {
  path: string
  contentType: string
}
interface Span {
  start: number
  end: number
}

const refuse = (status: number, body: string): MediaAnswer => ({
  status,
  headers: { 'content-type': 'text/plain' },
  body,
})

/** The first range of the header, its last byte included; undefined when the whole file is wanted. */
function wantedSpan(range: string | undefined, size: number): Span | undefined {
  const [, from, to] = /bytes=(\d*)-(\d*)/.exec(range ?? '') ?? []
  if (from) return { start: Number(from), end: to ? Math.min(Number(to), size - 1) : size - 1 }
  if (to) return { start: Math.max(0, size - Number(to)), end: size - 1 }
}

async function answerFrom(
  file: FileHandle,
  contentType: string,
  { range, method }: MediaRequest,
): Promise<MediaAnswer> {
  const stat = await file.stat()
  if (!stat.isFile()) return refuse(404, 'Not found')
  const { size } = stat
  const span = wantedSpan(range, size)
  if (span && (span.start > span.end || span.start >= size))
    return { status: 416, headers: { 'content-range': `bytes */${size}` } }
  const { start, end } = span ?? { start: 0, end: size - 1 }
  const headers: MediaAnswer['headers'] = {
    'content-type': contentType,
    'content-length': String(end - start + 1),
    'accept-ranges': 'bytes',
  }
  if (span) headers['content-range'] = `bytes ${start}-${end}/${size}`
  const status = span ? 206 : 200
  if (method === 'HEAD' || end < start) return { status, headers }
  // Players ask for the whole file first and read what they need, so it must never be in memory as a whole.
  return { status, headers, body: file.createReadStream({ start, end }) }
}

/** Answers a page's request for a local file. `locate` names the file that an address stands for, when it may be served. */
export async function serveFile(
  request: MediaRequest,
  locate: (url: URL) => ServedFile | undefined,
): Promise<MediaAnswer> {
  let file: FileHandle | undefined
  let answer: MediaAnswer | undefined
  try {
    const found = locate(new URL(request.url))
    if (!found) return refuse(404, 'Not found')
    file = await open(found.path)
    answer = await answerFrom(file, found.contentType, request)
    return answer
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'ENOENT' ? refuse(404, 'Not found') : refuse(400, 'Bad request')
  } finally {
    if (!answer?.body) await file?.close()
  }
}
