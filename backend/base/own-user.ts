// Every user of a machine reaches its loopback addresses, and the login here takes no more than a click.
import { readFileSync } from 'node:fs'
import type { Socket } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'

// Addresses that were written for the newer protocol stand in a table of their own.
const CONNECTIONS = ['/proc/net/tcp', '/proc/net/tcp6']
const ENTRY = /0100007F:(\w{4}) \w*0100007F:(\w{4})(?: \S+){4} +(\d+) +\d+ +([1-9]\d*) /g
// While connections come and go, one reading can miss an entry.
const MOST_LOOKS = 3
const ROOT = 0

type Users = ReadonlyMap<string, number>

const keyOf = (from: number, to: number) => `${from} ${to}`

function readTable(file: string): string {
  try {
    return readFileSync(file, 'latin1')
  } catch {
    return ''
  }
}

/** The users behind the connections of this machine. What its program has closed is nobody's any more. */
function readUsers(): Users {
  const entries = CONNECTIONS.flatMap((file) => [...readTable(file).matchAll(ENTRY)])
  return new Map(
    entries.map(([, from = '', to = '', user]) => [
      keyOf(Number.parseInt(from, 16), Number.parseInt(to, 16)),
      Number(user),
    ]),
  )
}

let reading: Promise<Users> | undefined
let lastTookMs = 0

/** Many connections make long tables, so one reading answers all that came before it, and they never fill the time. */
function users(): Promise<Users> {
  reading ??= wait(lastTookMs).then(() => {
    reading = undefined
    const begun = performance.now()
    const users = readUsers()
    lastTookMs = performance.now() - begun
    return users
  })
  return reading
}

async function look({ remoteAddress, remotePort = 0, localPort = 0 }: Socket): Promise<boolean> {
  if (remoteAddress !== '127.0.0.1') return false
  // Other systems do not tell who asks.
  if (process.platform !== 'linux') return true
  for (let looks = 0; looks < MOST_LOOKS; looks++) {
    const user = (await users()).get(keyOf(remotePort, localPort))
    if (user !== undefined) return user === ROOT || user === process.getuid?.()
  }
  return false
}

const looked = new WeakMap<Socket, Promise<boolean>>()

/** False for a connection from a program of somebody else. */
export function isOwnUser(socket: Socket): Promise<boolean> {
  const answer = looked.get(socket) ?? look(socket)
  looked.set(socket, answer)
  return answer
}
