import type { Bridge } from '../../bridge/objects'

/** Any members of any bridge objects; what is left out is missing, as in a plain browser. */
export type FakeMembers = { [Name in keyof Bridge]?: Partial<Bridge[Name]> }

type Listener = (payload: unknown) => void

/** The payload that the listeners of a subscription get. */
type Payload<Subscribe> = Subscribe extends (callback: (payload: infer Value) => void) => unknown ? Value : never

export interface FakeBridge {
  /** Pushes to whoever subscribed through that member, such as `push('auth', 'onSessionInvalid')`. */
  push<Name extends keyof Bridge, Member extends keyof Bridge[Name]>(
    name: Name,
    member: Member,
    payload?: Payload<Bridge[Name][Member]>,
  ): void
  remove(): void
}

const isSubscription = (member: string | symbol): member is string =>
  typeof member === 'string' && /^on[A-Z]/.test(member)

/** Puts bridge objects on `window`. Subscriptions of the named objects work without being given. */
export function installFakeBridge(members: FakeMembers): FakeBridge {
  const listeners = new Map<string, Set<Listener>>()
  const listenersOf = (key: string) => {
    const known = listeners.get(key) ?? new Set<Listener>()
    listeners.set(key, known)
    return known
  }
  for (const [name, given] of Object.entries(members)) {
    const value = new Proxy(given, {
      get(target, member) {
        const own = Reflect.get(target, member)
        if (own !== undefined || !isSubscription(member)) return own
        return (listener: Listener) => {
          listenersOf(`${name}.${member}`).add(listener)
          return () => void listenersOf(`${name}.${member}`).delete(listener)
        }
      },
    })
    Object.defineProperty(window, name, { value, configurable: true, enumerable: true })
  }
  return {
    push(name, member, payload) {
      for (const listener of [...listenersOf(`${name}.${String(member)}`)]) listener(payload)
    },
    remove() {
      for (const name of Object.keys(members)) Reflect.deleteProperty(window, name)
    },
  }
}
