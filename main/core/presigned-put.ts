import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import http, { type ClientRequest } from 'node:http'
import https from 'node:https'
import { ApiError, TimedOutError } from '../../common/errors'

const IDLE_MS = 120_000
const SHOWN_REPLY_CHARS = 180

export interface PutOptions {
  /** Called as bytes leave for the storage. */
  onProgress?: (sentBytes: number, totalBytes: number) => void
  signal?: AbortSignal
  /** Ends an upload in which no byte moved for so long. */
  idleMs?: number
}

/** Uploads a file to a presigned address of the object storage: no redirects, no second attempt. */
export async function putLocalFile(
  uploadUrl: string,
  method: string,
  localPath: string,
  { onProgress, signal, idleMs = IDLE_MS }: PutOptions = {},
): Promise<void> {
  const { size } = await stat(localPath)
  const url = new URL(uploadUrl)
  const { request } = url.protocol === 'https:' ? https : http
  const upload = request(url, { method, headers: { 'Content-Length': size }, timeout: idleMs, signal })
  upload.on('timeout', () => upload.destroy(new TimedOutError('上传超时，请检查网络后重试')))
  const answer = readAnswer(upload)
  if (size) feed(upload, localPath, size, onProgress)
  else upload.end()

  const { status, text } = await answer
  if (status < 200 || status > 299) throw new ApiError(status, `上传失败 HTTP ${status}${text && `：${text}`}`)
}

function feed(upload: ClientRequest, localPath: string, size: number, onProgress: PutOptions['onProgress']): void {
  // A file that grows meanwhile must not outgrow its announced length.
  const file = createReadStream(localPath, { end: size - 1 })
  let sent = 0
  file.on('data', (piece) => {
    sent += piece.length
    onProgress?.(sent, size)
  })
  file.on('error', (failure) => upload.destroy(failure))
  upload.on('close', () => file.destroy())
  file.pipe(upload)
}

const readAnswer = (upload: ClientRequest) =>
  new Promise<{ status: number; text: string }>((resolve, reject) => {
    upload.on('error', reject)
    upload.on('response', (reply) => {
      // A storage that refuses early closes the connection under the rest of the file; its answer tells more.
      upload.off('error', reject).on('error', () => undefined)
      let text = ''
      reply.setEncoding('utf8')
      reply.on('data', (piece: string) => {
        text = (text + piece).slice(0, SHOWN_REPLY_CHARS)
      })
      reply.on('error', reject)
      reply.on('end', () => {
        resolve({ status: reply.statusCode ?? 0, text })
        if (!upload.writableFinished) upload.destroy()
      })
    })
  })
