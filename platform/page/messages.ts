import type { PageBridge } from '../page-bridge'
import { decode, encode } from '../wire'

interface FromMain {
  id?: number
  result?: unknown
  error?: string
  event?: string
  payload?: unknown
}
interface Call {
  resolve(result: unknown): void
  reject(error: Error): void
}
type Messages = Pick<PageBridge, 'invoke' | 'send' | 'on'>
const RETRY_MS = 500

/** Requests, messages and pushes over the page's socket. */
export function connectMessages(address: string): Messages {
  const calls = new Map<number, Call>()
  const listeners = new Map<string, Set<(payload: unknown) => void>>()
  const waiting: (string | Uint8Array<ArrayBuffer>)[] = []
  let last = 0
  let socket: WebSocket

  const receive = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    const message = decode(typeof data === 'string' ? data : new Uint8Array(data)) as FromMain
    if (message.event !== undefined) {
      for (const listener of [...(listeners.get(message.event) ?? [])]) notify(listener, message.payload)
      return
    }
    const call = calls.get(message.id ?? 0)
    calls.delete(message.id ?? 0)
    if (message.error === undefined) call?.resolve(message.result)
    else call?.reject(new Error(message.error))
  }
  const connect = () => {
    socket = new WebSocket(address)
    socket.binaryType = 'arraybuffer'
    socket.onopen = () => {
      for (const data of waiting.splice(0)) socket.send(data)
    }
    socket.onmessage = receive
    socket.onclose = () => {
      for (const { reject } of calls.values()) reject(new Error('The application has ended'))
      calls.clear()
      waiting.length = 0
      setTimeout(connect, RETRY_MS)
    }
  }
  const post = (message: object) => {
    const data = encode(message)
    if (socket.readyState === WebSocket.OPEN) socket.send(data)
    else waiting.push(data)
  }
  connect()

  return {
    invoke: (channel, ...args) =>
      new Promise((resolve, reject) => {
        const id = ++last
        post({ id, channel, args })
        calls.set(id, { resolve, reject })
      }),
    send: (channel, ...args) => post({ channel, args }),
    on(event, callback) {
      const listener = (payload: unknown) => callback(payload)
      listeners.set(event, (listeners.get(event) ?? new Set()).add(listener))
      return () => void listeners.get(event)?.delete(listener)
    },
  }
}

/** One failing listener must not keep the others from hearing. */
function notify(listener: (payload: unknown) => void, payload: unknown) {
  try {
    listener(payload)
  } catch (error) {
    reportError(error)
  }
}
