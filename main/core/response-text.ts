import { defaultError } from '../../common/errors'

/** Several times what the largest lists and documents take. */
const MOST_BYTES = 64 * 1024 ** 2

/** As `response.text()`, but an answer without an end is given up before it fills the memory. */
export async function textOf(response: Response, mostBytes = MOST_BYTES): Promise<string> {
  const decoder = new TextDecoder()
  const pieces: string[] = []
  let received = 0
  for await (const piece of response.body ?? []) {
    received += piece.length
    // Leaving the loop ends the connection.
    if (received > mostBytes) throw defaultError('服务返回的数据过大，请稍后重试')
    pieces.push(decoder.decode(piece, { stream: true }))
  }
  return pieces.join('') + decoder.decode()
}
