/** Listeners of one event. */
export class Signal<Payload = void> {
  #listeners = new Set<(payload: Payload) => void>()

  on(listener: (payload: Payload) => void): () => void {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }
  emit(payload: Payload) {
    for (const listener of [...this.#listeners]) listener(payload)
  }
}
