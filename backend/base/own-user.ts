// Every user of a machine reaches its loopback addresses, and the login here takes no more than a click.
import { readFile } from 'node:fs/promises'
import type { Socket } from 'node:net'

// Addresses that were written for the newer protocol stand in a table of their own.
const CONNECTIONS = ['/proc/net/tcp', '/proc/net/tcp6']
const LOOPBACK = '0100007F'
const ROOT = 0

/** The user whose program asks. Undefined where the system does not tell; only Linux does. */
async function userBehind({ remotePort = 0, localPort = 0 }: Socket): Promise<number | undefined> {
  const [from, to] = [remotePort, localPort].map(
    (port) => `${LOOPBACK}:${port.toString(16).toUpperCase().padStart(4, '0')}`,
  )
  const connection = new RegExp(`${from} \\w*${to}(?: \\S+){4} +(\\d+)`)
  for (const table of CONNECTIONS) {
    const [, user] = connection.exec(await readFile(table, 'utf8').catch(() => '')) ?? []
    if (user !== undefined) return Number(user)
  }
}

async function look(socket: Socket): Promise<boolean> {
  const user = await userBehind(socket)
  return user === undefined || user === ROOT || user === process.getuid?.()
}

const looked = new WeakMap<Socket, Promise<boolean>>()

/** False for a connection from a program of somebody else. */
export function isOwnUser(socket: Socket): Promise<boolean> {
  const answer = looked.get(socket) ?? look(socket)
  looked.set(socket, answer)
  return answer
}
