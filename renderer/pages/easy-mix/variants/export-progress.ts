import { clamp } from '../../../../common/numbers'

const STEP_MS = 250
const USUAL_SECONDS_FOR_A_FILM = 10

/** Percent of an export. They never go back, and between two reports they walk on by how long films usually take. */
export class ExportProgress {
  #reached = 0
  readonly #begun = performance.now()
  readonly #timer = window.setInterval(() => this.#tell(), STEP_MS)

  constructor(
    readonly films: number,
    /** In whole numbers. */
    readonly onPercent: (percent: number) => void,
  ) {}

  reach(percent: number): void {
    this.#reached = Math.max(this.#reached, percent)
    this.#tell()
  }

  stop(): void {
    clearInterval(this.#timer)
  }

  #tell(): void {
    const seconds = (performance.now() - this.#begun) / 1000
    const expected = (99 * seconds) / (this.films * USUAL_SECONDS_FOR_A_FILM)
    this.onPercent(this.#reached >= 99.5 ? 100 : Math.floor(clamp(expected, this.#reached, 99)))
  }
}
