import type { Input } from './input'
import type { Service } from './service'
import type { User } from './state'

/** A call by someone who is logged in. `me` names the caller towards the object storage. */
export interface Call {
  service: Service
  input: Input
  user: User
  me: { enterpriseId: number; userId: number }
}
/** A call that works without a login; `user` is there when one came along. */
export interface OpenCall {
  service: Service
  input: Input
  user: User | undefined
  token: string
}

export interface Route {
  open: boolean
  // biome-ignore lint/suspicious/noExplicitAny: the two kinds of calls meet in one table
  answer: (call: any) => unknown
}
/** "METHOD /path/:name" to what answers it. */
export type Family = Record<string, Route>

export const members = (answer: (call: Call) => unknown): Route => ({ open: false, answer })
export const everyone = (answer: (call: OpenCall) => unknown): Route => ({ open: true, answer })

/** Finds the route of a request and what the path names. Fixed paths go before those with names in them. */
export class RouteTable {
  readonly #fixed = new Map<string, Route>()
  readonly #named: { pattern: RegExp; route: Route }[] = []

  constructor(families: Family[]) {
    for (const [line, route] of families.flatMap(Object.entries) as [string, Route][]) {
      if (line.includes(':')) this.#named.push({ pattern: toPattern(line), route })
      else this.#fixed.set(line, route)
    }
  }

  find(method: string, path: string): { route: Route; names: Record<string, string> } | undefined {
    const line = `${method} ${path}`
    const fixed = this.#fixed.get(line)
    if (fixed) return { route: fixed, names: {} }
    for (const { pattern, route } of this.#named) {
      const match = pattern.exec(line)
      if (match) return { route, names: { ...match.groups } }
    }
  }
}

const toPattern = (line: string) => new RegExp(`^${line.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`)
