/** Moves many times a second, past React: whoever draws it listens. */
export class Playhead {
  tick = 0
  readonly #drawn = new Set<() => void>()
  readonly #moved = new Set<() => void>()

  /** Only the line follows, as with every picture that the preview plays. */
  drawAt(tick: number): boolean {
    const next = Math.max(0, Math.round(tick))
    if (next === this.tick) return false
    this.tick = next
    for (const listener of this.#drawn) listener()
    return true
  }

  moveTo(tick: number): void {
    this.drawAt(tick)
    if (this.#told === this.tick) return
    this.#told = this.tick
    for (const listener of this.#moved) listener()
  }
  #told = 0

  subscribe = (listener: () => void): (() => void) => {
    this.#drawn.add(listener)
    return () => void this.#drawn.delete(listener)
  }

  subscribeMoves(listener: () => void): () => void {
    this.#moved.add(listener)
    return () => void this.#moved.delete(listener)
  }
}
