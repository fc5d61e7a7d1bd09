// What the script cells show in place of their editor, from the request of a rewrite to the last letter typed.
import type { TaskShot } from '../../../../../common/records/remix'
import type { LinesByShot, RewriteImportMode } from './merge-rewrite'
import {
  buildRewriteStreamPlan,
  REWRITE_STREAM_START_DELAY_MS,
  type RewriteStreamPlan,
  rewriteStreamCharsPerSecond,
  rewriteStreamFrame,
} from './stream-plan'

export interface RewriteCell {
  /** Missing: the lines that the shot has. */
  texts?: readonly string[]
  /** Rows that are still to come. */
  awaited: number
  /** Its lines are being typed, here and now or between two shots. */
  isTyped: boolean
  isActive: boolean
}

export interface AwaitedRewrite {
  shotIds: readonly string[]
  count: number
  mode: RewriteImportMode
}

type CellMap = ReadonlyMap<string, RewriteCell>
const NONE: CellMap = new Map()

const isSameCell = (a: RewriteCell, b: RewriteCell): boolean =>
  a.awaited === b.awaited &&
  a.isTyped === b.isTyped &&
  a.isActive === b.isActive &&
  a.texts?.length === b.texts?.length &&
  a.texts?.at(-1) === b.texts?.at(-1)

/** Never replaced; each script cell subscribes to it. */
export class RewriteCells {
  #cells = NONE
  #frame = 0
  readonly #listeners = new Set<() => void>()

  subscribe = (listener: () => void) => {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  /** The same object while the cell shows the same. */
  of = (shotId: string): RewriteCell | undefined => this.#cells.get(shotId)

  /** Until `type` or `clear`. */
  await({ shotIds, count, mode }: AwaitedRewrite): void {
    cancelAnimationFrame(this.#frame)
    const texts = mode === 'APPEND' ? undefined : []
    const cell = { texts, awaited: Math.max(1, count), isTyped: false, isActive: false }
    this.#show(new Map(shotIds.map((shotId) => [shotId, cell])))
  }

  /** The shots are saved already; only `before` decides which of them are typed. */
  type(shots: readonly TaskShot[], before: LinesByShot, count: number, mode: RewriteImportMode): void {
    const plan = buildRewriteStreamPlan(shots, before, { mode })
    cancelAnimationFrame(this.#frame)
    if (!plan.totalUnits) {
      this.clear()
      return
    }
    const speed = rewriteStreamCharsPerSecond(plan.totalChars) / 1000
    const start = performance.now() + REWRITE_STREAM_START_DELAY_MS
    const draw = () => {
      const isDone = this.#showFrame(plan, Math.max(0, performance.now() - start) * speed, count)
      if (!isDone) this.#frame = requestAnimationFrame(draw)
    }
    draw()
  }

  clear = (): void => {
    cancelAnimationFrame(this.#frame)
    this.#show(NONE)
  }

  #showFrame(plan: RewriteStreamPlan, units: number, count: number): boolean {
    const { texts, started, activeShotId, done } = rewriteStreamFrame(plan, units)
    if (done) this.#show(NONE)
    else
      this.#show(
        new Map(
          [...texts].map(([shotId, lines]) => {
            const isTyped = started.has(shotId)
            const awaited = isTyped ? 0 : Math.max(1, count)
            return [shotId, { texts: lines, awaited, isTyped, isActive: shotId === activeShotId }]
          }),
        ),
      )
    return done
  }

  /** Cells that show the same stay the same objects, so that only the typed one is drawn again. */
  #show(next: CellMap): void {
    const before = this.#cells
    if (next === before) return
    this.#cells = new Map(
      [...next].map(([shotId, cell]) => {
        const old = before.get(shotId)
        return [shotId, old && isSameCell(old, cell) ? old : cell]
      }),
    )
    for (const listener of [...this.#listeners]) listener()
  }
}
