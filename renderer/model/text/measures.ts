import { onFontsLoaded } from './measure-element'

const MOST_MEASURES = 512

/** What the page measured or drew, until its fonts change. Begins anew when it is full. */
export class Measures<Value> {
  readonly #known = new Map<string, Value>()

  constructor() {
    onFontsLoaded(() => this.#known.clear())
  }

  get(key: string): Value | undefined {
    return this.#known.get(key)
  }

  keep(key: string, value: Value): Value {
    if (this.#known.size >= MOST_MEASURES) this.#known.clear()
    this.#known.set(key, value)
    return value
  }
}
