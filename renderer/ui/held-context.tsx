import { type Context, createContext, type ReactNode, use, useState } from 'react'

/**
 * A context for what changes with every report of work in the background. Pages at rest keep the value that they last
 * saw, so that a report draws only what is on screen.
 */
export interface HeldContext<Value> {
  live: Context<Value | null>
  /** Of its own: under an unchanged provider of the live one, React would still draw whoever reads it. */
  held: Context<Value | null>
}

export const createHeldContext = <Value,>(): HeldContext<Value> => ({
  live: createContext<Value | null>(null),
  held: createContext<Value | null>(null),
})

/** Inside a page it does not even read the live value. */
export const useHeldContext = <Value,>({ live, held }: HeldContext<Value>): Value | null => use(held) ?? use(live)

interface HeldWhileHiddenProps<Value> {
  context: HeldContext<Value>
  shown: boolean
  children: ReactNode
}

export function HeldWhileHidden<Value>({ context, shown, children }: HeldWhileHiddenProps<Value>) {
  const latest = use(context.live)
  const [lastSeen, setLastSeen] = useState(() => latest)
  if (shown && lastSeen !== latest) setLastSeen(() => latest)
  return <context.held value={shown ? latest : lastSeen}>{children}</context.held>
}
