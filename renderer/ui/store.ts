import { useSyncExternalStore } from 'react'

/** State that lives outside the components which watch it. Every change makes a new record. */
export class Store<State extends object> {
  #state: State
  readonly #listeners = new Set<() => void>()

  constructor(initial: State) {
    this.#state = initial
  }

  get state(): State {
    return this.#state
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** Watchers are called only when one of the fields is new. */
  set(change: Partial<State>): void {
    const fields = Object.keys(change) as (keyof State)[]
    if (fields.every((field) => Object.is(this.#state[field], change[field]))) return
    this.#state = { ...this.#state, ...change }
    for (const listener of [...this.#listeners]) listener()
  }
}

/** Draws the component again when the chosen part changes; `choose` must answer the same object for the same state. */
export const useStore = <State extends object, Part>(store: Store<State>, choose: (state: State) => Part): Part =>
  useSyncExternalStore(store.subscribe, () => choose(store.state))
